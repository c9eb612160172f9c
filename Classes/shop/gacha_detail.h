/*
 * Declares the popup for a single prize: the object stays fixed from construction on, while the
 * level starts at 1 and each change redraws the figures.
 */
#pragma once

#include "records/list_records.h"
#include "widgets/window.h"

namespace engine {
class Sprite;
}

// What a prize is good for, level by level.
class gachaHistoryDetailPopup : public gamePopup<>
{
public:
    explicit gachaHistoryDetailPopup(const StGachaInfo& prize);

private:
    void setRow(const char* row, const std::string& value);
    void setRowTitle(const char* row, const char* key, const char* japanese);
    void showLevel();
    void turnLevel(int by);
    void showSpecial();
    void addCharacter(int character);

    int m_object;
    int m_level = 1;
    // Added to the root once; later levels change its texture and scale.
    engine::Sprite* m_picture;
};
