// Buttons that lead from a request or a notice to the place where it can be done.
#include "scene/shortcuts.h"

#include "records/actions.h"
#include "records/session.h"
#include "scene/game_scene.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int kNoPage = -1;

struct Shortcut
{
    ActionId action_id;
    const char* picture;
    void (gameScene::*open)(engine::Widget*);
    int page = kNoPage; // that the window opens on
};
// A null handler marks the one place that is no window: followShortcut selects the city hall
// instead. Rows that end without a number keep kNoPage and leave the session's shortcut_index as
// it was, while 0 is a real page and is stored.
constexpr Shortcut kShortcuts[] = {
    {ACTION_BUILD, "shop", &gameScene::button_build_Action},
    {ACTION_EXCHANGE, "point", &gameScene::button_premium_Action, 0},
    {ACTION_FRIENDSHIP, "friend", &gameScene::button_friend_Action, 0},
    {ACTION_FRIENDS, "friend", &gameScene::button_friend_Action},
    {ACTION_POST, "board", &gameScene::button_message_Action},
    {ACTION_HELP, "friend", &gameScene::button_friend_Action},
    {ACTION_RAID, "mission", &gameScene::button_raid_mission_Action},
    {ACTION_CLEAN_FRIEND, "friend", &gameScene::button_friend_Action},
    {ACTION_REQUEST, "req", &gameScene::button_mission_Action},
    {ACTION_TRADE, "friend", &gameScene::button_friend_Action},
    {ACTION_DRAW, "gasha", &gameScene::button_gasha_Action},
    {ACTION_CONVERT, "crystal", &gameScene::button_clystal_Action, 0},
    {ACTION_CITYHALL_LOOK, "cityhall", nullptr},
    {ACTION_CUSTOM_PART, "depot", &gameScene::button_strage_Action, 9},
    {ACTION_COLLECT_EVENT, "howtoplay", &gameScene::button_event_Action, 0},
};

// The result points into the static table, so it stays valid; null means that the action has no
// shortcut. With two rows for one action, the first would win.
const Shortcut* shortcutOf(int action_id)
{
    const auto found = std::find_if(std::begin(kShortcuts), std::end(kShortcuts),
                                    [&](const Shortcut& each) { return each.action_id == action_id; });
    return found == std::end(kShortcuts) ? nullptr : found;
}

} // namespace

std::string shortcutPicture(int action_id)
{
    // ACTION_RAID, for example, gives "res/mission/btn_shortcut_mission".
    const Shortcut* shortcut = shortcutOf(action_id);
    return shortcut ? std::string("res/mission/btn_shortcut_") + shortcut->picture : "";
}

void followShortcut(int action_id)
{
    gameScene* town = gameScene::sharedGameScene();
    const Shortcut* shortcut = shortcutOf(action_id);
    if (!town || !shortcut) {
        return;
    }
    // Stored before the handler is called, so that it is in place when the window opens;
    // ACTION_CUSTOM_PART, for one, stores 9.
    if (shortcut->page != kNoPage) {
        mynetdata->shortcut_index = shortcut->page;
    }
    // No button was tapped, so the handler gets null for its widget; one that is listed in the
    // table has to cope with that.
    if (shortcut->open) {
        (town->*shortcut->open)(nullptr);
    } else {
        town->select_cityhall();
    }
}
