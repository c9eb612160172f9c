#pragma once

#include <string>

namespace engine {
class Sprite;
}
struct Goods;

// What missions give: the picture on the sprite, and the name, of money with its amount.
std::string showReward(engine::Sprite& picture, const Goods& reward);
// "… received."
std::string received(const std::string& what, const char* key, const char* japanese);
