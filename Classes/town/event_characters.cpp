/*
 * Brings an event's character into the streets and takes him from the tap to the event's building.
 * offerEventCharacter draws for a new one; tapEventCharacter marks him, and runEventCharacter then
 * asks for the event's count through eventcharaTap and leaves him waiting in PEOPLE_EVENT_REPLY.
 * From there letEventCharacterGo sends him walking again, while one in PEOPLE_EVENT_FLY is moved
 * by flyToEvent until he arrives. The state in mynetdata spans all this: new characters and taps
 * are accepted only while it is EVENT_CHARA_NONE.
 */
#include "town/event_characters.h"

#include "engine/platform.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/lessons.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/citizens.h"
#include "town/effect_pool.h"
#include "town/flight.h"
#include "town/town_index.h"

#include <algorithm>

namespace {

constexpr int kDrawFrames = 30;
constexpr std::size_t kArrivals = 5; // in event_work

// Null when the shown town is not in the event, even if the event's row is present.
EVENT_DATA* eventOnShow()
{
    const auto found = std::ranges::find_if(event_data, [](const auto& event) {
        return shown_town.in_event && event->event_id == mynetdata->event_id;
    });
    return found == event_data.end() ? nullptr : found->get();
}

// In percent; some objects attract them.
int attraction()
{
    int percent = 100;
    for (const EVENT_DATA& special : master_event_sp_object) {
        if (mydata->townHasSettled() && special.event_id == mynetdata->event_id &&
            townIndex().withObjectId(special.sp_object_id)) {
            percent += special.sp_event_character_rate;
        }
    }
    return percent;
}

void showSign(gameScene& town, std::size_t index)
{
    town.set_Chara_Balloon(int(index), people_objects[index]->chara_id, PEOPLE_EVENT_TAPPED,
                           "res/mission/icon_event.png");
}

// Whoever was on his way has been taken away with the town: what he brings is shown all the same.
void endLostFlight()
{
    EventCharaState& state = mynetdata->event_chara_state;
    if (state == EVENT_CHARA_FLYING && std::ranges::none_of(people_objects, [](const auto& person) {
            return person->state == PEOPLE_EVENT_FLY;
        })) {
        // flyToEvent makes this step on arrival; with nobody left to fly it would not be reached,
        // and the state would stay at FLYING.
        state = EVENT_CHARA_UPGRADE;
    }
}

// To the event's building. In a friend's town those of the own event just leave.
bool flyToEvent(gameScene& town, std::size_t index)
{
    EVENT_DATA* event = eventOnShow();
    if (!event) {
        return false;
    }
    People_Object& person = *people_objects[index];
    const bool leaves = town.isVisit() && person.chara_id == event->event_character_id;
    const Build_Object* target = leaves ? nullptr : townIndex().withObjectId(mynetdata->event_object);
    if (!target) {
        vanish(town, index);
    } else {
        if (!fly(town, person, {target->grid_x, target->grid_y})) {
            return false;
        }
        removeCitizen(index);
        town.setEffectSingle(EFFECT_UPGRADED, target->grid_x, target->grid_y, 0, 0, target->grid_w);
    }
    // Counted for those who just leave as well as for those who reach the building.
    ++event->event_work[kArrivals];
    mynetdata->event_chara_state = EVENT_CHARA_UPGRADE;
    return true;
}

} // namespace

