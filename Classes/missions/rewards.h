#pragma once

#include <string>

namespace engine {
class Sprite;
}

// What missions give: the picture on the sprite, and the name with the amount of money. An unknown type
// leaves the picture as it is and has no name.
std::string showReward(engine::Sprite& picture, const std::string& type, int id, int volume);
// "… received."
std::string received(const std::string& what, const char* key, const char* japanese);
void setObjectPicture(engine::Sprite& picture, int object_id, int level);
