#pragma once

#include "social/trade_items.h"
#include "widgets/rows.h"
#include "widgets/window.h"

#include <array>
#include <string>
#include <string_view>

// Five things to give away, each with a number to choose and a button. pop_end tells whether one was sent.
class itemChoicePopup : public gamePopup<bool>
{
protected:
    itemChoicePopup(const std::string& layout, bool eventItems);

    void setHeading(const char* name, const char* key, const char* japanese); // of a line of counts
    void showCounts(const char* suffix, const std::array<int, 5>& counts);
    void hideLine(std::string_view suffix);             // the other one takes the middle
    void showPictures(const char* const (&sprites)[5]); // of the items, in both lines of counts
    // The button's picture says what it does with the chosen number.
    void addRows(engine::Vec2 place, engine::Size size, const char* buttonPicture);
    virtual void rowChosen(int row) = 0; // with a number above 0
    void close_scene();

    std::array<TradeItem, 5> m_items;
    std::array<int, 5> m_chosen{};
    bool m_result = false;

private:
    engine::Ref<engine::Node> row(int index, const char* buttonPicture);
    void choose(int row, int count);
    void button_close(engine::Widget*);

    engine::Node* m_counts = nullptr; // the panel that tells what is there
    std::array<engine::Text*, 5> m_countTexts{};
    std::array<engine::Button*, 5> m_buttons{};
    RowList m_rows;
};
