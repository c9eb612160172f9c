// The citizens' balloons and what they say when they are tapped.
#include "engine/platform.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/advice.h"
#include "town/balloons.h"
#include "town/event_characters.h"
#include "town/harvest.h"
#include "town/offers.h"
#include "town/raid_characters.h"

#include <algorithm>

namespace {

constexpr int kCat = 2;          // character id
// An object with instance id -1 or higher can show its repair icon, one with -2 or lower can't.
constexpr int kBrokenShown = -2; // instance ids above it

// The citizen has said his piece.
bool beginTalk(const gameScene& town, int tag)
{
    // While a list or the presents are on screen, or a show is running, the talk is refused.
    // talk_type is left alone then, so the same citizen can be tapped again later.
    const SceneMode mode = mydata->scene_mode;
    if (mode == SCENE_BUILD_LIST || mode == SCENE_STORAGE_LIST || mode == SCENE_PRESENTS ||
        !town.isFreeOf(BLOCK_SHOW)) {
        return false;
    }
    // Without a talk type, later taps no longer reach a talk event and can end in a mere reaction.
    // A tag that isn't found doesn't stop the talk: the result is still true.
    if (const int index = searchPeopleTagtoi(tag); index >= 0) {
        people_objects[std::size_t(index)]->talk_type = TALK_NONE;
    }
    return true;
}

void removeBalloon(gameScene& town, int tag)
{
    // Both the citizen and his balloon may already be gone, so callers needn't check first.
    engine::Node* citizen = town.fieldLayer->child(tag);
    if (engine::Node* balloon = citizen ? citizen->child("help") : nullptr) {
        balloon->removeFromParent();
    }
}

std::string anyOf(const std::vector<std::string>& texts)
{
    // The check for an empty list also keeps the remainder from dividing by zero.
    return texts.empty() ? "" : texts[std::size_t(engine::random31()) % texts.size()];
}

std::string wishOf(int chara_id, int subcategory)
{
    for (const picojson::value& row : masterRows("master_citizen_advice_instruction")) {
        // The table counts subcategories from 1 and the caller from 0: subcategory 2 matches the
        // row with 3. The first match wins, and without one the text is empty.
        if (columnInt(row, "citizen_id") == chara_id &&
            columnInt(row, "satisfaction_subcategory") - 1 == subcategory) {
            return columnLocalText(row, "advice_message");
        }
    }
    return {};
}

std::string adviceTitle()
{
    return localText("ls01061", "街の人口を増やすには？");
}

bool covers(const People_Object& citizen, engine::Vec2 point, int side, int below, int above)
{
    // The box includes its left and lower edges and leaves out the right and upper ones. The point
    // is cut to whole numbers before it is compared.
    const int x = int(point.x), y = int(point.y);
    return x >= citizen.screen_x - side && x < citizen.screen_x + side && y >= citizen.screen_y - below &&
           y < citizen.screen_y + above;
}

bool isUnder(const People_Object& citizen, engine::Vec2 point)
{
    // For a citizen at 100, 200 this takes x from 56 to 143 and y from 144 to 303. The box reaches
    // further up than down.
    return covers(citizen, point, 44, 56, 104);
}

bool talk(gameScene& town, const People_Object& citizen)
{
    const int tag = citizen.talk_tag;
    // The result says that the tap was meant for this citizen, not that a talk began: the event
    // may still refuse it, and the tap is used up all the same.
    switch (citizen.talk_type) {
    case TALK_ADVICE:
        town.setCharaTalkEvent0(tag);
        return true;
    case TALK_CHAT:
        town.setCharaTalkEvent1(tag, citizen.talk_chara, citizen.talk_subcategory);
        return true;
    case TALK_ANNOUNCEMENT:
        town.setCharaTalkEvent2(tag, citizen.talk_value);
        return true;
    case TALK_MISSION:
        town.setCharaTalkEvent3(tag, citizen.talk_mission_index, citizen.talk_clear);
        return true;
    case TALK_WORKER:
        town.setCharaTalkEvent4(tag);
        return true;
    case TALK_FRIEND_WORKER:
        town.setCharaTalkEvent5(tag);
        return true;
    default:
        return false;
    }
}

// A building that asks for repair comes before the people in front of it, and before a raid's cloud.
bool repairIconAt(engine::Vec2 fieldPoint)
{
    // Callers use this to leave such a tap to the building, so it has to look at the same field
    // point as they do.
    return std::ranges::any_of(build_objects, [&](const auto& object) {
        return object->icon_state == ICON_BROKEN && object->instance_id > kBrokenShown &&
               isOnIcon(*object, fieldPoint);
    });
}

void react(People_Object& citizen)
{
    // Visitors keep their state and animation and only make their sound. For the others the
    // counter goes back to 0 together with the new state, so that the reaction begins at its
    // start.
    if (citizen.kind != PEOPLE_VISITOR) {
        citizen.state = PEOPLE_REACT;
        citizen.anim_counter = 0;
        citizen.setSprAnimation(0, citizen.direction);
    }
    // The character sound holds for walkers, with one of its own for the cat. Other kinds replace
    // it below, whatever their chara_id.
    int sound = citizen.chara_id == kCat ? SE_CHARACTER + 3 : SE_CHARACTER;
    if (citizen.kind != PEOPLE_WALKER) {
        sound = citizen.kind == PEOPLE_CITIZEN ? SE_CAR : SE_PLANE;
    }
    playSound(sound);
}

bool reactAt(engine::Vec2 point)
{
    // The wide box only tells whether anybody is near. The loop below then looks for the one who
    // reacts with a narrower box, so a tap 30 to the right of a lone citizen passes here and yet
    // moves nobody.
    const bool somebody = std::any_of(people_objects.begin(), people_objects.end(),
                                      [&](const auto& citizen) { return isUnder(*citizen, point); });
    if (!somebody || repairIconAt(point)) {
        return false;
    }
    for (const auto& citizen : people_objects) {
        const int state = citizen->state;
        // Those in flight are passed over, because react() would overwrite the state that drives
        // their flight. Someone behind them can still react.
        const bool flies = state == PEOPLE_RAID_FLY || state == PEOPLE_EVENT_FLY ||
                           state == PEOPLE_WORKER_FLY || state == PEOPLE_HELPER_SENT;
        if (!flies && covers(*citizen, point, 24, 36, 84)) {
            react(*citizen);
            // One tap moves one citizen, the first in the list whose box holds the point.
            return true;
        }
    }
    return false;
}

void tapWorker(const gameScene& town, int tag, PeopleState state)
{
    const int index = searchPeopleTagtoi(tag);
    // The tag is looked up again at the tap, since the citizen may have left. State and counter
    // change together, so that the new state starts from 0.
    if (index >= 0 && town.isFreeOf(BLOCK_SHOW)) {
        people_objects[std::size_t(index)]->state = state;
        people_objects[std::size_t(index)]->anim_counter = 0;
    }
}

void reportCleared(gameScene& town, MASTER_MISSION& mission, int tag)
{
    removeBalloon(town, tag);
    mynetdata->mission_request = true;
    // The count is taken afresh from the town, because progress_value may be older than the latest
    // building.
    game_cont->mission_progress(mission.mission_id, serchBuildcountAdd(mission.clear_action_key, 0), 0);
    mission.status = MISSION_REACHED;
}

void giveHint(gameScene& town, MASTER_MISSION& mission, int index, int tag)
{
    // A hint runs as soon as it is told; there is no separate step in which the player accepts it.
    mission.status = MISSION_RUNNING;
    removeBalloon(town, tag);
    // Hints about land lead to the building areas in the town and open no dialog; the others are
    // told in words.
    if (tellsOfLand(mission)) {
        town.checkAreaBuildIn();
        town.checkNextAreaSite();
    } else {
        auto dialog =
            gameDialog::create(DIALOG_GUIDE_TALK, mission.mission_name, mission.citizen_start_message);
        // The dialog gets the place counted from 1, so the first request is 1 and not 0.
        dialog->buildObjectID(index + 1);
        dialog->showOn(&town, Z_TALK);
    }
    game_cont->mission_progress(mission.mission_id, mission.sent_progress_value, 0);
}

} // namespace

