#pragma once

#include "engine/sprite.h"
#include "engine/text.h"

#include <string>

// What the cells of the large lists show: buildings, the storage, presents, goods of the shop.

inline constexpr int kPageCells = 20;

inline constexpr engine::Color kCellText{114, 90, 64, 255};
engine::Text& addCellText(engine::Sprite& cell, const std::string& text, int size, engine::Vec2 place,
                          engine::Color color);
void addCellName(engine::Sprite& cell, const std::string& name); // of the large list
engine::Sprite& addCellPicture(engine::Sprite& cell, const std::string& file, engine::Vec2 place);
// An object as it looks with that grade and colour.
engine::Sprite& addCellObject(engine::Sprite& cell, int object_id, int grade, int color, engine::Vec2 place,
                              int roadIndex = 0);
// "Col.2" and "Lv.3" in the upper corners.
void addCellBadges(engine::Sprite& cell, int color, int grade);
// The mark of objects that count more during the running event or a raid.
void addSpecialMark(engine::Sprite& cell, int object_id, engine::Vec2 place);
inline constexpr engine::Vec2 kStripMark{25, 33}, kLargeMark{30, 50};
