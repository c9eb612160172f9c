/*
 * Shows the player one message at a time from several queues. showNotices runs the steps in a
 * fixed order, and each checks for itself whether the screen is free, so a dialog opened by one
 * holds back those after it. What can't be shown stays queued for a later call. popup_check leads
 * the start from the login bonus over the news to the event banner; its two OPEN values mean that
 * a window is up and the next step has to wait.
 */
#include "engine/animation.h"
#include "engine/director.h"
#include "engine/settings.h"
#include "game/steps.h"
#include "menus/login_bonus.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "widgets/figures.h"

#include <algorithm>

// What the player is told of one after the other: at the start the login bonus, the news and a running event,
// later what a rise of the city level has brought. popup_check says how far the start has got.

namespace {

constexpr int kMostBonusDays = 25;
constexpr int kEventTalkMission = 10008;

// Flushed at once, so that a value already acted on isn't lost if the app is ended soon after.
void store(const char* key, int value)
{
    engine::settings().setInt(key, value);
    engine::settings().flush();
}

int populationOf(int city_lv)
{
    // A level without a row counts as population 0.
    const picojson::value* row = findMasterRow("master_city_lv", "city_lv", city_lv);
    return row ? columnInt(*row, "population") : 0;
}

// A feature that the city has grown into.
void tellFeature(gameScene& town, int action_id)
{
    // An action that isn't found still gets its dialog, with an empty name and level 0.
    const auto found = std::find_if(action_data.begin(), action_data.end(),
                                    [&](const auto& action) { return action->action_id == action_id; });
    const std::string name = found == action_data.end() ? "" : (*found)->action_name;
    std::string title, message;
    // These two open with the population, not just by name, so the title states the number
    // reached. If the row of the unlock level says 500, it reads 人口『500人』達成.
    if (action_id == ACTION_EVENTS || action_id == ACTION_REQUESTS) {
        const int level = found == action_data.end() ? 0 : (*found)->unlock_level;
        title = formatText(localText("ls06029", "人口『%s"), formatNumber(populationOf(level))) +
                localText("ls06031", "人』達成");
        message = action_id == ACTION_REQUESTS
                      ? formatText(localText("ls06030", "%sが\n発生する様になりました。"), name)
                      : formatText(localText("ls06032", "%s期間中に"), name) +
                            formatText(localText("ls06033", "%sへの\n参加が可能になりました"), name);
    } else {
        title = name + localText("ls06002", "機能解放");
        message = name + localText("ls06001", "の機能が解放されました！");
    }
    gameDialog::create(DIALOG_FEATURE_UNLOCKED, title, message)->showOn(&town, Z_QUESTION);
}

// The guide's words would lie over it where the tutorial has left the view.
void showEventObject(gameScene& town)
{
    // Nothing moves when the event's object doesn't stand in the town.
    const auto found = std::ranges::find_if(
        build_objects, [](const auto& object) { return object->object_id == mynetdata->event_object; });
    if (found != build_objects.end()) {
        town.build_view_adjust((*found)->grid_x, (*found)->grid_y);
    }
}

// Tells one entry for each call. The rest wait until the dialog is closed and the town is back in
// play.
void tellLevelUp(gameScene& town)
{
    if (!town.isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW) || mydata->scene_mode != SCENE_PLAY ||
        lvup_object_list.empty()) {
        return;
    }
    // The content is moved out before erase destroys the element, so entry can be used freely
    // below.
    const SHOP_LV entry = std::move(*lvup_object_list.front());
    lvup_object_list.erase(lvup_object_list.begin());
    switch (entry.entry_kind) {
    case LEVELUP_PANEL:
        gameDialog::create(DIALOG_PANEL_OPENED, localText("ls01970", "ミッションパネル2開放!"), entry.name)
            ->showOn(&town, Z_WINDOW);
        break;
    case LEVELUP_POPULATION:
        gameDialog::create(DIALOG_FEATURE_UNLOCKED, localText("ls00278", "人口突破"), entry.name)
            ->showOn(&town, Z_WINDOW);
        town.present_count_change(1);
        break;
    case LEVELUP_EVENT:
        gameDialog::create(DIALOG_BONUS_ITEM, localText("ls03015", "ボーナスアイテム"), entry.name)
            ->showOn(&town, Z_CARD);
        break;
    case LEVELUP_ACTION:
        tellFeature(town, entry.entry_value);
        break;
    default: {
        auto dialog =
            gameDialog::create(DIALOG_ON_SALE, entry.name,
                               formatText(localText("ls00281", "%sが売りに出されました！"), entry.name));
        dialog->buildObjectID(entry.object_id);
        dialog->showOn(&town, Z_QUESTION);
        // The entry itself is already out of the list, so this looks at what is still to come.
        // With three new objects the button is marked with the third, not three times.
        if (std::ranges::none_of(lvup_object_list,
                                 [](const auto& one) { return one->entry_kind == LEVELUP_OBJECT; })) {
            showMark(town.widgets->Button_Build, true);
        }
        mydata->mission_wait = 5;
        break;
    }
    }
}

// Stricter than what tellLevelUp asks for: the start, a lesson or a running show holds these steps
// back as well.
bool freeForStart(const gameScene& town)
{
    return town.isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW | BLOCK_START | BLOCK_LESSON | BLOCK_SHOW);
}

