#pragma once

#include "engine/geometry.h"
#include "engine/object.h"

#include <string>

namespace engine {
class Action;
class Node;
class Sprite;
} // namespace engine

struct Goods;

// Paths of the pictures that stand for ids, and putting them on sprites.

inline constexpr const char* kMissingPicture = "res/road/road_dummy_b.png";

// Of an object. The road index, 0 to 15, tells which neighbours a road piece connects.
void searchImageName(std::string& path, int object_id, int road_index, int level, int color);
// Sets the picture; with an object and a level, the first frame of its animation.
void ziptoSpriteTex(engine::Sprite* sprite, const std::string& path, int kind, int object_id = -1,
                    int level = -1);

// Shows the object with another one's look, until the second call puts it back.
void searchImageObjectIdToSpriteindex(int object_id, int look);
void searchImageObjectIdToSpriteindex_remove(int object_id, int look);

// A small crossing on the sprite of a road; other objects get nothing.
void drawRoadThumbnail(engine::Sprite* sprite, int object_id, float size);

// The picture of a present or reward; an unknown one leaves the sprite as it is.
void showGoods(engine::Sprite& picture, const Goods& goods);

void searchItemName(std::string& path, int item_id);
std::string searchProductIconResName(int production_id);
std::string
searchRewardIconResName(int reward_id); // "empty" without a reward, "not_found" for an unknown type
void searchShopTypeIconName(std::string& path, const std::string& currency); // unknown: stays as it is

const char* friendMark(const std::string& friendship); // beside a player's name; null for none

// The beat of what waits to be tapped.
engine::Ref<engine::Action> iconPulse();

// Address of a page by its name in "master_definition"; empty when there is none.
std::string searchWebSite(const std::string& name);

// Scales a picture into a box, to so many percent of it.
void fitPicture(engine::Sprite& picture, engine::Size box, int rate);
// The same for an object's picture: larger footprints get more of the box. A height of 0 is the width.
void setThumbnailScale(engine::Node* picture, int object_id, float width, float height, int rate);
// Shows the object on a sprite, in its own size or fitted into the box.
void setObjectPicture(engine::Sprite& sprite, int object_id, int level = 1, int color = 1);
void setObjectPicture(engine::Sprite& sprite, int object_id, int level, int color, engine::Size box,
                      int rate = 100);
