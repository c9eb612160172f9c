/*
 * Runs the friend window's panels: friends, search, found players, invitations and reports. The
 * constructor sets up every panel before openAt shows one, and set_layout and setTabColor follow a
 * change of panel. The current panel, m_panel, decides which players are listed, which rows they
 * get and how their card opens. Replies to a search come in through setSearchList, which keeps the
 * players and may turn to the result panel.
 */
#include "social/friend_window.h"

#include "net/connection.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "social/friend_popups.h"

#include <algorithm>

namespace {

constexpr int kMostPages = 9;
constexpr int kSearchPage = 0; // shortcut_index
constexpr float kFriendshipX = 409, kCleaningX = 483, kMiddle = 29;

struct Title
{
    const char *key, *japanese;
};
// Indexed by Panel, so the order has to be List, Search, Found, Invite, Reports.
constexpr Title kTitles[] = {{"ls00176", "フレンドリスト"},
                             {"ls00180", "検索"},
                             {"ls00181", "検索結果"},
                             {"ls00182", "招待"},
                             {"ls00179", "報告"}};

// Both ids have to be set; an event without a mission doesn't count.
bool hasOrders(const StFriendData& player)
{
    return player.order_mission_event_id > 0 && player.order_mission_id > 0;
}

const char* helpBalloon(const StFriendData& player, bool tellsRare)
{
    // The raid may be missing from master_raid, so the end is checked before the row is read.
    const auto raid = std::ranges::find_if(
        master_raid, [&](const auto& row) { return row->raid_id == player.raid_mission; });
    // The rare balloon needs a running raid whose flg_rare is above 1. With flg_rare 1, or where
    // tellsRare is false, the same raid falls through to the plain balloon. A null result means no
    // call for help.
    if (tellsRare && player.raid_mission > 0 && raid != master_raid.end() && (*raid)->flg_rare > 1) {
        return "res/friend/balloon_help_rare.png";
    }
    return player.raid_mission > 0 || player.unlock_called > 0 || hasOrders(player)
               ? "res/friend/balloon_help.png"
               : nullptr;
}

// The player's own line, also in a friend's town.
std::string ownLine()
{
    return ownTown().nickname + "   " + localText("ls00177", " 人口") + "  " +
           formatNumber(ownTown().population) + "      " + localText("ls00178", "フレンド数  ") + "  " +
           std::to_string(ownTown().friend_count) + " / " + std::to_string(friendLimit(mynetdata->city_lv)) +
           localText("ls00280", "人");
}

} // namespace

gameFriend::gameFriend() : socialWindow(kTraits)
{
    load("dialogFriend.csd");
    // The panels are added in the order of Panel and without a number, so a new one needs the same
    // place here, in the enum and in kTitles.
    addPanel("list_bg", "Text_num");
    addPanel("search_bg");
    addPanel("result_bg", "Text_num");
    addPanel("invite_bg");
    addPanel("report_bg", "Text_num");
    setTab("Tab_list", List);
    setTab("Tab_search", Search);
    setTab("Tab_invite", Invite);
    setTab("Tab_report", Reports);
    panelText(List, "uname", ownLine());
    setEmptyText(List,
                 localText("ls00004",
                           "ゲームでのフレンドがまだいません。\n『フレンド検索』で新しい友だちを探すか、\n"
                           "『フレンド招待』であなたのフレンドをゲームに招待\nしてあげましょう。"));
    setSearchPanel();
    setInvitePanel();
    setReportPanel();

    const bool toSearch = mynetdata->shortcut_index == kSearchPage;
    if (toSearch) {
        // The shortcut is used up here; otherwise the next opening would land on the search again.
        mynetdata->shortcut_index = -1;
    }
    openAt(toSearch ? Search : List);
}

void gameFriend::close_scene()
{
    endLive();
    socialWindow::close_scene();
}

// --- panels ----------------------------------------------------------------------------------------

// What was found belongs to the search.
void gameFriend::setTabColor(int number)
{
    markChoice(
        m_root,
        {{{"Tab_list", List}, {"Tab_search", Search}, {"Tab_invite", Invite}, {"Tab_report", Reports}}},
        number == Found ? Search : number);
    // The title still goes by the real panel, so the results have their own title although the
    // search tab is marked.
    const Title& title = kTitles[number];
    setText("Title_text", title.key, title.japanese);
}

void gameFriend::set_layout(int number)
{
    showPanel(number);
    if (number == List || number == Reports) {
        loadReports();
    }
}

void gameFriend::loadFriends()
{
    request(REPLY_FRIEND_WINDOW).friend_list();
}

void gameFriend::setSearchList(const std::vector<StFriendData>& found)
{
    m_found = found;
    // A reply may come after the player has moved on to another panel. The result is kept then,
    // but he isn't pulled away from what he is looking at.
    if (m_panel == Search || m_panel == Found) {
        showPanel(Found);
    }
}

void gameFriend::set_listview()
{
    if (m_panel == Reports) {
        showReports();
    } else if (m_panel == List || m_panel == Found) {
        panelText(m_panel, "uname", ownLine()); // friends may have come or gone
        showPlayers(players(), kMostPages, [this](const StFriendData& player) { return friendRow(player); });
    }
}

engine::Ref<engine::Node> gameFriend::friendRow(const StFriendData& player)
{
    // The row depends on the panel, not on the player: somebody found by a search gets his
    // relation shown, even if he is a friend already, but no rare or cleaning balloon.
    const bool isFriend = m_panel == List;
    auto row = playerRow(player, {.help = helpBalloon(player, isFriend),
                                  .friendshipX = isFriend ? kFriendshipX : 0,
                                  .first = kVisit,
                                  .second = kCard});
    if (!isFriend) {
        addRelation(*row, player);
    } else if (player.clean_help_flg == 1) {
        addSprite(*row, "res/friend/balloon_cleanup.png", {kCleaningX, kMiddle});
    }
    return row;
}

// --- players ---------------------------------------------------------------------------------------

const std::vector<StFriendData>& gameFriend::players() const
{
    return m_panel == Found ? m_found : m_friends;
}

FriendDetailMode gameFriend::detailMode() const
{
    return m_panel == Found ? DETAIL_FOUND : DETAIL_FRIEND;
}

void gameFriend::detailClosed(const StFriendData& player)
{
    // The card works on its own copy of the player, so a changed request status is written back by
    // id to the found list. Without this the row would show the old relation until the next
    // search. An id that isn't in the list changes nothing.
    const auto found = std::ranges::find(m_found, player.disp_user_id, &StFriendData::disp_user_id);
    if (m_panel == Found && found != m_found.end()) {
        found->friend_request_status = player.friend_request_status;
    }
}

// --- reports ---------------------------------------------------------------------------------------

std::string gameFriend::giftName(int itemId) const
{
    // The name is filled in through the reference and stays empty if nothing is written to it.
    std::string name;
    searchItemNameStr(name, itemId);
    return name;
}

void gameFriend::credit(int itemId, int volume)
{
    searchItemVolumeAdd(itemId, volume);
}
