// The rows of the rankings, and the choice of a past event.
#include "engine/sprite.h"
#include "menus/ranking.h"
#include "phone/game_sound.h"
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
constexpr int kFromRankings = 1;                 // visit_from
constexpr int kVisitAward = 11, kAddToAward = 1; // award_clear
constexpr engine::Color kInk{114, 90, 64, 255}, kMedalInk{254, 97, 42, 255}, kNameInk{245, 255, 139, 255};
constexpr std::string_view kFont = engine::kGameFont;

engine::Vec2 onScreen(engine::Vec2 place)
{
    return {calcScreenScaleWidth(place.x), calcScreenScaleHeight(place.y)};
}

engine::Size onScreen(engine::Size size)
{
    return {calcScreenScaleWidth(size.width), calcScreenScaleHeight(size.height)};
}

engine::Sprite& addSprite(engine::Node& line, const std::string& file, engine::Vec2 place)
{
    auto sprite = engine::make<engine::Sprite>(file);
    sprite->setPosition(place);
    return *line.add(sprite);
}

engine::Text& addText(engine::Node& line, const std::string& text, float size, engine::Color color,
                      engine::Vec2 place, engine::Size area, std::string_view font = kFont)
{
    auto label = engine::make<engine::Text>(text, size, font);
    label->setTextColor(color);
    label->setArea(area);
    label->setAlign(engine::Align::Center, engine::VAlign::Center);
    label->setAnchor(0.5f, 0.5f);
    label->setPosition(place);
    return *line.add(label);
}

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
    addText(line, ranked ? formatNumber(rank) : "-", ranked ? look->size : looks[0].size, kMedalInk, {27, 25},
            {60, 60});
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
    for (engine::Node* old :
         {static_cast<engine::Node*>(m_list.get()), static_cast<engine::Node*>(m_bar.get())}) {
        if (old) {
            old->removeFromParent();
        }
    }
    m_pictures.clear();
    auto list = engine::make<engine::ListView>();
    list->setAnchor(0.5f, 0.5f);
    list->setPosition(onScreen(kListPlace));
    list->setSize(onScreen(kListSize));
    list->setItemMargin(kRowGap);
    const std::vector<StRankingInfo>& rows = m_lists[m_whose];
    const std::size_t first = std::size_t(m_page) * kRankingRows;
    for (std::size_t row = first; row < std::min(first + kRankingRows, rows.size()); ++row) {
        list->append(rankingRow(rows[row]));
    }
    list->jumpToTop();
    list->onScroll([this](engine::ScrollView&, engine::ScrollEvent event) {
        if (event == engine::ScrollEvent::Scrolling && m_bar) {
            m_bar->refresh();
        }
    });
    m_list = m_root->add(list);
    if (!rows.empty()) {
        m_bar = ScrollBarView::create(list.get(), 0, 1);
    }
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
    addPicture(*line, row);

    engine::Text& name = addText(*line, row.user_name, 14, kNameInk, {120, 46}, {287, 40}, "");
    engine::Text& points = addText(*line, formatNumber(row.ranking_point), 14, kInk, {128, 10}, {250, 40});
    for (engine::Text* text : {&name, &points}) {
        text->setAnchor(0, 0.5f);
        text->setAlign(engine::Align::Left, engine::VAlign::Center);
    }
    float x = 458;
    for (const int count : {row.gold_count, row.silver_count, row.bronze_count}) {
        addText(*line, formatNumber(count), 14, kInk, {x, 10}, {60, 40});
        x += 50;
    }
    const char* mark = friendMark(row.friend_request_status);
    if (mark && row.disp_user_id != mynetdata->my_disp_user_id) {
        addSprite(*line, mark, {558, 40}).setScale(0.5f);
    }
    addVisitButton(*line, row);
    return line;
}

void gameRanking::addPicture(engine::Node& line, const StRankingInfo& row)
{
    if (const auto picture = WebImageData::createData("", "")) {
        picture->setPosition(kPictureX, kMiddle);
        line.add(picture);
        picture->initWithUrl_Base64(profileImageUrl(row.disp_user_id, row.profile_avatar_image));
        picture->setScale(kPictureWidth / std::max(picture->size().width, 1.0f));
        m_pictures.push_back(picture);
    }
    addSprite(line, "res/ranking/image_waku.png", {kPictureX, kMiddle});
}

// Pictures that have come since are shown.
void gameRanking::checkPictures()
{
    std::erase_if(m_pictures, [](const engine::Weak<WebImageData>& picture) {
        if (!picture) {
            return true;
        }
        const bool shown = picture->urlCheck(picture->name());
        picture->setScale(kPictureWidth / std::max(picture->size().width, 1.0f));
        return shown;
    });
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
    mynetdata->visit_from = kFromRankings;
    m_connection.friend_visit(disp_user_id);
    awaitReply();
    game_cont->award_clear(kVisitAward, 1, "", kAddToAward);
    m_pictures.clear();
    gameSound::getInstance()->playSe(SE_DECIDE);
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
                gameSound::getInstance()->playSe(SE_DECIDE);
            }
        });
        addText(*button, eventName(event), 14, kInk, {kChoiceSize.width / 2, kChoiceSize.height / 2},
                {kChoiceSize.width - 16, kChoiceSize.height})
            .setAlign(engine::Align::Left, engine::VAlign::Center);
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
