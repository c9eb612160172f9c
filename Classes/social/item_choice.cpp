/*
 * Keeps a popup of up to five items, in which the player sets a number per item and sends one row
 * on to rowChosen. The constructor reads the items, loads the layout and shows the held amounts;
 * addRows then builds a row for each item that exists. The arrows go through choose, which changes
 * the number and repaints text and button together. Rows, m_chosen, m_countTexts and m_buttons
 * share one index, the item's place in m_items. On closing, the rows are removed first and then
 * the popup finishes with m_result.
 */
#include "social/item_choice.h"

#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/text.h"
#include "widgets/layout_helpers.h"

#include <algorithm>

namespace {

constexpr int kMostShown = 9999, kMostSent = 999;
constexpr const char* kCountTexts[] = {"Text_red", "Text_yellow", "Text_green", "Text_blue", "Text_purple"};

constexpr float kRowGap = 6;
constexpr engine::Size kRowSize{650, 128}, kArrowSize{19, 42}, kButtonSize{142, 42}, kNameArea{400, 40},
    kCountArea{64, 40};
constexpr float kPictureX = 70, kLeftX = 150, kCountX = 225, kRightX = 300, kButtonX = 500;
constexpr float kNameY = 90, kBelowMiddle = 20;
constexpr engine::Color kGrey{128, 128, 128, 255}, kBrown{114, 90, 64, 255};

} // namespace

// m_items is filled before the body runs, so the held amounts can be shown here. m_counts stays
// null when the layout has no Panel_main, which hideLine and showPictures check for.
itemChoicePopup::itemChoicePopup(const std::string& layout, bool eventItems) : m_items(tradeItems(eventItems))
{
    load(layout);
    if (const auto* panel = part<engine::Node>("Panel_main")) {
        m_counts = panel->child("Panel_event");
    }
    setCloseButton("Button_close", &itemChoicePopup::button_close);
    std::array<int, 5> held{};
    std::ranges::transform(m_items, held.begin(), &TradeItem::held);
    showCounts("", held);
}

void itemChoicePopup::setHeading(const char* name, const char* key, const char* japanese)
{
    setChildText(m_counts, name, localText(key, japanese));
}

void itemChoicePopup::showCounts(const char* suffix, const std::array<int, 5>& counts)
{
    for (std::size_t i = 0; i < counts.size(); ++i) {
        setChildText(m_counts, std::string(kCountTexts[i]) + suffix,
                     formatNumber(std::min(counts[i], kMostShown)));
    }
}

void itemChoicePopup::hideLine(std::string_view suffix)
{
    if (!m_counts) {
        return;
    }
    for (const auto& part : m_counts->children()) {
        // A child whose name ends in the suffix is hidden; any other child of the panel, whatever
        // it is, is shown and moved to half the height with its x kept.
        part->setVisible(!part->name().ends_with(suffix));
        part->setPosition(part->x(), m_counts->size().height / 2);
    }
}

void itemChoicePopup::showPictures(const char* const (&sprites)[5])
{
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        for (const char* suffix : {"", "_Copy"}) {
            auto* sprite =
                m_counts ? m_counts->find<engine::Sprite>(sprites[i] + std::string(suffix)) : nullptr;
            if (sprite) {
                sprite->setTexture(m_items[i].picture);
            }
        }
    }
}

void itemChoicePopup::addRows(engine::Vec2 place, engine::Size size, const char* buttonPicture)
{
    engine::ListView& list = m_rows.begin(*m_root, {.place = place, .size = size, .gap = kRowGap});
    for (int i = 0; i < int(m_items.size()); ++i) {
        // An item with id 0 gets no row, but the others keep their index: with place 1 left out,
        // the next row is still 2 and uses m_chosen[2]. The text and button pointers of the
        // skipped place stay null.
        if (m_items[i].id != 0) {
            list.append(row(i, buttonPicture));
        }
    }
    m_rows.end();
}

engine::Ref<engine::Node> itemChoicePopup::row(int index, const char* buttonPicture)
{
    const TradeItem& item = m_items[index];
    // A height of 128 puts the middle at 64 and the line of number, arrows and button at 44, while
    // the name stands at 90.
    const float middle = kRowSize.height / 2, line = middle - kBelowMiddle;
    auto row = engine::make<engine::Node>();
    row->setSize(kRowSize);
    addSprite(*row, "res/friend/exchange_panel_bg.png", {kRowSize.width / 2, middle});
    addSprite(*row, item.picture, {kPictureX, middle});
    addSprite(*row, "res/friend/window_numberbg_mini.png", {kCountX, line});
    addText(
        *row, item.name, {kLeftX, kNameY},
        {.size = 20, .color = kBrown, .area = kNameArea, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    m_countTexts[index] =
        &addText(*row, "0", {kCountX, line}, {.size = 26, .color = kBrown, .area = kCountArea});
    m_countTexts[index]->setName("count" + std::to_string(index));

    const auto button = [&](const char* picture, float x, engine::Size size, std::function<void()> tapped) {
        auto made = engine::make<engine::Button>(picture, picture);
        made->setSize(size);
        made->setAnchor(0.5f, 0.5f);
        made->setPosition(x, line);
        wire(*made, [this, tapped = std::move(tapped)](engine::Widget*) {
            tapped();
            playSound(SE_DECIDE);
        });
        return row->add(made);
    };
    button("res/gasya/page_arrow02.png", kLeftX, kArrowSize, [this, index] {
        choose(index, m_chosen[index] - 1);
    })->setName("less" + std::to_string(index));
    button("res/gasya/page_arrow01.png", kRightX, kArrowSize, [this, index] {
        choose(index, m_chosen[index] + 1);
    })->setName("more" + std::to_string(index));
    m_buttons[index] = button(buttonPicture, kButtonX, kButtonSize, [this, index] {
        // Grey is just a colour and the button is still wired, so this test is what keeps
        // rowChosen to numbers above 0.
        if (m_chosen[index] > 0) {
            rowChosen(index);
        }
    });
    m_buttons[index]->setName("choose" + std::to_string(index));
    m_buttons[index]->setColor(kGrey);
    return row;
}

// Beyond either end the number begins again at the other.
void itemChoicePopup::choose(int row, int count)
{
    // With 1500 held the top is 999: one less than 0 gives 999, one more than 999 gives 0. With
    // none held the top is 0, so both arrows leave the number at 0 and the button grey.
    const int most = std::clamp(m_items[row].held, 0, kMostSent);
    m_chosen[row] = count < 0 ? most : count > most ? 0 : count;
    m_buttons[row]->setColor(m_chosen[row] > 0 ? engine::kWhite : kGrey);
    m_countTexts[row]->setText(formatNumber(m_chosen[row]));
}

void itemChoicePopup::button_close(engine::Widget*)
{
    close_scene();
    playSound(SE_CANCEL);
}

void itemChoicePopup::close_scene()
{
    m_rows.remove();
    finish(m_result);
}
