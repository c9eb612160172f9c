#pragma once

#include "engine/node.h"
#include "widgets/loading_background.h"

// A loading screen of its own that leads to the town, to the gacha or back. Nothing opens it at the moment.
class gachaLoading : public engine::Layer
{
public:
    enum Mode { Town = 0, Gacha = 1, Back = 2 };

    explicit gachaLoading(int mode);
    static engine::Ref<engine::Scene> createScene(int mode);

private:
    void updateScene();
    void finish();

    int m_mode, m_step = 0; // percent
    LoadingScreen m_screen;
};
