#pragma once

#include "engine/scroll.h"
#include "engine/sprite.h"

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
    engine::ScrollView* m_view; // a downloaded layout may lack any of these
    engine::Size m_cell;        // of a cell's picture
    int m_entries, m_first = 0, m_end;
    bool m_large;
};

enum ListPanel : int {
    PANEL_EMPTY = 194,
    PANEL_PAGES = 92,
    PANEL_HEADER = 101,
};

int shopTabOf(int object_id); // 0 none
int parkedTab();              // with which the list of what is parked opens: not an empty one

engine::Sprite* spriteOfTab(const engine::Node& window, int tab, bool large); // ListTab

// list_taps.cpp: cells react to taps by what the list is about.
void listenToTaps(gameScene& town, engine::ScrollView& view);
void tapLists(gameScene& town, int x, int y); // a tab, where the finger went up
bool isListMode(bool large);                  // presents have a large list alone
