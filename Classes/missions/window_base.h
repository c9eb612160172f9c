#pragma once

#include "widgets/window.h"

// What the windows about missions share: they count as open dialogs, close by button or back key, and keep
// the town from handing over the next request meanwhile.
class MissionWindow : public gameWindow
{
public:
    void button_close_Action(engine::Widget* sender = nullptr);
    virtual void close(); // gives back what it counts for, and goes

protected:
    MissionWindow();
    bool isOpen() const { return m_open; }
    virtual bool obeysBackKey() const { return true; }

private:
    bool m_open = true;
};
