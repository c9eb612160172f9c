#pragma once

#include "widgets/window.h"

// The month's login bonus as a calendar, on the day given (1 to 25).
class gameLoginBonus : public gameWindow
{
public:
    explicit gameLoginBonus(int today);
    static engine::Ref<gameLoginBonus> create(int today) { return engine::make<gameLoginBonus>(today); }
    void close_scene();
    void update(float) override;

private:
    void addDay(int day, int month);
    void stampToday();
    void button_close(engine::Widget*);

    int m_today;
    int m_frames = 0;
    bool m_popupShown = false;
    engine::Sprite* m_picture = nullptr; // of today's reward
    engine::Sprite* m_stamp = nullptr;
    float m_pictureScale = 1;
};

// What today brought.
class loginDetailPopup : public gamePopup<>
{
public:
    explicit loginDetailPopup(int day);
    static engine::Ref<loginDetailPopup> create(int day) { return engine::make<loginDetailPopup>(day); }

private:
    void button_close(engine::Widget*);
};
