// How far the requests are: actions count for them, the server is told, and new ones become available.
#include "missions/request_progress.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/kept_counts.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/land.h"
#include "town/town_index.h"

#include <algorithm>
#include <cstdint>
#include <string>

namespace {

// Unforced reports go out when frame_step is a multiple of this: 0, 30, 60 and so on.
constexpr int kReportFrames = 30;

// These are compared with start_condition_type, so the numbers must stay as they are. A type
// without a name here, such as 6, falls to the default case and is never met.
enum StartCondition : int {
    START_POPULATION = 1,
    START_ELECTRICITY = 2,
    START_SITE = 3,
    START_OBJECT_OWNED = 4,
    START_OBJECT_PLACED = 5,
    START_RAID = 7,
    START_FRIENDS = 8,
    START_CITYHALL_POINTS = 9,
    START_EVENT = 10,
};

bool isCounted(const MASTER_MISSION& mission)
{
    return mission.mission_type_id == REQUEST_COUNTED || mission.mission_type_id == REQUEST_SELF_STARTING;
}

// An unknown id counts as not reached, so a request that waits for one stays locked.
bool isReached(int mission_id)
{
    const MASTER_MISSION* mission = missionWithId(mission_id);
    return mission && mission->status >= MISSION_REACHED;
}

// A cleared_mission_id of 0 means that nothing has to come first. Otherwise it is enough that the
// earlier request is reached, even if it isn't cleared yet.
bool isUnlocked(const MASTER_MISSION& mission)
{
    return mission.mission_city_lv <= mynetdata->city_lv &&
           (mission.cleared_mission_id == 0 || isReached(mission.cleared_mission_id));
}

// "above" and "below" include the limit itself: "above" 100 holds at 100. An unknown method gives
// false.
bool compares(const std::string& method, int value, int wanted)
{
    return (method == "equal" && value == wanted) || (method == "not" && value != wanted) ||
           (method == "above" && value >= wanted) || (method == "below" && value <= wanted);
}

// For what is so or isn't.
bool agrees(const std::string& method, bool is)
{
    // There is no order between yes and no, so "above" and "below" give false here.
    return (method == "equal" && is) || (method == "not" && !is);
}

bool isOpenSite(int site_unlock_id)
{
    // A site without a row in the table counts as not open.
    const picojson::value* row =
        findMasterRow("master_site_unlock_condition", "site_unlock_id", site_unlock_id);
    return row && siteIsOpen(area_check, columnInt(*row, "map_id"), columnInt(*row, "area_id"),
                             columnInt(*row, "site_id"));
}

bool stands(int object_id)
{
    return townIndex().withObjectId(object_id) != nullptr;
}

bool isStored(int object_id)
{
    return std::ranges::any_of(strage_objects,
                               [=](const auto& object) { return object->object_id == object_id; });
}

} // namespace

// A place holds only as long as master_mission keeps its order, so anything kept for longer should
// be the mission_id.
int placeOfMission(int mission_id)
{
    const auto found = std::find_if(master_mission.begin(), master_mission.end(),
                                    [=](const auto& mission) { return mission->mission_id == mission_id; });
    return found == master_mission.end() ? -1 : int(found - master_mission.begin());
}

MASTER_MISSION* missionWithId(int mission_id)
{
    const int place = placeOfMission(mission_id);
    return place < 0 ? nullptr : master_mission[std::size_t(place)].get();
}

// The gate for counting, for reporting and for the list. Once a request leaves MISSION_RUNNING it
// drops out of all three.
bool isListed(const MASTER_MISSION& mission)
{
    return mission.status == MISSION_RUNNING && isCounted(mission);
}

void removeOffer(const gameScene& town, const MASTER_MISSION& mission)
{
    // A negative tag means that no citizen in the field belongs to the request, so no child is
    // looked up.
    engine::Node* citizen = mission.citizen_tag >= 0 ? town.fieldLayer->child(mission.citizen_tag) : nullptr;
    if (engine::Node* balloon = citizen ? citizen->child("help") : nullptr) {
        balloon->removeFromParent();
    }
    for (const auto& person : people_objects) {
        // All three must match, so a citizen who talks about something else keeps that talk.
        // Despite its name, talk_mission_index is compared with the mission_id, not with a place
        // in the table.
        if (person->tag == mission.citizen_tag && person->talk_type == TALK_MISSION &&
            person->talk_mission_index == mission.mission_id) {
            person->talk_type = TALK_NONE;
        }
    }
}

