// The rows of the rankings, and the choice of a past event.
#include "engine/sprite.h"
#include "menus/ranking.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/event_records.h"
#include "records/list_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"
#include "widgets/profile_images.h"
#include "widgets/scroll_bar.h"

#include <algorithm>

namespace {

constexpr engine::Vec2 kListPlace{400, 186}, kChoicePlace{522, 314};
constexpr engine::Size kListSize{660, 217}, kRowSize{650, 58}, kChoiceSize{200, 30};
constexpr float kRowGap = 10, kMiddle = 29, kPictureX = 79.5f, kPictureWidth = 46;
constexpr int kMostChoices = 6;
constexpr engine::Color kInk{114, 90, 64, 255}, kMedalInk{254, 97, 42, 255}, kNameInk{245, 255, 139, 255};

// The first three have medals of their own; the others share one, with their rank on it.
void addMedal(engine::Node& line, int rank)
{
    if (rank < 4) {
        addSprite(line, "res/ranking/medal_" + std::to_string(std::max(rank, 0)) + ".png", {27, kMiddle});
        return;
    }
    const struct
    {
        int below;
        float size;
    } looks[] = {{10, 28}, {100, 26}, {1000, 17}, {kLastRankingPlace + 1, 11}};
    const auto look = std::ranges::find_if(looks, [&](const auto& one) { return rank < one.below; });
    const bool ranked = look != std::end(looks);
    addSprite(line, "res/ranking/medal_0.png", {27, 25});
    addText(line, ranked ? formatNumber(rank) : "-", {27, 25},
            {.size = ranked ? look->size : looks[0].size, .color = kMedalInk, .area = {60, 60}});
}

const char* friendMark(const std::string& friendship)
{
    return friendship == "Agree"     ? "res/Bulletin_board/bulletin_icon_friend.png"
           : friendship == "Request" ? "res/Bulletin_board/bulletin_icon_share.png"
                                     : nullptr;
}

std::string eventName(int event_id)
{
    const auto found =
        std::ranges::find_if(event_data, [&](const auto& event) { return event->event_id == event_id; });
    return found == event_data.end() ? "" : (*found)->event_name;
}

} // namespace

void gameRanking::set_listview()
{
    m_pictures.clear();
    engine::ListView& list = m_rows.begin(*m_root, {.place = kListPlace, .size = kListSize, .gap = kRowGap});
    const std::vector<StRankingInfo>& rows = m_lists[m_whose];
    const std::size_t first = std::size_t(m_page) * kRankingRows;
    for (std::size_t row = first; row < std::min(first + kRankingRows, rows.size()); ++row) {
        list.append(rankingRow(rows[row]));
    }
    m_rows.end();
    showPages();
    showInList("Button_frienddetails", m_tab == Friendship);
    showInList("Button_gooddetails", m_tab == Good);
    if (m_tab == Event) {
        setEventChoice();
    }
    m_ready = true;
}

engine::Ref<engine::Node> gameRanking::rankingRow(const StRankingInfo& row)
{
    auto line = engine::make<engine::Node>();
    line->setSize(kRowSize);
    addSprite(*line, row.profile_color == "red" ? "res/ranking/panel_pink.png" : "res/ranking/panel_blue.png",
              {376, kMiddle});
    addMedal(*line, row.rank);
    m_pictures.add(*line, row.disp_user_id, row.profile_avatar_image, {kPictureX, kMiddle}, kPictureWidth);
    addSprite(*line, "res/ranking/image_waku.png", {kPictureX, kMiddle});

    TextLook look{.color = kNameInk, .area = {287, 40}, .anchor = {0, 0.5f}, .align = engine::Align::Left};
    look.font = "";
    addText(*line, row.user_name, {120, 46}, look);
    look.font = engine::kGameFont;
    look.color = kInk;
    addText(*line, formatNumber(row.ranking_point), {128, 10}, look);
    float x = 458;
    for (const int count : {row.gold_count, row.silver_count, row.bronze_count}) {
        addText(*line, formatNumber(count), {x, 10}, {.color = kInk, .area = {60, 40}});
        x += 50;
    }
    const char* mark = friendMark(row.friend_request_status);
    if (mark && row.disp_user_id != mynetdata->my_disp_user_id) {
        addSprite(*line, mark, {558, 40}).setScale(0.5f);
    }
    addVisitButton(*line, row);
    return line;
}

// --- visits ----------------------------------------------------------------------------------------

void gameRanking::addVisitButton(engine::Node& line, const StRankingInfo& row)
{
    const bool closed =
        row.disp_user_id == mynetdata->my_disp_user_id ||
        std::ranges::any_of(m_blocked, [&](const auto& one) { return one.disp_user_id == row.disp_user_id; });
    const char* look = closed ? "res/friend/btn_visit_mini_off.png" : "res/ranking/btn_access.png";
    auto button = engine::make<engine::Button>(look, look);
    button->setSize({64, 42});
    button->setAnchor(0.5f, 0.5f);
    button->setPosition(609, kMiddle);
    if (!closed) {
        wire(*button, [this, id = row.disp_user_id, friendship = row.friend_request_status](engine::Widget*) {
            visit(id, friendship);
        });
    }
    line.add(button, 0, "visit" + std::to_string(row.list_index));
}

// The reply closes this window and shows the other town.
void gameRanking::visit(const std::string& disp_user_id, const std::string& friendship)
{
    if (disp_user_id.empty() || !acceptRankingTap()) {
        return;
    }
    mynetdata->visit_friend.friend_request_status = friendship;
    mynetdata->visit_from = VISIT_FROM_RANKINGS;
    m_connection.friend_visit(disp_user_id);
    awaitReply();
    game_cont->award_add(AWARD_VISITED, 1);
    m_pictures.clear();
    playSound(SE_DECIDE);
}

// --- past events -----------------------------------------------------------------------------------

void gameRanking::setEventChoice()
{
    if (m_choice) {
        m_choice->removeFromParent();
    }
    const int newest = mynetdata->last_ended_event_id;
    if (newest <= 0) {
        return;
    }
    showInList("Button_category", true);
    showInList("Text_category", true);
    listText("Text_category", eventName(m_event), 12);

    const int choices = std::min(newest, kMostChoices);
    auto back = engine::make<engine::Panel>();
    back->setPicture("res/ranking/list_back.png", {4, 4, 4, 4});
    back->setSize({kChoiceSize.width, kChoiceSize.height * float(choices)});
    back->setAnchor(0, 1);
    back->setPosition(onScreen(kChoicePlace));
    back->setTouchable(true);
    back->setVisible(false);
    for (int place = 0; place < choices; ++place) {
        const int event = newest - place;
        auto button = engine::make<engine::Button>("res/ranking/list_off.png", "res/ranking/list_on.png");
        button->setSize(kChoiceSize);
        button->setAnchor(0, 0);
        button->setPosition(0, kChoiceSize.height * float(choices - 1 - place));
        button->onClick([this, event](engine::Widget&) {
            if (acceptRankingTap()) {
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
