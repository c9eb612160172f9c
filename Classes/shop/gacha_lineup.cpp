/*
 * Lists the prizes of the current gacha as pages of cards, and a tap on a card opens its details.
 * The constructor reads and sorts the lineup once; after that a page turn just changes m_page and
 * has showPage build the cards anew. While a detail popup is open, m_detailOpen blocks both page
 * turns and further details.
 */
#include "shop/gacha_lineup.h"

#include "phone/game_sound.h"
#include "records/master_data.h"
#include "records/session.h"
#include "shop/gacha_detail.h"
#include "shop/gacha_prizes.h"
#include "widgets/celebration.h"

#include <algorithm>

namespace {

constexpr int kPageCards = 10, kColumns = 5;
constexpr float kCardScale = 0.65f;
// The vertical step is negative because y grows upwards and the second row lies below the first.
constexpr engine::Vec2 kFirstCard{140, 311}, kCardStep{130, -160};

} // namespace

gachaResultHistoryPopup::gachaResultHistoryPopup()
{
    load("gachaResultHistoryPopup.csd");
    hideSparkles(m_root);
    setText("Text_text", "ls00040", "当選アイテム一覧");
    setCloseButton("Button_close", &gachaResultHistoryPopup::button_close);
    setButton("Button_left", [this](engine::Widget*) { turnPage(-1); });
    setButton("Button_right", [this](engine::Widget*) { turnPage(1); });
    m_cards = m_root->add(engine::make<engine::Node>());
    readLineup();
    showPage();
}

void gachaResultHistoryPopup::readLineup()
{
    for (const picojson::value& row : masterRows("master_gasha_lottery")) {
        if (columnInt(row, "gasha_id") == mynetdata->gasha_id) {
            m_lineup.push_back(
                {.object_id = columnInt(row, "object_id"), .rarity_id = columnInt(row, "gasha_rarity_id")});
        }
    }
    // Higher rarity first, and within a rarity by ascending object id, so the order does not
    // depend on that of the master rows.
    std::stable_sort(m_lineup.begin(), m_lineup.end(), [](const StGachaInfo& a, const StGachaInfo& b) {
        return a.rarity_id != b.rarity_id ? a.rarity_id > b.rarity_id : a.object_id < b.object_id;
    });
    // Rounds up: 23 prizes give 32 / 10 = 3 pages. An empty lineup still counts as one page, which
    // keeps the clamp in turnPage valid.
    m_pageCount = std::max(1, (int(m_lineup.size()) + kPageCards - 1) / kPageCards);
}

void gachaResultHistoryPopup::showPage()
{
    // The cards sit under a node of their own, so a page can be cleared without touching the
    // layout.
    m_cards->removeAllChildren();
    const int first = m_page * kPageCards;
    const int end = std::min(first + kPageCards, int(m_lineup.size()));
    for (int i = first; i < end; ++i) {
        // Prize 17 on the second page is the eighth card: column 2, row 1, placed at x = 140 + 2 *
        // 130 = 400 and y = 311 - 160 = 151.
        const int column = (i - first) % kColumns, row = (i - first) / kColumns;
        auto place = engine::make<engine::Node>();
        place->setPosition(kFirstCard.x + float(column) * kCardStep.x,
                           kFirstCard.y + float(row) * kCardStep.y);
        // The scale goes on the surrounding node, so the card's own scale is left alone.
        place->setScale(kCardScale);
        engine::Button* card =
            place->add(prizeCard(m_lineup[std::size_t(i)]), 0, "detail_btn" + std::to_string(i - first));
        // The prize is captured by value, so the handler does not depend on the loop or on the
        // vector's storage.
        wire(*card, [this, prize = m_lineup[std::size_t(i)]](engine::Widget*) { openDetail(prize); });
        m_cards->add(place);
    }
    show("Panel_4", m_pageCount > 1);
    show("Text_page", m_pageCount > 1);
    setText("Text_page", std::to_string(m_page + 1) + " / " + std::to_string(m_pageCount));
    showArrow("Button_left", m_page > 0);
    showArrow("Button_right", m_page + 1 < m_pageCount);
}

void gachaResultHistoryPopup::showArrow(const char* name, bool shown)
{
    if (auto* arrow = part<engine::Button>(name)) {
        arrow->setEnabled(shown);
        arrow->setVisible(shown);
    }
}

void gachaResultHistoryPopup::turnPage(int by)
{
    if (m_detailOpen) {
        return;
    }
    // Clamped as well as guarded by the arrows, so showPage gets a page that exists.
    m_page = std::clamp(m_page + by, 0, m_pageCount - 1);
    showPage();
    playSound(SE_DECIDE);
}

void gachaResultHistoryPopup::openDetail(const StGachaInfo& prize)
{
    if (!m_detailOpen) {
        m_detailOpen = true;
        // The flag is cleared through the detail popup's pop_end; without that, paging and cards
        // would stay blocked after the first look at a prize.
        add(engine::make<gachaHistoryDetailPopup>(prize))->pop_end = [this] { m_detailOpen = false; };
        playSound(SE_DECIDE);
    }
}

void gachaResultHistoryPopup::button_close(engine::Widget*)
{
    end();
    playSound(SE_CANCEL);
}
