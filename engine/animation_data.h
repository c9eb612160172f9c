#pragma once

#include "engine/texture.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What an animation file holds, as the player needs it.
namespace ss {

// How a part stands at a key frame, or between two.
struct Pose
{
    engine::Vec2 place;
    float rotation = 0;
    engine::Vec2 scale{1, 1};
    float opacity = 255;
    bool visible = true;
};

struct Key
{
    float frame = 0;
    Pose pose;
};

struct Part
{
    std::string name;
    engine::Ref<engine::Texture> texture;
    engine::Rect rect;
    engine::Vec2 anchor{0.5f, 0.5f};
    int parent = -1;
    bool flipX = false;
    std::vector<Key> keys;
};

struct Clip
{
    std::string name; // "package/animation"
    int frames = 1;
    float fps = 30;
    bool flipX = false;
    std::vector<Part> parts;
};

struct AnimationData
{
    std::vector<std::shared_ptr<const Clip>> clips;

    // By "package/animation", or by the animation alone: then the first of that name. Null = unknown.
    std::shared_ptr<const Clip> find(std::string_view name) const;
};

// Null when the file is missing; what is damaged is left out. Its pictures lie beside it.
std::shared_ptr<const AnimationData> readAnimationData(std::string_view file);

} // namespace ss
