#pragma once

#include "engine/button.h"

#include <functional>
#include <span>
#include <string_view>

// Turns the pages of a list: an arrow to each side that leads somewhere, and "2 / 5" between them.
class Pager
{
public:
    // Takes the parts from the list's panel. The arrows are small: an area that many times as large takes
    // their taps.
    void bind(engine::Node* panel, std::string_view number, float reach,
              const std::function<void(int by)>& tapped);

    int page() const { return m_page; } // from 0
    int pages() const { return m_pages; }
    void restart(); // a new list: nothing to see before it is counted
    void count(int pages);
    void turn(int by);

private:
    void refresh();

    engine::Button *m_arrows[2] = {}, *m_areas[2] = {};
    engine::Text* m_number = nullptr;
    int m_page = 0, m_pages = 0;
};

// One of a row of buttons is on: it is bright, the others are grey.
struct Choice
{
    std::string_view button;
    int value;
};
void markChoice(engine::Node* panel, std::span<const Choice> choices, int chosen);
