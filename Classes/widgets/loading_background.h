#pragma once

#include "engine/node.h"

#include <string>

// The screen of every loading: the guide before the drifting background, a bar and a message. Nothing
// happens while it isn't shown.
class LoadingScreen
{
public:
    void show(engine::Node& parent, int z, int tag = engine::kNoTag); // the guide moves by chara_motion
    void showPercent(int percent);
    void showMessage(const std::string& text);
    void setOpacity(int opacity);
    void drift(); // one step
    void remove();

private:
    engine::Weak<engine::Node> m_layout;
};

// The tiled background that drifts behind every loading screen. All screens go on from one place.
class gameLoading
{
public:
    // Puts the background where the layout has its placeholder sprite.
    static void initScrollBG(engine::Node* node, const std::string& name);
    static void updateScrollBG(engine::Node* node); // one step
};
