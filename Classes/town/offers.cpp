/*
 * Lets citizens ask for things by hanging balloons over them. offerRequests goes through
 * master_mission from the back, picks requests by status and by chance, and gives each to its
 * citizen if that one is free. offer then writes the request into the citizen and passes a tap on
 * the balloon to setCharaTalkEvent3. The shared counter mynetdata->help_talk_id limits how many
 * citizens ask at once; it rises with each offer and is recounted from the citizens now and then.
 */
#include "town/offers.h"

#include "engine/platform.h"
#include "records/actions.h"
#include "records/catalogue_lookups.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "town/balloons.h"
#include "town/land.h"

#include <algorithm>

namespace {

constexpr int kOfferFrames = 30;
// Recounts fall on frames 130, 730, 1330 and so on. None of these is a multiple of 30, so a
// recount and a round of offers never share a frame.
constexpr int kRecountFrames = 600, kRecountPhase = 130;
constexpr int kFirstKeyObject = 10000;

bool isTimeForOffers(const gameScene& town)
{
    return !town.isVisit() && mydata->scene_mode == SCENE_PLAY && mydata->townIsAwake() &&
           mydata->frame_step % kOfferFrames == 0 && town.isCalm();
}

// At most one citizen in five, rounded down: 23 citizens allow 4 requests, and fewer than 5 allow
// none.
bool mayAskMore()
{
    return mynetdata->help_talk_id < int(people_objects.size()) / 5;
}

// A request takes the place of a tip that its citizen still has to give.
bool isFree(const People_Object& citizen)
{
    return !citizen.node->child("help") || citizen.talk_type == TALK_ADVICE ||
           citizen.talk_type == TALK_CHAT || citizen.talk_type == TALK_ANNOUNCEMENT;
}

bool isDue(const MASTER_MISSION& mission)
{
    const bool fresh = mission.status == MISSION_AVAILABLE;
    // Chances are in ten-thousandths, so 500 means 5 in 100 at each try. A new request and a
    // running one that is brought up again have separate chances, and a running hint isn't
    // repeated.
    return (fresh || (mission.status == MISSION_RUNNING && mission.mission_type_id != REQUEST_HINT)) &&
           engine::random31() % 10000 < (fresh ? mission.occur_provability : mission.recur_probability);
}

// Of running requests that want the same the smallest comes first.
MASTER_MISSION& firstOfItsKind(MASTER_MISSION& mission)
{
    MASTER_MISSION* first = &mission;
    for (const auto& other : master_mission) {
        if (mission.status == MISSION_RUNNING && other->status <= MISSION_RUNNING &&
            other->clear_action_id == mission.clear_action_id &&
            other->clear_action_key == mission.clear_action_key &&
            other->mission_citizen_id == mission.mission_citizen_id &&
            other->mission_city_lv < first->mission_city_lv) {
            first = other.get();
        }
    }
    return *first;
}

void offer(gameScene& town, MASTER_MISSION& mission, People_Object& citizen)
{
    const bool done = isFulfilled(mission);
    // A running request keeps its status when it is offered again.
    if (mission.status == MISSION_AVAILABLE) {
        mission.status = MISSION_OFFERED;
    }
    mission.offer_ticks = 0;
    mission.citizen_tag = citizen.tag;
    citizen.talk_type = TALK_MISSION;
    citizen.talk_tag = citizen.tag;
    citizen.talk_mission_index = mission.mission_id;
    citizen.talk_clear = done;
    const char* picture = done                                      ? "res/mission/icon_help_clear.png"
                          : mission.mission_type_id == REQUEST_HINT ? "res/mission/icon_help_hint.png"
                                                                    : "res/mission/icon_help.png";
    citizen.node->removeChild(citizen.node->child("help"));
    addBalloon(*citizen.node, picture, kCallBalloon,
               [&town, tag = citizen.tag, id = mission.mission_id, done] {
                   town.setCharaTalkEvent3(tag, id, done);
               });
    ++mynetdata->help_talk_id;
}

} // namespace

bool tellsOfLand(const MASTER_MISSION& mission)
{
    return mission.mission_type_id == REQUEST_HINT && mission.clear_action_id < 0 &&
           mission.clear_action_key >= kFirstKeyObject;
}

// Requests with any other action than these two never count as fulfilled here.
bool isFulfilled(const MASTER_MISSION& mission)
{
    const int wanted = mission.clear_action_key;
    return (mission.clear_action_id == ACTION_BUILD &&
            serchBuildcountAdd(wanted, 0) >= mission.clear_action_value) ||
           (mission.clear_action_id == ACTION_REBUILD && searchImageProductUnlock(wanted, 1, 1));
}

void offerRequests(gameScene& town)
{
    if (mydata->frame_step % kRecountFrames == kRecountPhase) {
        mynetdata->help_talk_id =
            int(std::count_if(people_objects.begin(), people_objects.end(), [](const auto& citizen) {
                return citizen->talk_type == TALK_MISSION && citizen->node->child("help");
            }));
    }
    if (!isTimeForOffers(town)) {
        return;
    }
    for (auto row = master_mission.rbegin(); row != master_mission.rend() && mayAskMore(); ++row) {
        int index = 0;
        // The chance is drawn before the search for a site, which is left out for requests that
        // aren't due. index is valid once searchPeopleTag has returned something other than 0.
        if ((*row)->status == MISSION_LOCKED || searchPeopleTag((*row)->mission_citizen_id, index) == 0 ||
            !isDue(**row) || (tellsOfLand(**row) && !nextSite(town))) {
            continue;
        }
        People_Object& citizen = *people_objects[std::size_t(index)];
        if (isFree(citizen)) {
            offer(town, firstOfItsKind(**row), citizen);
        }
    }
}