bool gameScene::select_peopleObject(int x, int y)
{
    // Taps on people count only in plain play, with the camera at rest and no gesture or show
    // going on.
    if (!isFreeOf(BLOCK_GESTURE | BLOCK_SHOW) || mydata->scene_mode != SCENE_PLAY || !cameraRests()) {
        return false;
    }
    const engine::Vec2 point = fieldPointAt({float(x), float(y)});
    bool taken = false;
    // The first person in the list who takes the tap ends the search. For each one, event
    // characters come first, then raid characters, then talk; someone under the finger with
    // nothing to say lets the search go on.
    for (std::size_t i = 0; i < people_objects.size() && !taken; ++i) {
        People_Object& person = *people_objects[i];
        taken = isUnder(person, point) &&
                (tapEventCharacter(person) || tapRaidCharacter(*this, person) || talk(*this, person));
    }
    // What nobody took goes to a monster and at last to a mere reaction. Under a repair icon both
    // are left out and the result is false, so the caller can pass the tap on. The monster is
    // looked for at the screen point, the people at the field point.
    return taken || (!repairIconAt(point) && tapMonster(*this, {float(x), float(y)})) || reactAt(point);
}

// Over the character that a raid (7), an event (10) or a troublemaker has sent.
void gameScene::set_Chara_Balloon(int index, int chara_id, int type, const std::string& image)
{
    int place = 0;
    const char* name = type == PEOPLE_EVENT_TAPPED ? "raid_help" : "raid_scout";
    // The order of these checks matters: place holds a valid position only once the search has
    // succeeded. A balloon of the same name isn't added twice, and index is checked because its
    // tag is read below.
    if (searchPeopleTag(chara_id, place) == 0 || people_objects[std::size_t(place)]->node->child(name) ||
        index < 0 || index >= std::ssize(people_objects)) {
        return;
    }
    People_Object& citizen = *people_objects[std::size_t(place)];
    // An ordinary help balloon gives way, so that the two don't overlap.
    removeBalloon(*this, citizen.tag);
    addBalloon(*citizen.node, image, kCallBalloon,
               [this, type, tag = people_objects[std::size_t(index)]->tag] {
                   const int tapped = searchPeopleTagtoi(tag);
                   if (type != PEOPLE_RAID_TAPPED && type != PEOPLE_EVENT_TAPPED) {
                       if (isFreeOf(BLOCK_SHOW)) {
                           askForRaid(*this);
                       }
                   } else if (tapped >= 0 &&
                              people_objects[std::size_t(tapped)]->state != PEOPLE_RAID_DIALOG) {
                       tapWorker(*this, tag, PeopleState(type));
                   }
               })
        ->setName(name);
}

