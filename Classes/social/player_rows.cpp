// Rows of players, and what their buttons do: visits, cards, messages.
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "social/board_popups.h"
#include "social/friend_popups.h"
#include "social/social_window.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <tuple>

namespace {

constexpr engine::Vec2 kListPlace{400, 205};
constexpr engine::Size kListSize{660, 246}, kRowSize{650, 58}, kButtonSize{64, 42};
// kMiddle is half the row height of 58, so the two must change together.
constexpr float kRowGap = 10, kMiddle = 29;
constexpr float kPictureX = 84.5f, kPictureWidth = 46, kPanelX = 380, kBalloonX = 32, kIconX = 483;
constexpr float kFriendshipY = 17, kPointsEnd = 42;
constexpr float kFirstButtonX = 537, kSecondButtonX = 607;
constexpr engine::Color kNameInk{245, 255, 139, 255}, kInk{114, 90, 64, 255};
constexpr int kMostPoints = 9999, kMostPeople = 9'999'999, kMostFriends = 99;

// Gives the first match, or null when there is none. The pointer leads into the vector itself, so
// it must not be kept once that list is filled again or loses an entry.
const StFriendData* search(const std::vector<StFriendData>& players, const std::string& disp_user_id)
{
    const auto found = std::ranges::find(players, disp_user_id, &StFriendData::disp_user_id);
    return found == players.end() ? nullptr : &*found;
}

} // namespace

// --- rows ------------------------------------------------------------------------------------------

engine::ListView& socialWindow::beginRows()
{
    // emptyRow adds a picture to m_pictures for each row it makes, so the ones of the earlier rows
    // are dropped before new rows begin.
    m_pictures.clear();
    return m_rows.begin(*m_root, {.place = kListPlace, .size = kListSize, .gap = kRowGap});
}

engine::Ref<engine::Node> socialWindow::emptyRow(const StFriendData& player)
{
    auto row = engine::make<engine::Node>();
    row->setSize(kRowSize);
    m_pictures.add(*row, player.disp_user_id, player.profile_image, {kPictureX, kMiddle}, kPictureWidth);
    addSprite(*row, "res/friend/list_waku.png", {kPictureX, kMiddle});
    addSprite(*row,
              player.profile_color == "red" ? "res/friend/list_panel_pink.png"
                                            : "res/friend/list_panel_blue.png",
              {kPanelX, kMiddle});
    return row;
}

// Adds nothing when the status has no mark or when the row is the player's own.
void socialWindow::addRelation(engine::Node& row, const StFriendData& player)
{
    const char* mark = friendMark(player.friend_request_status);
    if (mark && player.disp_user_id != ownTown().disp_user_id) {
        addSprite(row, mark, {kIconX, kMiddle});
    }
}

void socialWindow::addRowButton(engine::Node& row, const RowButton& look, float x, int tag)
{
    const std::string picture = look.picture;
    auto button = engine::make<engine::Button>(picture + ".png", picture + "_on.png");
    button->setSize(kButtonSize);
    button->setAnchor(0.5f, 0.5f);
    button->setPosition(x, kMiddle);
    if (look.tapped) {
        wire(*button, [this, tapped = look.tapped](engine::Widget* sender) {
            (this->*tapped)(sender);
            playSound(SE_DECIDE);
        });
    }
    // The button is named after the last part of the picture's path: "res/friend/visit" gives
    // "visit". Without a slash rfind gives npos, which plus 1 is 0, so the whole string is the
    // name.
    button->setName(picture.substr(picture.rfind('/') + 1));
    row.add(button, 0, tag);
}

