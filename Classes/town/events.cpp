/*
 * Drives each event through its states, from waiting through the requests to the server to running
 * and back. Each call of update_event takes an event at most one step further, and a state that
 * has sent a request is left alone here until it is changed. Starting an event places its building
 * and factory parts from the layout tables and adds the banner; ending it takes out what carries
 * the object ids remembered in mynetdata at the start. The factory's data must therefore be known
 * before the event becomes ready.
 */
#include "engine/audio.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/grid.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/effect_pool.h"
#include "town/event_characters.h"
#include "town/frame_series.h"
#include "town/objects.h"

#include <algorithm>
#include <array>

// A running event stands in the town: its building, a factory of four parts, a banner, other music.

namespace {

// The layout counts the parts from 1 to kParts, while the factory arrays in mynetdata count their
// slots from 0.
constexpr int kParts = 4;
constexpr int kBannerFrames = 25, kBannerZ = 10000, kBannerOpacity = 110;

// The last matching row wins. Without one the caller's fallback comes back, so calls can be nested
// to try a second kind.
Cell placeOf(const std::string& kind, Cell otherwise = {})
{
    for (const auto& row : mevent_layout) {
        if (row->layout_type == kind && row->map_id == shown_town.map_id) {
            otherwise = {row->x, row->y};
        }
    }
    return otherwise;
}

// A part without a row keeps the default cell. The range check on layout_index also keeps the
// array access in bounds.
std::array<Cell, kParts> placesOfParts()
{
    std::array<Cell, kParts> places{};
    for (const auto& row : mevent_layout) {
        if (row->layout_type == "event_factory" && row->map_id == shown_town.map_id &&
            row->layout_index >= 1 && row->layout_index <= kParts) {
            places[std::size_t(row->layout_index - 1)] = {row->x, row->y};
        }
    }
    return places;
}

FrameSeries& bannerFrames()
{
    static FrameSeries frames("res/effect/ef_ev_kaisai/ef_ev_kaisai_", kBannerFrames);
    return frames;
}

// How far a part has got with what is due at that date. What has no end never gets there.
int framesWorked(int object_id, int level, int production_type, const std::string& due)
{
    // 2^30 frames fit into an int and leave room for the caller, which adds the result to
    // work_frames.
    constexpr double limit = 1 << 30;
    double seconds = 0;
    if (due.empty() || due == kOpenEnd) {
        // The open end lies far ahead, so this is a large negative number, and the part starts too
        // far behind to finish.
        seconds = gameScene::sub_time(kOpenEnd);
    } else {
        // If a product needs 600 seconds and is due in 200, sub_time gives -200, so 400 seconds of
        // work are done. A date further off than the whole time needed counts as 0, not as
        // negative work.
        const int needed = searchImageCreatetime(object_id, level, production_type - 1) / kFramesPerSecond;
        seconds = std::max(0.0, needed + gameScene::sub_time(due));
    }
    return int(std::clamp(seconds * kFramesPerSecond, -limit, limit));
}

// The building grows with its level.
void placeEventObject(gameScene& town)
{
    const int level = shown_town.event_level;
    const Cell place = placeOf("event_object");
    // The first row that fits is used and ends the search; without one no building is placed. The
    // object id is kept because endEvent finds the building by it.
    for (const auto& row : mevent_object_grade) {
        if (row->event_id == mynetdata->event_id &&
            (row->event_object_lv == level || level == kLastEventLevel)) {
            mynetdata->event_object = row->event_object_id;
            town.set_buildObject_init(kIdClientMade, row->event_object_id, place.x, place.y, 0, level, 1);
            return;
        }
    }
}

void placeEventFactory(gameScene& town)
{
    const int level = mynetdata->factory_level;
    const auto grade =
        std::find_if(mevent_factory_grade.begin(), mevent_factory_grade.end(), [&](const auto& row) {
            return row->event_id == mynetdata->event_id && row->object_lv == level;
        });
    // Without a row for this level no part is placed, and factory_object_id keeps its former
    // value.
    if (grade == mevent_factory_grade.end()) {
        return;
    }
    const int object_id = mynetdata->factory_object_id = (*grade)->object_id;
    const auto places = placesOfParts();
    for (std::size_t slot = 0; slot < kParts; ++slot) {
        // The four parts share object and level. What tells them apart is filled in afterwards:
        // the product, the part's number and the work already done.
        Build_Object& part =
            town.set_buildObject_init(kIdClientMade, object_id, places[slot].x, places[slot].y, 0, level, 1);
        part.production_type = mynetdata->factory_production_type[slot];
        part.event_factory_no = mynetdata->factory_info_a[slot];
        part.work_frames +=
            framesWorked(object_id, level, part.production_type, mynetdata->factory_end_at[slot]);
    }
}

void addEventBanner(gameScene& town)
{
    // One banner serves the town, so a second start reuses it. It begins fully transparent, and
    // runEvent gives it its picture and opacity.
    if (town.event_banner) {
        return;
    }
    town.event_banner = town.fieldLayer->add(engine::make<engine::Sprite>(), kBannerZ, TAG_EVENT_BANNER);
    town.event_banner->setAnchor(0.5f, 0.25f);
    town.event_banner->setOpacity(0);
    town.event_banner->setAdditive(true);
    // Without a place for the effect, the banner goes to that of the event's building.
    town.event_banner->setPosition(fieldPointOf(placeOf("event_effect", placeOf("event_object"))) +
                                   kFieldOffset);
    town.event_banner_frame = 0;
}

void startEvent(gameScene& town, const EVENT_DATA& event)
{
    mynetdata->event_id = event.event_id;
    // The id is set even in a town that takes no part; music, objects and banner belong to a town
    // in the event.
    if (!shown_town.in_event) {
        return;
    }
    engine::audio().playMusic("Sound/bgm_main_2.mp3");
    placeEventObject(town);
    placeEventFactory(town);
    town.setAllFieldGrid(false, false, 0);
    if (!town.isVisit() && event.event_id != mynetdata->event_help_kakunin) {
        town.event_count_change(1);
    }
    addEventBanner(town);
}

// Shows the rise of the factory: an effect on each part, then a dialog that gets the level before
// the rise. With a scout_target_friend the effects are left out and the dialog keeps slot 1;
// otherwise the last part found decides the slot.
void showFactoryUpgrade(gameScene& town)
{
    game_cont->event_factory_info(mynetdata->event_id);
    int slot = 1;
    for (const auto& object : build_objects) {
        if (mynetdata->scout_target_friend == 0 && object->event_factory_no >= 1) {
            town.setEffectSingle(EFFECT_UPGRADED, object->grid_x, object->grid_y, 0, 20, object->grid_w);
            slot = object->production_type - 1;
        }
    }
    auto dialog = gameDialog::create(DIALOG_FACTORY_LEVELUP, localText("ls00152", "アップグレード"), "");
    dialog->buildObjectID(mynetdata->factory_object_id);
    dialog->set_upgrade(mynetdata->factory_level - 1);
    dialog->set_production(slot);
    dialog->showOn(&town, Z_QUESTION);
    town.setEventFactoryLevel(mynetdata->factory_level);
}

void runEvent(gameScene& town)
{
    if (mynetdata->event_id >= 1 && shown_town.in_event && town.event_banner) {
        // Halving the counter holds each picture for two calls, so the 25 pictures take 50 calls
        // before they begin again.
        bannerFrames().show(*town.event_banner, town.event_banner_frame / 2);
        town.event_banner->setScale(2);
        town.event_banner->setVisible(true);
        town.event_banner->setOpacity(kBannerOpacity);
        ++town.event_banner_frame;
    }
    // The rise is shown once, because the state is reset right after it. The reset must follow
    // showFactoryUpgrade, which still reads scout_target_friend.
    if (mynetdata->event_chara_state == EVENT_CHARA_UPGRADE) {
        if (mynetdata->event_update_value >= 1) {
            showFactoryUpgrade(town);
        }
        mynetdata->event_chara_state = EVENT_CHARA_NONE;
        mynetdata->event_update_value = 0;
        mynetdata->scout_target_friend = 0;
    }
}

void tellEnd(gameScene& town, EVENT_DATA& event)
{
    // Cleared before the dialog opens, so that the waiting state doesn't tell the same end again.
    event.end_untold = false;
    gameDialog::create(DIALOG_NOTICE, event.event_name,
                       mynetdata->event_point > 0
                           ? localText("ls10201", "イベントは終了しました。\n"
                                                  "順位と報酬は次のログインでお知らせします。")
                           : localText("ls10215", "イベントは終了しました。"))
        ->showOn(&town, Z_QUESTION);
}

void endEvent(gameScene& town, EVENT_DATA& event)
{
    mynetdata->event_id = 0;
    // On the next call the waiting state finds the event over and raises last_ended_event_id.
    event.event_state = EVENT_WAITING;
    engine::audio().playMusic("Sound/bgm_main.mp3");
    // Backwards, so that taking an object out doesn't shift those still to be looked at. The
    // reference isn't used after the call.
    for (std::size_t i = build_objects.size(); i-- > 0;) {
        const Build_Object& object = *build_objects[i];
        if (object.object_id == mynetdata->event_object || object.object_id == mynetdata->factory_object_id) {
            town.takeObjectOut(object);
        }
    }
    endEventCharacters(town, event);
    tellEnd(town, event);
}

void advanceEvent(gameScene& town, int index)
{
    EVENT_DATA& event = *event_data[std::size_t(index)];
    const bool running = gameScene::check_difftime(event.event_start_time, event.event_end_time) >= 0;
    switch (event.event_state) {
    case EVENT_WAITING:
        if (running) {
            game_cont->event_init();
            // Changed together with the request, so that the next call doesn't ask again.
            event.event_state = EVENT_ASKED;
        } else if (gameScene::sub_time(event.event_start_time) >= 0) {
            // The start has passed and the event isn't running, so it is over; one that is still
            // to come doesn't get here. The highest id is kept, whatever the order of the events.
            mynetdata->last_ended_event_id = std::max(mynetdata->last_ended_event_id, event.event_id);
            if (event.end_untold) { // it ended between two towns
                tellEnd(town, event);
            }
        }
        break;
    case EVENT_KNOWN:
        game_cont->event_factory_info(event.event_id);
        event.event_state = EVENT_FACTORY_ASKED;
        break;
    case EVENT_FACTORY_KNOWN:
        mynetdata->event_tap_state = EVENT_TAP_NONE;
        // A visitor needs no count of his own and is ready at once.
        if (town.isVisit()) {
            event.event_state = EVENT_READY;
        } else {
            game_cont->event_count();
            event.event_state = EVENT_COUNT_ASKED;
        }
        break;
    case EVENT_READY:
        // Until the town is being played the event stays ready and is looked at again on the next
        // call.
        if (mydata->scene_mode == SCENE_PLAY) {
            event.event_state = EVENT_RUNNING;
            event.end_untold = true;
            event_no = index;
            startEvent(town, event);
            if (!town.isVisit()) { // a step may have been reached just before the last end
                game_cont->event_collect(event.event_id, 1, 0, 0, 0, 0, {});
            }
        }
        break;
    case EVENT_RUNNING:
        // What is open about it is read to its end.
        if (running || !town.isFreeOf(BLOCK_WINDOW | BLOCK_SHOW)) {
            runEvent(town);
        } else {
            endEvent(town, event);
        }
        break;
    default: // an answer is on its way
        break;
    }
}

} // namespace

void gameScene::update_event()
{
    // During a lesson, a swipe or a dialog no event moves on, and the banner stays as it is.
    if (!isFreeOf(BLOCK_LESSON | BLOCK_SWIPE | BLOCK_DIALOG)) {
        return;
    }
    // Hidden on each pass and shown again by runEvent, so the banner disappears by itself once no
    // event runs.
    if (event_banner) {
        event_banner->setVisible(false);
    }
    for (std::size_t i = 0; i < event_data.size(); ++i) {
        advanceEvent(*this, int(i));
    }
}

// Gives the parts already standing their new grade and picture, without placing them anew.
void gameScene::setEventFactoryLevel(int level)
{
    for (const auto& object : build_objects) {
        if (object->event_factory_no > 0) {
            object->grade = level;
            refreshPicture(*this, *object);
        }
    }
}