// Counts locally and leaves the report to checkSendMissionAction. One action can advance several
// requests if they want the same action and key.
void gameScene::checkMissionAction(int action_id, int key, int count)
{
    for (const auto& mission : master_mission) {
        if (isListed(*mission) && mission->clear_action_id == action_id &&
            mission->mission_city_lv <= mynetdata->city_lv && mission->clear_action_key == key) {
            // Added in 64 bits so that a large count can't overflow, then capped at the goal: 8 of
            // 10 with a count of 5 makes 13 and is stored as 10.
            const std::int64_t progress = std::int64_t(mission->progress_value) + count;
            mission->progress_value = int(std::min<std::int64_t>(progress, mission->clear_action_value));
            keepCount(Counter::Request, mission->mission_id, mission->progress_value);
        }
    }
}

// Tells the server at most once a second, or at once before the town is left.
void gameScene::checkSendMissionAction(bool force)
{
    if (!force && mydata->frame_step % kReportFrames != 0) {
        return;
    }
    for (const auto& mission : master_mission) {
        // Only progress that changed since the last report is sent, so several actions between two
        // reports become one call.
        if (!isListed(*mission) || mission->progress_value == mission->sent_progress_value) {
            continue;
        }
        mission->sent_progress_value = mission->progress_value;
        // Equality is enough because checkMissionAction never counts past the goal. The new status
        // takes the request out of isListed, so the report below is its last one from this loop.
        if (mission->progress_value == mission->clear_action_value) {
            mission->status = MISSION_REACHED;
            removeOffer(*this, *mission);
        }
        game_cont->mission_progress(mission->mission_id, mission->sent_progress_value, 0);
    }
}

// Some requests need no citizen: they run as soon as the city is ready for them.
bool gameScene::checkFreeMissionList()
{
    bool started = false;
    for (const auto& mission : master_mission) {
        if (mission->status <= MISSION_AVAILABLE && mission->mission_type_id == REQUEST_SELF_STARTING &&
            isUnlocked(*mission)) {
            // startMission leaves the status alone, so it is set here. Without it the request
            // would be started again at the next check.
            mission->status = MISSION_RUNNING;
            startMission(*mission);
            started = true;
        }
    }
    return started;
}

// Negative counts become 0, while progress already made stays: -1 turns into 0 and 4 remains 4.
// The caller takes care of the status.
void startMission(MASTER_MISSION& mission)
{
    mission.sent_progress_value = std::max(mission.sent_progress_value, 0);
    mission.progress_value = std::max(mission.progress_value, 0);
    mission.mission_at = mynetdata->server_time;
    game_cont->mission_progress(mission.mission_id, mission.sent_progress_value, 0);
}

// The index isn't checked here and must be a valid place in master_mission.
void clearMission(gameScene& town, int index)
{
    ++mydata->mission_clear_on;
    ++mynetdata->mission_count;
    // Set before the window opens, which chooses its texts by status, and before the search below,
    // which must not find this request still running.
    master_mission[std::size_t(index)]->status = MISSION_CLEARED;
    town.setClearMission(index);
    town.checkFreeMissionList();
    // Asked after the waiting requests had their chance to start, so the count of 0 is given only
    // if none of them runs now.
    if (std::ranges::none_of(master_mission, [](const auto& other) { return isListed(*other); })) {
        town.mission_count_change(0);
    }
}

// Only answers whether a locked request may become available and changes nothing itself. City
// level and earlier request are checked before the request's own condition.
bool gameScene::checkMissionStartCondition(int index)
{
    if (index < 0 || index >= int(master_mission.size())) {
        return false;
    }
    const MASTER_MISSION& mission = *master_mission[std::size_t(index)];
    if (mission.status != MISSION_LOCKED || !isUnlocked(mission)) {
        return false;
    }
    const std::string& method = mission.start_condition_method;
    const int wanted = mission.start_condition_value;
    switch (mission.start_condition_type) {
    case START_POPULATION:
        return compares(method, shown_town.population, wanted);
    case START_ELECTRICITY:
        return compares(method, shown_town.energy_supply, wanted);
    case START_FRIENDS:
        return compares(method, shown_town.friend_count, wanted);
    case START_CITYHALL_POINTS:
        return compares(method, mynetdata->cityhall_point, wanted);
    case START_SITE:
        // The cast turns a negative number into a huge one, so -1 fails the size test and the
        // table isn't asked. That holds for the method "not" too.
        return std::size_t(unsigned(wanted)) <= area_check.size() && agrees(method, isOpenSite(wanted));
    case START_OBJECT_OWNED:
        // Owned includes what lies in storage, whereas the placed condition below accepts only
        // what stands in the town.
        return agrees(method, stands(wanted) || isStored(wanted));
    case START_OBJECT_PLACED:
        return agrees(method, stands(wanted));
    // Raid and event conditions look at neither the method nor the wanted value.
    case START_RAID:
        return mynetdata->active_raid_id > 0;
    case START_EVENT:
        return mynetdata->event_id > 0 && engine::settings().getInt("now_event_id") > 0;
    default:
        return false;
    }
}
