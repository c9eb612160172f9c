/*
 * Runs the people of a raid in the town on show: helpers who turn up and are called, and the
 * troublemaker or city hall monster who starts it. offerRaidCharacters brings them in and keeps
 * their balloons in step with the raid's progress. A tap on a helper only changes his state;
 * runRaidHelper then acts on that state frame by frame, first asking the server, later sending him
 * off. Taps on the troublemaker or the monster go straight to askForRaid. The raid is looked up
 * anew by each step, since it can end in between.
 */
#include "town/raid_characters.h"

#include "engine/platform.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "town/balloons.h"
#include "town/citizens.h"
#include "town/flight.h"
#include "town/objects.h"
#include "town/raids.h"
#include "town/town_index.h"

#include <cmath>

namespace {

// With these numbers a helper gets his chance at frames 150, 450, 750 and so on.
constexpr int kHelperFrames = 300, kHelperPhase = 150; // one may come so often
constexpr int kFirstCitizen = 9999;                    // character ids above it move like citizens
constexpr const char* kRaidIcon = "res/mission/icon_raid.png";
constexpr const char* kHelperIcon = "res/mission/icon_helper.png";
constexpr const char* kFriendsRaidIcon = "res/mission/icon_raid_2.png";
constexpr const char* kBalloon = "raid_scout";
constexpr const char* kHallBalloon = "raid_help";
constexpr int kAsksForRaid = -1; // balloon
constexpr engine::Vec2 kHallBalloonPlace{30, 120};
constexpr float kMonsterFeet = 95, kMonsterTop = 220, kMonsterReach = 100; // above and beside its place

enum Slot { NORMAL, RARE, NO_HELPER };

// The slot is also the index into raid_character and raid_object. An unused slot may hold id 0, so
// ids of 0 and below match none.
Slot slotOf(const MASTER_RAID& raid, int chara_id)
{
    for (const Slot slot : {NORMAL, RARE}) {
        if (chara_id > 0 && raid.raid_character[slot].raid_character_id == chara_id) {
            return slot;
        }
    }
    return NO_HELPER;
}

// Helpers of the own raid also turn up at friends' places.
const MASTER_RAID* raidToHelp(const gameScene& town)
{
    if (!town.isVisit()) {
        return raidInTown(town);
    }
    const bool running =
        my_master_raid.raid_status == RAID_RUNNING && my_master_raid.raid_id == mynetdata->active_raid_id;
    return running ? &my_master_raid : nullptr;
}

// Counted in ten-thousandths: offerHelper draws 0 to 9999 and lets him in below this number, so
// 2500 is one time in four.
int chanceOf(const gameScene& town, const RaidCharacter& helper)
{
    if (!town.isVisit()) {
        return helper.raid_character_probability;
    }
    return visitsFriend() ? helper.friend_raid_character_probability
                          : helper.others_raid_character_probability;
}

void offerHelper(gameScene& town)
{
    const MASTER_RAID* raid = mydata->frame_step % kHelperFrames == kHelperPhase && !build_objects.empty()
                                  ? raidToHelp(town)
                                  : nullptr;
    if (!raid) {
        return;
    }
    // One draw from all buildings, not from the roads alone: with 20 roads among 80 buildings
    // three rounds in four end here.
    const Build_Object& road = *build_objects[std::size_t(engine::random31()) % build_objects.size()];
    if (road.build_type != BUILD_ROAD) {
        return;
    }
    for (const Slot slot : {NORMAL, RARE}) {
        const RaidCharacter& helper = raid->raid_character[slot];
        const int id = helper.raid_character_id;
        // He must not be in the streets already, and the raid object of his slot must stand in the
        // town. At home he may walk about before he is wanted, without a balloon; on a visit he
        // comes only when wanted.
        if (id <= 0 || searchPeopleId(id) > 0 ||
            !townIndex().withObjectId(raid->raid_object[slot].raid_object_id) ||
            engine::random31() % 10000 >= chanceOf(town, helper) ||
            (town.isVisit() && !isWanted(*raid, id))) {
            continue;
        }
        addCitizen(town, road.grid_x, road.grid_y, PEOPLE_WALKER, id);
        // One newcomer a round at most, and the normal one is tried first.
        return;
    }
}

// A balloon over everybody who can be called now.
void markHelpers(gameScene& town)
{
    const MASTER_RAID* raid = raidToHelp(town);
    for (std::size_t i = 0; raid && i < people_objects.size(); ++i) {
        const People_Object& person = *people_objects[i];
        if (slotOf(*raid, person.chara_id) == NO_HELPER) {
            continue;
        }
        // Compared with the balloon that is there, so repeated calls neither stack balloons nor
        // leave one over a helper whose goal has been reached meanwhile.
        const bool wanted = isWanted(*raid, person.chara_id);
        engine::Node* balloon = person.node->child(kBalloon);
        if (balloon && !wanted) {
            balloon->removeFromParent();
        } else if (!balloon && wanted && person.state < PEOPLE_RAID_TAPPED) {
            town.set_Chara_Balloon(int(i), person.chara_id, PEOPLE_RAID_TAPPED, kHelperIcon);
        }
    }
}

// --- who causes it -------------------------------------------------------------------------------------

void bringTroublemaker(gameScene& town, MASTER_RAID& raid)
{
    // Setting field_character_id marks the matter as settled. That also holds for id 0, where
    // nobody is to come, and for somebody already there. If no place on a road is found, the field
    // stays negative and the next call tries again.
    const int id = raid.raid_generator_id;
    const PeopleKind kind = id > kFirstCitizen ? PEOPLE_CITIZEN : PEOPLE_WALKER;
    if (id == 0 || searchPeopleId(id) > 0 || addCitizenOnRoad(town, kind, id)) {
        raid.field_character_id = id;
    }
}

// There is something to do for the player: the raid waits for him, or everybody called is there.
bool asksForPlayer(const gameScene& town, const MASTER_RAID& raid)
{
    // On a visit the balloon shows only at a friend's town, and only while no help has been
    // counted.
    return town.isVisit() ? mynetdata->raid_help_count == 0 && visitsFriend()
                          : raid.raid_step == 0 || goalsReached(raid);
}

// Without somebody in the streets the city hall carries the balloon.
void markHall(gameScene& town, bool asks, const char* icon)
{
    // Needs both the monster flag and a city hall; the balloon hangs on the hall's sprite.
    const Build_Object* building = mydata->raid_monster_shown == 0 ? nullptr : cityHall();
    if (!building) {
        return;
    }
    engine::Node& hall = *building->sprite;
    engine::Node* balloon = hall.child(kHallBalloon);
    if (balloon && !asks) {
        balloon->removeFromParent();
    } else if (!balloon && asks) {
        BalloonStyle style = kCallBalloon;
        style.place = kHallBalloonPlace;
        // The name given at the end is how the next call, and removeMonster, find this balloon
        // again. The tap is ignored while a show blocks the town.
        addBalloon(hall, icon, style, [&town] {
            if (town.isFreeOf(BLOCK_SHOW)) {
                askForRaid(town);
            }
        })->setName(kHallBalloon);
    }
}

void markTroublemaker(gameScene& town, const MASTER_RAID& raid, bool asks, const char* icon)
{
    int index = 0;
    // A result of 0 means he isn't in the streets; index counts only otherwise.
    if (searchPeopleTag(raid.raid_generator_id, index) == 0) {
        return;
    }
    engine::Node* balloon = people_objects[std::size_t(index)]->node->child(kBalloon);
    if (balloon && !asks) {
        balloon->removeFromParent();
    } else if (!balloon && asks) {
        town.set_Chara_Balloon(index, raid.raid_generator_id, kAsksForRaid, icon);
    }
}

void offerTroublemaker(gameScene& town)
{
    MASTER_RAID* raid = mydata->townHasSettled() ? raidInTown(town) : nullptr;
    if (!raid) {
        return;
    }
    // Still negative: nobody has been brought for this raid so far.
    if (raid->field_character_id < 0) {
        bringTroublemaker(town, *raid);
    }
    const char* icon = town.isVisit() ? kFriendsRaidIcon : kRaidIcon;
    const bool asks = asksForPlayer(town, *raid);
    if (raid->raid_generator_id == 0) {
        markHall(town, asks, icon);
    } else {
        markTroublemaker(town, *raid, asks, icon);
    }
}

// --- a helper is called --------------------------------------------------------------------------------

// The reply asks whether he shall come.
void askToCall(gameScene& town, People_Object& helper)
{
    // Looked up again, for the raid may have ended or changed between the tap and this frame; then
    // he simply walks on.
    const MASTER_RAID* raid = raidToHelp(town);
    const Slot slot = raid ? slotOf(*raid, helper.chara_id) : NO_HELPER;
    if (slot == NO_HELPER) {
        helper.walkOn();
        return;
    }
    const int rate = raid->raid_character[slot].raid_character_rate;
    // Just one of the two entries carries the rate. A rare helper with rate 3 gives 0 and 3, with
    // the rarity set; a normal one gives 3 and 0.
    mydata->raid_entry_point = slot == NORMAL ? rate : 0;
    mydata->raid_entry_point_rare = slot == RARE ? rate : 0;
    mydata->raid_entry_rarity = slot == RARE;
    mynetdata->raid_view_kind = RAID_VIEW_CALL;
    // Leaves PEOPLE_RAID_TAPPED, otherwise runRaidHelper would send the request again on the next
    // frame.
    helper.state = PEOPLE_RAID_DIALOG;
    town.setIndicator(0);
    game_cont->raid_count("");
}

// Returns false as long as the flight goes on, and is called again each frame until then. On a
// visit, or without a city hall, there is no flight and he goes at once. After true the index no
// longer stands for him.
bool goToHall(gameScene& town, std::size_t index)
{
    People_Object& helper = *people_objects[index];
    if (engine::Node* balloon = helper.node->child(kBalloon)) {
        balloon->removeFromParent();
    }
    if (town.isVisit()) {
        vanish(town, index);
        return true;
    }
    const Build_Object* hall = cityHall();
    if (hall && !fly(town, helper, {hall->grid_x, hall->grid_y})) {
        return false;
    }
    removeCitizen(index);
    return true;
}

} // namespace

