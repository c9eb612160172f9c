// The rows of the rankings, and the choice of a past event.
#include "menus/ranking.h"
#include "menus/ranking_row.h"
#include "phone/game_sound.h"
#include "records/event_records.h"
#include "records/list_records.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/town.h"

#include <algorithm>

namespace {

constexpr engine::Vec2 kListPlace{400, 186}, kChoicePlace{522, 314};
constexpr engine::Size kListSize{660, 217}, kChoiceSize{200, 30};
constexpr float kRowGap = 10;
constexpr int kMostChoices = 6;
constexpr engine::Color kInk{114, 90, 64, 255};

// An id that is not in event_data gives an empty name, so the button or label is blank rather than
// missing.
std::string eventName(int event_id)
{
    const auto found =
        std::ranges::find_if(event_data, [&](const auto& event) { return event->event_id == event_id; });
    return found == event_data.end() ? "" : (*found)->event_name;
}

} // namespace

void gameRanking::set_listview()
{
    const std::vector<StRankingInfo>& rows = m_lists[m_whose];
    const int count = int(rows.size());
    // Rounds up: 23 rows make (23 + 9) / 10 = 3 pages, and no rows make 0.
    m_pager.count((count + kRankingRows - 1) / kRankingRows);
    // The pictures belong to the rows about to be replaced, so they are dropped before new rows
    // register theirs.
    m_pictures.clear();
    engine::ListView& list = m_rows.begin(*m_root, {.place = kListPlace, .size = kListSize, .gap = kRowGap});
    const int first = m_pager.page() * kRankingRows;
    // On the third page of 23 rows this runs from 20 to 22; with no rows it doesn't run at all.
    for (int place = first; place < std::min(first + kRankingRows, count); ++place) {
        const StRankingInfo& row = rows[std::size_t(place)];
        // Stays empty for a town that can't be visited, which rankingRow turns into a dead button.
        std::function<void()> visits;
        if (canVisit(row.disp_user_id)) {
            // The owner is copied into the function, as `row` refers into m_lists, which
            // set_layout empties.
            visits = [this, owner = ownerOf(row)] { visit(owner); };
        }
        list.append(rankingRow(row, kWorldRankInk, m_pictures, visits));
    }
    m_rows.end();
    // The text is set each time but seen only when there are no rows; it tells a failed request
    // from a ranking without entries.
    listText("Text_alert", m_refused ? localText("ls03074", "取得に失敗しました。")
                                     : localText("ls00321", "ランキングが見つかりませんでした。"));
    showInList("Text_alert", rows.empty());
    showInList("Button_frienddetails", m_tab == Friendship);
    showInList("Button_gooddetails", m_tab == Good);
    if (m_tab == Event) {
        setEventChoice();
    }
    // Reached for full, empty and refused lists alike, so the tabs can be used after any of them.
    m_ready = true;
}

// --- visits ----------------------------------------------------------------------------------------

bool gameRanking::canVisit(const std::string& disp_user_id) const
{
    // Neither the player's own town nor a blocked one can be visited. m_blocked is filled before
    // the rows are drawn, as setServerEnd asks for it first.
    return disp_user_id != ownTown().disp_user_id &&
           std::ranges::find(m_blocked, disp_user_id, &StNgInfo::disp_user_id) == m_blocked.end();
}

// The reply closes this window and shows the other town.
void gameRanking::visit(const StFriendData& owner)
{
    // The pictures are dropped and the sound played only if visitTown accepts; otherwise the list
    // stays as it was.
    if (m_ready && visitTown(owner, VISIT_FROM_RANKINGS)) {
        m_pictures.clear();
        playSound(SE_DECIDE);
    }
}

// --- past events -----------------------------------------------------------------------------------

void gameRanking::setEventChoice()
{
    // Runs at each redraw of the event tab, page turns included, so the old list has to go before
    // another is added.
    if (m_choice) {
        m_choice->removeFromParent();
    }
    const int newest = mynetdata->last_ended_event_id;
    if (newest <= 0) {
        return;
    }
    showInList("Button_category", true);
    showInList("Text_category", true);
    listText("Text_category", eventName(m_event));

    // Ids are counted down from the newest: 40 offers 40 to 35, while 3 offers 3, 2 and 1. The
    // smaller of the two limits keeps the ids from falling below 1.
    const int choices = std::min(newest, kMostChoices);
    auto back = engine::make<engine::Panel>();
    back->setPicture("res/ranking/list_back.png", {4, 4, 4, 4});
    back->setSize({kChoiceSize.width, kChoiceSize.height * float(choices)});
    // Anchored at its top left corner, so the top stays at kChoicePlace however many choices there
    // are.
    back->setAnchor(0, 1);
    back->setPosition(kChoicePlace);
    back->setTouchable(true);
    // Each new list starts closed; openChoice shows it when Button_category is tapped.
    back->setVisible(false);
    for (int place = 0; place < choices; ++place) {
        const int event = newest - place;
        auto button = engine::make<engine::Button>("res/ranking/list_off.png", "res/ranking/list_on.png");
        button->setSize(kChoiceSize);
        button->setAnchor(0, 0);
        // Positions count from the bottom, so the newest goes on top: with six choices place 0
        // sits at 150 and place 5 at 0.
        button->setPosition(0, kChoiceSize.height * float(choices - 1 - place));
        button->onClick([this, event](engine::Widget&) {
            if (m_ready) {
                // m_event must be set first, because set_layout sends it with the request.
                m_event = event;
                set_layout(Event);
                playSound(SE_DECIDE);
            }
        });
        addText(*button, eventName(event), {kChoiceSize.width / 2, kChoiceSize.height / 2},
                {.color = kInk,
                 .area = {kChoiceSize.width - 16, kChoiceSize.height},
                 .align = engine::Align::Left});
        back->add(button, 0, "event" + std::to_string(event));
    }
    m_choice = m_root->add(back, 1);
}

void gameRanking::openChoice(bool open)
{
    if (m_choice) {
        m_choice->setVisible(open);
    }
}
