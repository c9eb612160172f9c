#pragma once

#include "engine/sprite.h"
#include "engine/widgets.h"

#include <initializer_list>
#include <string>
#include <string_view>

class gameScene;

// What all lists of the list window share: a strip along the bottom, or a large list in pages. A new list is
// filled like this:
//     ListWindow list(town, count);
//     for (int place = list.first(); place < list.end(); ++place) {
//         engine::Sprite& cell = list.addCell(place, row);
//         …
//     }
//     list.show();
class ListWindow
{
public:
    // Empties the window and hides whatever only some lists show.
    ListWindow(gameScene& town, int entries);

    bool large() const { return m_large; }
    // The places that are shown: all of a strip, one page of the large list.
    int first() const { return m_first; }
    int end() const { return m_end; }
    // The row is told to those who are tapped on it.
    engine::Sprite& addCell(int place, int row);
    void show();
    // The text stands in the middle of a large list without entries.
    void tellEmpty(const char* key, const char* japanese) const;
    // Two lines beside the pages.
    struct Notice
    {
        const char *name, *key, *japanese;
    };
    void showNotice(std::string_view panelName, std::initializer_list<Notice> lines) const;

    engine::Node* panel(int tag) const; // of the large list
    engine::Node* panel(std::string_view name) const;

private:
    void lay();
    void showPages();

    gameScene& m_town;
    engine::Node* m_strip;
    engine::Node* m_window;
    engine::ScrollView* m_view;
    engine::Size m_cell; // of a cell's picture
    int m_entries, m_first = 0, m_end;
    bool m_large;
};

enum ListPanel : int {
    PANEL_EMPTY = 194,
    PANEL_PAGES = 92,
    PANEL_HEADER = 101,
};

inline constexpr int kPageCells = 20;

int shopTabOf(int object_id); // 0 none

// Cells react to taps by what the list is about; list_taps.cpp.
void listenToTaps(gameScene& town, engine::ScrollView& view);

// --- what cells are made of ---
engine::Text& addCellText(engine::Sprite& cell, const std::string& text, int size, engine::Vec2 place,
                          engine::Color color);
void addCellName(engine::Sprite& cell, const std::string& name); // of the large list
engine::Sprite& addCellPicture(engine::Sprite& cell, const std::string& file, engine::Vec2 place);
// An object as it looks with that grade and colour, small enough for the box; rate in percent.
engine::Sprite& addCellObject(engine::Sprite& cell, int object_id, int grade, int color, engine::Vec2 place,
                              int roadIndex = 0);
// "color2" and "Lv.3" in the upper corners.
void addCellBadges(engine::Sprite& cell, int color, int grade);
inline constexpr engine::Color kCellText{114, 90, 64, 255};
// The mark of objects that count more during the running event or a raid.
void addSpecialMark(engine::Sprite& cell, int object_id, engine::Vec2 place);
inline constexpr engine::Vec2 kStripMark{25, 33}, kLargeMark{30, 50};