void handOutMission(gameScene& town)
{
    if (lvup_mission_list.empty() || !freeForStart(town)) {
        return;
    }
    const int index = placeOfMission(lvup_mission_list.front());
    // Taken off the queue before the index is checked, so an unknown mission is dropped and
    // doesn't block those behind it.
    lvup_mission_list.erase(lvup_mission_list.begin());
    if (index < 0) {
        return;
    }
    MASTER_MISSION& mission = *master_mission[std::size_t(index)];
    // Tested before the status changes, so a mission that was already running isn't counted a
    // second time.
    if (mission.status <= MISSION_OFFERED) {
        town.mission_count_change(1);
    }
    mission.status = MISSION_RUNNING;
    town.setNormalMission(index, true);
}

void startOrder(gameScene& town)
{
    // Waits until no mission is left to hand out, so the show doesn't come between two of them.
    if (lvup_mission_list.empty() && mydata->order_start_state == ORDER_START_READY &&
        mydata->scene_mode == SCENE_PLAY && town.isFreeOf(BLOCK_REPLY | BLOCK_SWIPE) && freeForStart(town)) {
        mydata->order_start_state = ORDER_START_IDLE; // from here on deliveries count
        beginShow(SCENE_ORDER_START);
    }
}

void showLoginBonus(gameScene& town)
{
    if (isDialogOpen() || mynetdata->popup_check != START_BONUS) {
        return;
    }
    const int day = engine::settings().getInt("login_bonus_count");
    // Day 0 is the usual case after a bonus was shown, since the count is set back below. Days
    // outside 1 to 25 go straight on to the news, which may open in the same call of showNotices.
    if (day < 1 || day > kMostBonusDays) {
        mynetdata->popup_check = START_NEWS;
        return;
    }
    // State and count are changed before the window opens, so the same bonus can't appear twice,
    // not even after a restart.
    mynetdata->popup_check = START_BONUS_OPEN;
    store("login_bonus_count", 0);
    town.add(gameLoginBonus::create(day), Z_CARD);
    game_cont->award_add(AWARD_LOGIN, 1);
}

void showNews(gameScene& town)
{
    if (isDialogOpen() || mynetdata->popup_check != START_NEWS) {
        return;
    }
    mynetdata->popup_check = START_NEWS_OPEN;
    mydata->news_open_important = true;
    town.button_news_Action();
    // popup_check is set before the call so that a change made during it can be noticed. If no
    // layer came up and the value is still the same, the step is taken back; a value moved on
    // meanwhile is kept.
    if (!town.isChildLayer() && mynetdata->popup_check == START_NEWS_OPEN) {
        mynetdata->popup_check = START_NEWS; // refused: once more with the next frame
    }
}

// The guide has a word on the event. What has come up meanwhile is read first: it would lie below.
void tellOfEvent(gameScene& town)
{
    // The wish stays in event_talk_due while something is in the way, and showNotices tries again.
    if (!mydata->event_talk_due || !town.isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW) ||
        mydata->scene_mode != SCENE_PLAY) {
        return;
    }
    mydata->event_talk_due = false;
    // If the mission isn't known, the talk is dropped, since the flag is already cleared.
    if (const int index = placeOfMission(kEventTalkMission); index >= 0) {
        const MASTER_MISSION& talk = *master_mission[std::size_t(index)];
        auto dialog = gameDialog::create(DIALOG_GUIDE_TALK, talk.mission_name, talk.citizen_start_message);
        dialog->buildObjectID(index + 1);
        dialog->showOn(&town, Z_TALK);
    }
}

void announceEvent(gameScene& town)
{
    // Takes the first running event that isn't the one last announced.
    const auto found = std::find_if(event_data.begin(), event_data.end(), [](const auto& event) {
        return event->event_state == EVENT_RUNNING && event->event_id != mynetdata->now_event_id;
    });
    if (found == event_data.end() || mydata->scene_mode != SCENE_PLAY || !UnlockCheck(ACTION_EVENTS)) {
        return;
    }
    // Saved before the banner plays, so the event isn't announced again after a restart, even if
    // the banner was cut short.
    mynetdata->now_event_id = (*found)->event_id;
    store("now_event_id", mynetdata->now_event_id);
    showEventObject(town);

    auto banner = makePlayer("res/event/event_start_00");
    const engine::Size screen = engine::director().visibleSize();
    banner->setPosition(screen.width / 2, screen.height / 2);
    banner->setScale(0.8f);
    banner->play("event_start_00_00/anime_1", 1);
    banner->setFrameSkipEnabled(false);
    // The talk is marked as due before it is tried; if a dialog is in the way just then, a later
    // showNotices catches up. Removing the player comes last, as it may destroy the banner and
    // this callback with it. The banner is a child of town, which the callback holds by reference.
    banner->setPlayEndCallback([&town](ss::Player* player) {
        mydata->event_talk_due = true;
        tellOfEvent(town);
        player->removeFromParent();
    });
    playSound(SE_RAID);
    town.add(banner, Z_SHOW, TAG_EVENT_START);
}

} // namespace

// Rises in level come first and the event last, so older news is read before the banner plays.
// While the town isn't awake, nothing is told and the queues keep what they hold.
void showNotices(gameScene& town)
{
    if (!mydata->townIsAwake()) {
        return;
    }
    tellLevelUp(town);
    handOutMission(town);
    startOrder(town);
    showLoginBonus(town);
    showNews(town);
    tellOfEvent(town);
    if (town.isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW) && mynetdata->popup_check >= START_BANNER) {
        mynetdata->popup_check = START_MODE_MAX;
        announceEvent(town);
    }
}
