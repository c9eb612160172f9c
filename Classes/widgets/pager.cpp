/*
 * Keeps the current page of a list within its bounds and shows the arrows and page number to
 * match. bind looks up the parts and keeps plain pointers to them, so the panel must outlive the
 * use of the pager. A tap only reports -1 or 1 to the callback; the page changes when turn is
 * called. Each change of state ends in refresh.
 */
#include "widgets/pager.h"

#include "records/text.h"

#include <algorithm>

namespace {

constexpr const char* kArrows[] = {"Button_left", "Button_right"};
constexpr const char* kAreas[] = {"Turn_left", "Turn_right"};
constexpr engine::Color kGrey{128, 128, 128, 255};

} // namespace

void Pager::bind(engine::Node* panel, std::string_view number, float reach,
                 const std::function<void(int by)>& tapped)
{
    if (!panel) {
        return;
    }
    m_number = panel->find<engine::Text>(number);
    for (int side = 0; side < 2; ++side) {
        m_arrows[side] = panel->find<engine::Button>(kArrows[side]);
        if (const engine::Button* arrow = m_arrows[side]) {
            auto area = engine::make<engine::Button>();
            // With the arrow's anchor and position the area grows around the same point: an arrow
            // of 40 × 30 and a reach of 2 give 80 × 60.
            area->setAnchor(arrow->anchor().x, arrow->anchor().y);
            area->setSize({arrow->size().width * reach, arrow->size().height * reach});
            area->setPositionShare(arrow->positionShare());
            area->onClick([tapped, by = side == 0 ? -1 : 1](engine::Widget&) { tapped(by); });
            m_areas[side] = panel->add(area, 0, kAreas[side]);
        }
    }
    refresh();
}

void Pager::restart()
{
    m_page = m_pages = 0;
    refresh();
}

void Pager::count(int pages)
{
    m_pages = pages;
    // Turning by 0 brings the page back into range when the list has shrunk: page 4 of 5 becomes
    // page 2 when 3 pages are left.
    turn(0);
}

void Pager::turn(int by)
{
    // Without pages the upper bound would be -1, below the lower one, which std::clamp doesn't
    // allow. The inner max makes it 0.
    m_page = std::clamp(m_page + by, 0, std::max(m_pages - 1, 0));
    refresh();
}

void Pager::refresh()
{
    // On page 0 of 5 only the right side leads on, on page 4 only the left. With one page or none
    // both are hidden.
    const bool leads[] = {m_page > 0, m_page + 1 < m_pages};
    for (int side = 0; side < 2; ++side) {
        // The area goes with its arrow, or an unseen one would still take taps. Either may be null
        // when the panel lacks the arrow.
        for (engine::Button* button : {m_arrows[side], m_areas[side]}) {
            if (button) {
                button->setVisible(leads[side]);
                button->setEnabled(leads[side]);
            }
        }
    }
    if (m_number) {
        m_number->setVisible(m_pages > 0);
        m_number->setText(formatNumber(m_page + 1) + " / " + formatNumber(m_pages));
    }
}

void markChoice(engine::Node* panel, std::span<const Choice> choices, int chosen)
{
    // Buttons are compared by value, so a `chosen` that matches none turns the whole row grey.
    for (const auto& [name, value] : choices) {
        if (auto* button = panel ? panel->find<engine::Button>(name) : nullptr) {
            button->setColor(value == chosen ? engine::kWhite : kGrey);
        }
    }
}