void offerEventCharacter(gameScene& town)
{
    MyNetData& net = *mynetdata;
    // One draw every kDrawFrames frames, so the probabilities below are per draw and not per
    // frame.
    if (mydata->frame_step % kDrawFrames != 0 || !tutorialDone()) {
        return;
    }
    endLostFlight();
    const EVENT_DATA* event = eventOnShow();
    if (!event || event->event_state != EVENT_RUNNING || net.event_chara_state != EVENT_CHARA_NONE) {
        return;
    }
    // The friend's character is possible only on a visit to a friend, and then in half of the
    // draws; otherwise the event's own one is tried.
    const bool friends = town.isVisit() && visitsFriend() && engine::random31() % 2 == 0;
    const int id = friends ? event->event_friend_character_id : event->event_character_id;
    const int rate = friends ? event->event_character_probability_friend : event->event_character_probability;
    // The rate is in ten-thousandths, scaled by the attraction: 200 at 150 percent gives 300, a
    // chance of 3 percent. An id of 0 means the event has no such character, and one who is
    // already in the streets is not sent twice.
    if (id == 0 || searchPeopleId(id) > 0 || engine::random31() % 10000 >= attraction() * rate / 100) {
        return;
    }
    if (addCitizenOnRoad(town, PEOPLE_WALKER, id)) {
        // Relies on the new citizen being the last entry of people_objects.
        showSign(town, people_objects.size() - 1);
    }
}

bool runEventCharacter(gameScene& town, std::size_t index)
{
    // Read before eventcharaTap changes it, so a tap is answered in this frame and never leads
    // straight into a flight.
    const int state = people_objects[index]->state;
    if (state == PEOPLE_EVENT_TAPPED) {
        town.eventcharaTap(int(index));
    }
    return state == PEOPLE_EVENT_FLY && flyToEvent(town, index);
}

// Just marks the person and stops his walk animation; the request follows when runEventCharacter
// next sees him.
bool tapEventCharacter(People_Object& person)
{
    const EVENT_DATA* event = eventOnShow();
    if (!event || mynetdata->event_chara_state != EVENT_CHARA_NONE ||
        (person.state != PEOPLE_PAUSE && person.state != PEOPLE_WALK) ||
        (person.chara_id != event->event_character_id &&
         person.chara_id != event->event_friend_character_id)) {
        return false;
    }
    person.state = PEOPLE_EVENT_TAPPED;
    person.anim_counter = 0;
    person.setSprAnimation(0, person.direction);
    return true;
}

void endEventCharacters(gameScene& town, const EVENT_DATA& event)
{
    // Backwards, so that taking out an entry shifts only those already looked at.
    for (std::size_t i = people_objects.size(); i-- > 0;) {
        const int id = people_objects[i]->chara_id;
        if (id != 0 && (id == event.event_character_id || id == event.event_friend_character_id)) {
            vanish(town, i);
        }
    }
}

void letEventCharacterGo()
{
    gameScene* town = gameScene::sharedGameScene();
    for (std::size_t i = 0; i < people_objects.size(); ++i) {
        People_Object& person = *people_objects[i];
        if (person.state == PEOPLE_EVENT_REPLY) {
            person.walkOn();
            // Without a scene he still walks on, but there is nothing to put the sign into.
            if (town) {
                showSign(*town, i);
            }
        }
    }
}

// The count of the event decides what the character brings.
void gameScene::eventcharaTap(int index)
{
    if (event_data.empty() || index < 0 || index >= std::ssize(people_objects)) {
        return;
    }
    const EVENT_DATA* shown = eventOnShow();
    // Falls back to the first event when none is on show; the check for an empty list above makes
    // front() valid.
    const EVENT_DATA& event = shown ? *shown : *event_data.front();
    People_Object& character = *people_objects[std::size_t(index)];
    mynetdata->event_tap_state =
        character.chara_id == event.event_character_id ? EVENT_TAP_CHARACTER : EVENT_TAP_FRIEND_CHARACTER;
    mynetdata->event_tap_value = 0;
    // What an earlier tap left is cleared before event_count asks anew.
    mynetdata->event_chara_str1.clear();
    mynetdata->event_chara_str2.clear();
    setIndicator(0);
    game_cont->event_count();
    // Leaving PEOPLE_EVENT_TAPPED keeps runEventCharacter from asking again in the next frame.
    character.state = PEOPLE_EVENT_REPLY;
    // The sign goes while he waits; letEventCharacterGo puts it back.
    if (engine::Node* balloon = character.node->child("raid_help")) {
        balloon->removeFromParent();
    }
}
