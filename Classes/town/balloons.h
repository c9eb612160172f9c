#pragma once

#include "engine/widgets.h"

#include <functional>
#include <initializer_list>

struct People_Object;

// A balloon over a citizen. Each kind has its place and its way to throb: the scales follow each other.
struct BalloonStyle
{
    engine::Vec2 anchor;
    std::initializer_list<float> scales;
};

engine::Button* addBalloon(People_Object& citizen, const std::string& picture, const BalloonStyle& style,
                           std::function<void()> tapped);