void gameScene::setCharaTalkEvent0(int tag)
{
    if (!beginTalk(*this, tag)) {
        return;
    }
    std::vector<std::string> messages;
    for (const picojson::value& row : masterRows("master_citizen_advice_message")) {
        messages.push_back(columnLocalText(row, "advice_message"));
    }
    if (!messages.empty()) {
        gameDialog::create(DIALOG_GUIDE_TALK, adviceTitle(), anyOf(messages))->showOn(this, Z_TALK);
    }
    // The balloon goes even if the table had no message to show, as the citizen's talk type is
    // already cleared.
    removeBalloon(*this, tag);
}

void gameScene::setCharaTalkEvent1(int tag, int chara_id, int subcategory)
{
    if (!beginTalk(*this, tag)) {
        return;
    }
    // A negative subcategory means that no single wish is behind the talk, and a general tip is
    // told instead.
    if (subcategory < 0) {
        tellTip(*this, chara_id);
    } else {
        auto dialog = gameDialog::create(DIALOG_CITIZEN_TALK, adviceTitle(), wishOf(chara_id, subcategory),
                                         "chara_" + std::to_string(chara_id));
        dialog->buildObjectID(chara_id);
        dialog->showOn(this, Z_TALK);
    }
    removeBalloon(*this, tag);
}

void gameScene::setCharaTalkEvent2(int tag, int value)
{
    if (beginTalk(*this, tag)) {
        click_announce_icon(value);
    }
}

// Hands a request out, or in when it is done.
void gameScene::setCharaTalkEvent3(int tag, int mission_id, int clear)
{
    const int index = placeOfMission(mission_id);
    // beginTalk stands first, so a citizen with an unknown request loses his talk type all the
    // same and doesn't offer it again.
    if (!beginTalk(*this, tag) || index < 0) {
        return;
    }
    MASTER_MISSION& mission = *master_mission[std::size_t(index)];
    // Hints are told at once and skip the counting and the handing in below.
    if (mission.mission_type_id == REQUEST_HINT) {
        giveHint(*this, mission, index, tag);
        return;
    }
    // The caller may already know that the request is done. Otherwise it is checked here, except
    // for building requests, which are counted below.
    bool cleared = clear != 0 || (mission.clear_action_id != ACTION_BUILD && isFulfilled(mission));
    if (mission.clear_action_id == ACTION_BUILD && mission.mission_citizen_id != kGuide) {
        // If three buildings are asked for and three stand, the request is handed in at once. If
        // one stands and the request isn't running yet, it starts with a progress of 1. A request
        // of the guide isn't counted here.
        const int built = serchBuildcountAdd(mission.clear_action_key, 0);
        if (built >= mission.clear_action_value) {
            cleared = true;
        } else if (mission.status < MISSION_RUNNING) {
            // Both values start alike, so what already stood doesn't look like progress still to
            // be sent. A negative count becomes 0.
            mission.progress_value = mission.sent_progress_value = std::max(built, 0);
        }
    }
    if (cleared) {
        reportCleared(*this, mission, tag);
        return;
    }
    setNormalMission(index, false);
    // The status is raised only after this check, so a request that already runs isn't counted a
    // second time.
    if (mission.status < MISSION_RUNNING) {
        mission_count_change(1);
    }
    mission.status = MISSION_RUNNING;
}

void gameScene::setCharaTalkEvent4(int tag)
{
    tapWorker(*this, tag, PEOPLE_WORKER_TAPPED);
}

void gameScene::setCharaTalkEvent5(int tag)
{
    tapWorker(*this, tag, PEOPLE_HELPER_TAPPED);
}
