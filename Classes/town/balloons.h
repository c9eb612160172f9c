#pragma once

#include "engine/button.h"

#include <functional>
#include <initializer_list>

// A balloon over a citizen or a building. Each kind has its place and its way to throb: the scales follow
// each other.
struct BalloonStyle
{
    engine::Vec2 anchor;
    std::initializer_list<float> scales;
    engine::Vec2 place{-10, 50};
};
inline const BalloonStyle kCallBalloon{{0.875f, 0}, {0.9f, 0.7f, 0.8f, 0.6f, 0.7f, 0.55f, 0.6f, 0.5f}};

engine::Button* addBalloon(engine::Node& carrier, const std::string& picture, const BalloonStyle& style,
                           std::function<void()> tapped);
bool hasBalloon(const engine::Node& carrier);