engine::Ref<engine::Node> socialWindow::playerRow(const StFriendData& player, const PlayerLook& look)
{
    auto row = emptyRow(player);
    if (look.help) {
        addSprite(*row, look.help, {kBalloonX, kMiddle});
    }
    // A friendshipX of 0 leaves the points out. Otherwise it is the place of their background, and
    // the number ends 42 to the right of it because its anchor is at its right edge.
    if (look.friendshipX > 0) {
        addSprite(*row, "res/friend/friendship_bg.png", {look.friendshipX, kFriendshipY});
        addText(*row, formatNumber(player.friendship_point, kMostPoints),
                {look.friendshipX + kPointsEnd, kFriendshipY},
                {.size = 13, .anchor = {1, 0.5f}, .align = engine::Align::Right});
    }
    const std::tuple<float, float, std::string> line[] = {
        {126, 118, player.nickname},
        {249, 96, localText("ls00183", "人口") + formatNumber(player.population, kMostPeople)},
        {349, 110,
         localText("ls00184", "フレンド") + formatNumber(player.friend_count, kMostFriends) + " / " +
             formatNumber(friendLimit(player.city_lv), kMostFriends)}};
    for (const auto& [x, width, text] : line) {
        addText(*row, text, {x, 46},
                {.size = 13,
                 .color = kNameInk,
                 .area = {width, 20},
                 .anchor = {0, 0.5f},
                 .align = engine::Align::Left});
    }
    addText(
        *row, player.profile_comment, {126, 18},
        {.size = 12, .color = kInk, .area = {230, 40}, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    addRowButton(*row, look.first, kFirstButtonX, player.list_index);
    addRowButton(*row, look.second, kSecondButtonX, player.list_index);
    return row;
}

void socialWindow::showPlayers(const std::vector<StFriendData>& players, int mostPages,
                               const std::function<engine::Ref<engine::Node>(const StFriendData&)>& row)
{
    const int count = int(players.size());
    // The division rounds up: if a page had 5 rows, 11 players would give (11 + 4) / 5 = 3 pages,
    // and the last would hold one row. No players give 0 pages. mostPages caps the result, so
    // players beyond the last allowed page are not counted in.
    pages().count(std::min((count + kPageRows - 1) / kPageRows, mostPages));
    engine::ListView& list = beginRows();
    const int first = pages().page() * kPageRows;
    for (int place = first; place < std::min(first + kPageRows, count); ++place) {
        list.append(row(players[std::size_t(place)]));
    }
    m_rows.end();
    showEmptyText(players.empty());
}

// --- who it is -------------------------------------------------------------------------------------

const StFriendData* socialWindow::friendOf(const std::string& disp_user_id) const
{
    return search(m_friends, disp_user_id);
}

// Requests are searched before friends, so someone in both lists is returned as the one who asks.
// Null means he is in neither.
const StFriendData* socialWindow::get_frienddata(const std::string& disp_user_id) const
{
    const StFriendData* asking = search(m_requests, disp_user_id);
    return asking ? asking : friendOf(disp_user_id);
}

// Returns a copy, so the caller can keep it while the lists change. On the report panel the
// partner is the sender of the notification; elsewhere it is the player of the row, taken from
// m_friends if he is there. When nothing is found the result is a blank record, which showDetail
// and button_detail_list_action3 recognise by its empty disp_user_id.
StFriendData socialWindow::partnerOf(const engine::Widget* button) const
{
    if (m_panel == m_traits.reportPanel) {
        const StNotificationData* report = rowOf(m_reports, button);
        return report ? senderOf(*report).value_or(StFriendData()) : StFriendData();
    }
    const StFriendData* row = rowOf(players(), button);
    const StFriendData* known = row ? friendOf(row->disp_user_id) : nullptr; // more than a search tells
    return known ? *known : row ? *row : StFriendData();
}

// --- visits ----------------------------------------------------------------------------------------

// The reply closes the window and shows the other town.
void socialWindow::visit(const StFriendData& partner, int report)
{
    // The flag and the report number are both stored before visitTown is called.
    mynetdata->visit_list_flag = gameScene::sharedGameScene()->AreaUnlockCheck();
    m_visitReport = report;
    visitTown(partner, m_traits.visitFrom);
}

void socialWindow::button_visit_list_action(engine::Widget* sender)
{
    visit(partnerOf(sender));
}

void socialWindow::button_visit_list_action_del(engine::Widget* sender)
{
    // Does nothing when the button belongs to no report, since there would be no notification_id
    // to hand on.
    if (const StNotificationData* report = rowOf(m_reports, sender)) {
        visit(partnerOf(sender), report->notification_id);
    }
}

// --- cards and messages ----------------------------------------------------------------------------

void socialWindow::showDetail(const StFriendData& player, FriendDetailMode mode)
{
    if (player.disp_user_id.empty()) {
        return;
    }
    const auto card = friendDetailPopup::create(player, mode, m_traits.event);
    // The callback holds a plain pointer to the card, so the card must still exist when it runs.
    // detailClosed is told on every close, changed or not; the lists are touched only after a
    // change.
    open(card, [this, shown = card.get()](bool changed) {
        const StFriendData& other = shown->player();
        detailClosed(other);
        if (changed) {
            if (other.friend_request_status != kIsFriend) { // whether or not the next list comes
                // friend_count drops by the number of entries really erased: 1 for a friend who
                // was removed, 0 for someone who was never in m_friends, such as a withdrawn
                // request.
                ownTown().friend_count -= int(std::erase_if(m_friends, [&other](const StFriendData& one) {
                    return one.disp_user_id == other.disp_user_id;
                }));
                // Erasing shifts the later entries: without place 2 of five, the old 3 and 4 move
                // to 2 and 3, and list_index has to follow.
                for (int place = 0; place < std::ssize(m_friends); ++place) { // a row's buttons carry it
                    m_friends[std::size_t(place)].list_index = place;
                }
            }
            loadFriends();
        }
    });
}

void socialWindow::button_detail_list_action(engine::Widget* sender)
{
    const StFriendData player = partnerOf(sender);
    // A sender on the report panel is shown as a stranger, whatever detailMode would give for the
    // current panel.
    showDetail(player, m_panel == m_traits.reportPanel ? DETAIL_STRANGER : detailMode());
}

// He asks for friendship.
void socialWindow::button_detail_list_action4(engine::Widget* sender)
{
    showDetail(partnerOf(sender), DETAIL_ASKING);
}

// A message for his board.
void socialWindow::button_detail_list_action3(engine::Widget* sender)
{
    const StFriendData player = partnerOf(sender);
    if (player.disp_user_id.empty()) {
        return;
    }
    const auto popup = boardWritePopup::create(localText("ls00050", "メッセージ書き込み"));
    // The popup learns that it is a reply, and to whom, before it opens. Nothing in this window
    // depends on the result, so the callback is empty.
    popup->m_isReply = true;
    popup->m_receiver = player.disp_user_id;
    open(popup, [](bool) {});
}