MASTER_RAID* raidInTown(const gameScene& town)
{
    const MyNetData& net = *mynetdata;
    const int id = town.isVisit() ? shown_town.raid_mission : net.active_raid_id;
    // The raid belongs to one map of the town; on the others there is none to show. The own raid
    // must also be running, while a visited town's raid is returned whatever its status.
    MASTER_RAID* raid = id > 0 && shown_town.raid_map == shown_town.map_id ? raidById(id) : nullptr;
    return raid && (town.isVisit() || raid->raid_status == RAID_RUNNING) ? raid : nullptr;
}

bool isWanted(const MASTER_RAID& raid, int chara_id)
{
    // At step 0 nobody can be called yet. After that each kind has its own goal: with 4 of 5
    // normal points the normal helper is wanted, with 5 of 5 he isn't, though the rare one still
    // may be.
    switch (raid.raid_step > 0 ? slotOf(raid, chara_id) : NO_HELPER) {
    case NORMAL:
        return raid.raid_point < raid.clear_condition_count;
    case RARE:
        return raid.raid_point_rare < raid.clear_condition_count_rare;
    default:
        return false;
    }
}

// The helper comes first, so one who has just arrived can get his balloon in the same call.
void offerRaidCharacters(gameScene& town)
{
    offerHelper(town);
    markHelpers(town);
    offerTroublemaker(town);
}

