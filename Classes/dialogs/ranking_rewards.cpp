// What the places of the running event's ranking will get.
#include "dialogs/kinds.h"
#include "engine/sprite.h"
#include "records/event_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/pictures.h"
#include "widgets/rows.h"

#include <algorithm>

namespace {

// Builds a scrolling list of rewards for the event that is running now. The dialog's message
// becomes the first row, then the bonuses follow in the order of mevent_ranking_bonus, with a
// header wherever the span of ranks changes. Rows may be added only between rows.begin and
// rows.end.
constexpr engine::Vec2 kListPlace{400, 255};
constexpr engine::Size kListSize{460, 200};
constexpr engine::Size kRowSize{450, 55}, kHeaderSize{450, 30};
constexpr float kIconSide = 38, kIconX = 50, kNameX = 126, kMargin = 10;
constexpr engine::Color kBrown{114, 90, 64};

std::string rankText(int rank)
{
    return formatNumber(rank) + localText("ls03033", "位");
}

std::string headerOf(const M_EVENT_RANKING_BONUS& bonus)
{
    // A single place shows one rank and a span shows both ends: 1 to 1 gives "1位", 4 to 10 gives
    // "4位〜10位" with the Japanese defaults.
    const int first = bonus.event_ranking_bonus_rank_start, last = bonus.event_ranking_bonus_rank_end;
    return rankText(first) + (first == last ? "" : localText("ls03032", "〜") + rankText(last));
}

void addLines(engine::ListView& list, const std::string& text, engine::Size size, float fontSize)
{
    auto panel = engine::make<engine::Panel>();
    panel->setSize(size);
    addText(*panel, text, {kMargin, size.height / 2},
            {.size = fontSize,
             .color = kBrown,
             .area = {size.width - 2 * kMargin, size.height},
             .anchor = {0, 0.5f},
             .align = engine::Align::Left});
    list.append(panel);
}

void addReward(engine::ListView& list, const M_EVENT_RANKING_BONUS& bonus)
{
    auto row = engine::make<engine::Panel>();
    row->setSize(kRowSize);
    row->setPicture("res/login/backpicture_serif.png", {16, 16, 16, 16});
    engine::Sprite& icon = addSprite(*row, "res/award/icon_award_01.png", {kIconX, kRowSize.height / 2});
    const Goods reward = goodsOf(bonus);
    showGoods(icon, reward);
    // Measured after showGoods, so the scale fits the reward's own picture. The longer side
    // becomes 38: a picture of 76 by 50 is scaled by 0.5 to 38 by 25. A side of 0 is left alone,
    // as it would divide by zero.
    if (const float side = std::max(icon.size().width, icon.size().height); side > 0) {
        icon.setScale(kIconSide / side);
    }
    const std::string name = reward.type == "coin" ? "" : nameOf(reward); // their picture says it
    addText(*row, nameAndCount(name, reward.count), {kNameX, kRowSize.height / 2},
            {.size = 20, .color = kBrown, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    list.append(row);
}

} // namespace

void buildRankingRewards(gameDialog& dialog)
{
    dialog.show("Message_text", false);
    RowList rows;
    engine::ListView& list = rows.begin(*dialog.m_root, {.place = kListPlace, .size = kListSize, .gap = 4});
    addLines(list, dialog.m_message, kRowSize, 18);
    std::string header;
    for (const auto& bonus : mevent_ranking_bonus) {
        if (bonus->event_id != mynetdata->now_event_id) {
            continue;
        }
        // Compares only with the header before it, so bonuses of one span must lie next to each
        // other to share a header. The empty start value gives the first bonus its own.
        if (const std::string next = headerOf(*bonus); next != header) {
            header = next;
            addLines(list, header, kHeaderSize, 20);
        }
        addReward(list, *bonus);
    }
    rows.end();
}
