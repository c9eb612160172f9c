/*
 * Drives the town frame by frame: purchases and the clock first, then loading or play, with the
 * camera and the tools placed in between. The steps share mydata and mynetdata, and each asks for
 * itself whether the town stands, so their order in update matters. Changed master data and a long
 * absence both lead back to the title, but only once no request is waiting. A shorter absence is
 * made up for by letting the buildings work on.
 */
#include "editor/combining.h"
#include "editor/edit.h"
#include "editor/taps.h"
#include "engine/platform.h"
#include "game/steps.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/screen.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/shows.h"
#include "scene/steps.h"
#include "scene/town_widgets.h"
#include "shop/purchase_outcome.h"
#include "widgets/dialog_count.h"

#include <algorithm>
#include <utility>

namespace {

// The same count as STEP_DONE, where the loading ends; the two have to change together.
constexpr int kFirstTownStep = 110;
constexpr int kIdleSeconds = 3600, kAbsentSeconds = 5;
// Together they put the news check on frames 130, 430, 730 and so on.
constexpr int kNewsInterval = 300, kNewsPhase = 130; // frames
constexpr int kCoinWait = 59;                        // frames before collected coins run up
constexpr int kMostCoinStep = 1'000'000;

int now()
{
    return int(engine::now());
}

void countDown(int& frames)
{
    if (frames > 0) {
        --frames;
    }
}

// After 59 frames of waiting, each frame moves at most one of each power of ten, so large sums run
// quickly and the last coins slowly. 2345 loses 1111 and becomes 1234, then 123, 12, 1 and 0. The
// wait starts again only after pending has reached zero, so coins added during the run join it at
// once.
void runUpCoins()
{
    int& pending = mynetdata->coin_pending;
    int& waited = mynetdata->coin_pending_step;
    waited = pending > 0 ? waited + 1 : 0;
    if (waited > kCoinWait) {
        for (int step = kMostCoinStep; step > 0; step /= 10) {
            if (pending >= step) {
                mynetdata->coin += step;
                pending -= step;
            }
        }
    }
}

// Without a new land the option button takes the place of the land button.
void placeLandButton(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    if (!widgets.Button_Land || !widgets.Button_Option) {
        return;
    }
    // One entry with a map_id above zero is enough; an empty list means no new land.
    const bool newLand =
        std::any_of(area_check.begin(), area_check.end(), [](const auto& open) { return open->map_id > 0; });
    widgets.Button_Land->setVisible(newLand);
    if (newLand) {
        widgets.Button_Option->setPosition(widgets.optionButtonHome.x, widgets.Button_Option->y());
    } else {
        widgets.Button_Option->setPosition(widgets.Button_Land->x() - 10 * g_windowWidhRate,
                                           widgets.Button_Land->y());
    }
}

// Called only while the town stands. It counts frame_step on from where loadingFrame left it. In a
// friend's town the land button and the pending coins are left alone.
void runTown(gameScene& town)
{
    town.check_building_data();
    town.update_stamina();
    ++mydata->frame_step;
    town.update_mission();
    runShows(town);
    town.update_order_progress_view();
    town.update_event();
    town.update_award();
    town.setAllHarvestResult();
    town.button_move();
    town.checkSendMissionAction(false);
    if (!town.isVisit()) {
        placeLandButton(town);
        runUpCoins();
    }
    checkLongPress(town);
    finishCombining(town);
}

// A second a step, also after a longer gap: the next reply sets it right.
void advanceClock()
{
    // Several frames within one second add nothing, and a gap of ten seconds adds one second only.
    if (mynetdata->server_time_clock != now()) {
        mynetdata->server_time = toInt(mynetdata->server_time + 1.0);
        mynetdata->server_time_clock = now();
    }
}

// Unscheduling stops further frames behind the notice, but the current one runs on unless the
// caller leaves it, as update does after masterDataChanged.
void returnToTitle(gameScene& town, const char* key, const char* message)
{
    showNotice(&town, Z_NOTICE,
               {.kind = DIALOG_BACK_TO_TITLE,
                .title = localText("ls01069", "タイトル画面へ戻ります"),
                .message = localText(key, message)});
    town.unscheduleUpdate();
    mydata->title_return_pending = TITLE_RETURN_RAISED;
}

// What still waits for the server would be lost.
bool mayReturnToTitle()
{
    return connection::get_picoobjSize() == 0 && connection::get_picomenuobjSize() == 0;
}

// True means that the return to the title has begun and the frame must end. While requests wait, a
// changed version is passed over and tested again in the next frame, and the news check goes on.
bool masterDataChanged(gameScene& town)
{
    if (mynetdata->mst_version != mynetdata->mst_version_login && mayReturnToTitle()) {
        returnToTitle(town, "ls01139", "アプリの情報が更新されました。\nタイトル画面へ戻ります。");
        return true;
    }
    if (mydata->frame_step % kNewsInterval == kNewsPhase &&
        (mynetdata->news_version < mynetdata->news || mynetdata->issue_version < mynetdata->issue)) {
        town.news_count_change(1);
    }
    return false;
}

// Product and sums are formed in 64 bits, so a long sleep cannot overflow them. The bound of
// 1073741824 fits an int and leaves about as much room again for later counting.
void workOn(int seconds)
{
    constexpr std::int64_t limit = 1 << 30;
    const std::int64_t frames = std::int64_t{seconds} * kFramesPerSecond;
    for (const auto& object : build_objects) {
        object->work_frames = int(std::clamp(object->work_frames + frames, -limit, limit));
        object->dirt_frames = int(std::clamp(object->dirt_frames + frames, -limit, limit));
    }
}

// The game has slept: the player's buildings have worked on, and the server knows the time.
void catchUp(const gameScene& town, int seconds)
{
    if (!tutorialDone()) {
        return;
    }
    if (!town.isVisit()) {
        workOn(seconds);
    }
    game_cont->user_resume();
}

// away is the time since the last call, normally a single frame. After 4000 seconds of sleep it
// exceeds the hour just once, since the next frame measures a short time again. long_away
// remembers it in case a dialog or a waiting request bars the way to the title at that moment.
void checkAbsence(gameScene& town)
{
    const int away = now() - mynetdata->event_check_time;
    static bool long_away = false;
    long_away = mydata->townIsAwake() && (long_away || away > kIdleSeconds);
    // The exchange clears the memory and so must stand behind the other conditions; further
    // forward it would use it up while a dialog is still open. The time since the last reply
    // covers a game that stayed awake but heard nothing for an hour.
    const bool idle = !isDialogOpen() && mayReturnToTitle() && mydata->townIsAwake() &&
                      (std::exchange(long_away, false) || now() - mynetdata->last_reply_time >= kIdleSeconds);
    if (idle && !mydata->text_input_active) {
        returnToTitle(town, "ls01070", "長時間ゲームに接続されていません。\nタイトル画面に戻ります。");
    } else if (away > kAbsentSeconds && mydata->townStands()) {
        catchUp(town, away);
    }
    mynetdata->event_check_time = now();
}

void sendRequests()
{
    if (mynetdata->periodic_check_due) {
        game_cont->notification_get_check();
        mynetdata->periodic_check_due = false;
    }
    game_cont->game_update();
}

// The anchor is worked out after limitCamera, so that it follows the limited position.
void placeCamera(gameScene& town)
{
    town.view_update();
    town.fieldLayer->setScale(mydata->zoom);
    limitCamera();
    const engine::Vec2 anchor = view_anc(mydata->camera_x, mydata->camera_y);
    town.fieldLayer->setAnchor(anchor.x, anchor.y);
    town.view_update_tutorial();
}

void placeToolsAt(gameScene& town, const Build_Object& object)
{
    const engine::Vec2 point = fieldPointOf({object.grid_x, object.grid_y});
    town.setButtonPos_All(int(point.x), int(point.y));
    // An object without a sprite counts as fitting.
    const bool fits =
        !object.sprite || object.sprite->color().g > 0; // else it is red, and earns nothing there
    town.text_road_build_up_set(int(point.x), int(point.y), object.grid_x, object.grid_y, object.grid_w, fits,
                                object.object_id);
}

// The design tools stay beside what they work on.
void placeTools(gameScene& town)
{
    // An object in hand goes first. For a line of road the tools follow the flag being dragged:
    // the start while drag_flag is FLAG_START, otherwise the end.
    const SceneMode mode = mydata->scene_mode;
    if (const Build_Object* object = objectInHand()) {
        placeToolsAt(town, *object);
    } else if (mydata->place_kind == PLACE_ROAD_LINE &&
               (mode == SCENE_BUILD_PLACE || mode == SCENE_STORAGE_ROAD)) {
        const engine::Vec2 point =
            fieldPointOf(mydata->drag_flag == FLAG_START ? Cell{mydata->flag_start_x, mydata->flag_start_y}
                                                         : Cell{mydata->flag_end_x, mydata->flag_end_y});
        town.setButtonPos_All(int(point.x), int(point.y));
    }
}

} // namespace

// One frame of the town. Its timers count frames, whatever time they take.
void gameScene::update(float)
{
    pollPurchase(*this);
    keepIndicator();
    countDown(mynetdata->touch_count);
    advanceClock();
    // onKeyReleased sets this latch when it has used the back key, so the key works at most once
    // between two frames.
    mydata->back_key_latch = false;
    if (mydata->townStands() && masterDataChanged(*this)) {
        return;
    }
    checkAbsence(*this);
    if (!mydata->townStands()) {
        loadingFrame(*this);
    }
    // Asked again after the loading frame, so that a town finished just now can send requests and
    // run in the same frame.
    if (mydata->townStands()) {
        sendRequests();
    }
    placeCamera(*this);
    showMode(*this);
    animateBuildings();
    placeTools(*this);
    // Has to stand before runTown, which adds one to the count: a town arriving at 110 in this
    // frame would otherwise be at 111 already.
    if (mydata->frame_step == kFirstTownStep) {
        game_cont->admin_present_list_check();
    }
    if (mydata->townStands()) {
        runTown(*this);
    }
    if (lesson().allows(MAY_HEAR) && !isVisit()) {
        showNotices(*this);
    }
}