bool runRaidHelper(gameScene& town, std::size_t index)
{
    // When this returns true, the caller must not use the index for the same person any more.
    People_Object& person = *people_objects[index];
    if (person.state == PEOPLE_RAID_TAPPED) {
        askToCall(town, person);
    }
    return person.state == PEOPLE_RAID_FLY && goToHall(town, index);
}

bool tapRaidCharacter(gameScene& town, People_Object& person)
{
    // Only somebody walking or pausing reacts, so a helper already asked about or flying can't be
    // tapped a second time.
    if (person.state != PEOPLE_PAUSE && person.state != PEOPLE_WALK) {
        return false;
    }
    const MASTER_RAID* raid = raidInTown(town);
    // The troublemaker goes before the helpers and needs no open call; his tap leads to the raid's
    // page.
    if (raid && raid->raid_generator_id > 0 && person.chara_id == raid->raid_generator_id) {
        askForRaid(town);
        return true;
    }
    const MASTER_RAID* own = raidToHelp(town);
    if (!own || !isWanted(*own, person.chara_id)) {
        return false;
    }
    person.state = PEOPLE_RAID_TAPPED;
    person.anim_counter = 0;
    return true;
}

void removeMonster()
{
    const Build_Object* hall = mydata->raid_monster_shown == 0 ? nullptr : cityHall();
    if (!hall) {
        return;
    }
    // With the flag at 0, markHall and tapMonster pass the hall by from now on.
    mydata->raid_monster_shown = 0;
    for (const char* name : {kHallMonster, kHallBalloon}) {
        if (engine::Node* child = hall->sprite->child(name)) {
            child->removeFromParent();
        }
    }
}

bool tapMonster(gameScene& town, engine::Vec2 screenPoint)
{
    const Build_Object* hall = mydata->raid_monster_shown == 0 ? nullptr : cityHall();
    const engine::Node* monster = hall ? hall->sprite->child(kHallMonster) : nullptr;
    if (!monster) {
        return false;
    }
    const engine::Vec2 point = monster->fromStage(screenPoint);
    // Measured from the monster's own origin: (40, 150) is a hit, (40, 90) is too low and (120,
    // 150) too far aside.
    const bool hit = std::abs(point.x) < kMonsterReach && point.y > kMonsterFeet && point.y < kMonsterTop;
    if (hit) {
        askForRaid(town);
    }
    return hit;
}

void askForRaid(gameScene& town)
{
    const bool visit = town.isVisit();
    if (visit && !visitsFriend()) {
        return;
    }
    mydata->raid_entry_point = 0;
    // The rare entry and the rarity both become 1 on a visit and 0 at home. They are written each
    // time, so nothing stays from a helper's call.
    mydata->raid_entry_point_rare = mydata->raid_entry_rarity = visit;
    mynetdata->raid_view_kind = visit ? RAID_VIEW_FRIEND : RAID_VIEW_OWN;
    town.setIndicator(0);
    // A friend's raid is asked for by his user id, the own one by an empty text.
    game_cont->raid_count(visit ? shown_town.disp_user_id : "");
}
