/*
 * Runs the people of the town one frame at a time from gameScene::moveCharacter: newcomers are
 * added, some begin to leave, fades advance, then everybody moves. Walkers and citizens go through
 * states, choosing a road, walking a tile, pausing or reacting, while a visitor just goes straight
 * on. They share people_objects, where a removal shifts the later indices, so each loop that
 * removes has to allow for it. Road and visitor counts are kept between frames and renewed only
 * now and then.
 */
#include "town/citizens.h"

#include "engine/animation.h"
#include "engine/platform.h"
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/balloons.h"
#include "town/event_characters.h"
#include "town/objects.h"
#include "town/offers.h"
#include "town/raid_characters.h"
#include "town/town_index.h"
#include "town/workers.h"
#include "widgets/dialog_count.h"

#include <algorithm>
#include <array>

// The people in the streets: they come out of nowhere on a road, walk from tile to tile and fade away again.

namespace {

constexpr int kTile = 35; // pixels across to the next tile, less one

constexpr int kFirstWalker = 2, kWalkers = 10;
constexpr int kFirstCitizen = 10001, kFirstVisitor = 10011;
constexpr int kWalkerRate = 8000; // of 10,000; the rest are citizens
constexpr int kPauseChance = 10;  // one in so many tiles

constexpr int kRoadsPerCitizen = 5;
constexpr int kRoadTries = 2000;
// Roads are counted at frame 30 of each 60 and visitors at frame 0, so the two counts don't fall
// on the same frame.
constexpr int kRecountFrames = 60, kRoadCountPhase = 30;

constexpr Cell kVisitorGate{55, 14};
constexpr int kVisitorDirection = 3, kVisitorZ = 20000;
// 95 tiles of 36 pixels: the visitor is removed after 3420 pixels.
constexpr int kVisitorWay = 95 * (kTile + 1);

constexpr int kStayChance = 1024;
constexpr int kFadeStep = 17; // opacity a frame
// Goes with kFadeStep: 15 steps of 17 make exactly 255, so the step after 14 is the one that
// reaches full or no opacity.
constexpr int kFadeFrames = 14;

constexpr int kDepthFrames = 5;
constexpr int kWalkerDepth = 1990, kCitizenDepth = 1980;

// By direction.
constexpr std::array<Cell, 4> kGridStep{{{0, 1}, {1, 0}, {0, -1}, {-1, 0}}};
// Must keep the order of kGridStep: the same direction indexes both, and a mismatch would draw
// people away from the cells they are counted on.
constexpr std::array<Cell, 4> kScreenStep{{{-1, 1}, {1, 1}, {1, -1}, {-1, -1}}};

int road_count = 0, walker_counter = 0, visitor_count = 0;

// Draws one of all objects; null when it is no road.
const Build_Object* drawRoad()
{
    if (build_objects.empty()) {
        return nullptr;
    }
    const auto& drawn = build_objects[std::size_t(engine::randomBelow(int(build_objects.size())))];
    // The chance of a hit is the share of roads among all objects. That is why addPassers often
    // gets nothing and addCitizenOnRoad draws many times.
    return drawn->build_type == BUILD_ROAD ? drawn.get() : nullptr;
}

// --- coming --------------------------------------------------------------------------------------------

int depthOf(const People_Object& citizen)
{
    if (citizen.kind == PEOPLE_VISITOR) {
        return kVisitorZ;
    }
    // A smaller screen_y gives a higher depth. At the same height a walker lies 10 above a
    // citizen.
    return (citizen.kind == PEOPLE_CITIZEN ? kCitizenDepth : kWalkerDepth) - citizen.screen_y;
}

int placesForCitizens()
{
    struct Limit
    {
        int level, citizens;
    };
    // The first limit above the city level wins: level 19 gives 5, level 20 gives 10, level 48 and
    // up keeps 20. Roads cap it too: 40 roads at level 30 allow min(8, 10) = 8.
    constexpr Limit limits[] = {{20, 5}, {36, 10}, {48, 15}};
    int most = 20;
    for (const Limit& limit : limits) {
        if (mynetdata->city_lv < limit.level) {
            most = limit.citizens;
            break;
        }
    }
    return std::min(road_count / kRoadsPerCitizen, most);
}

// Some buildings bring people of their own into the streets.
int citizenOfTown()
{
    // Repeats weigh the draw: 10001 comes in 30% of cases, 10002 in 20%, and 10003 to 10007 in 10%
    // each.
    constexpr int ids[] = {0, 1, 2, 3, 4, 5, 6, 0, 0, 1};
    int chara_id = kFirstCitizen + ids[engine::randomBelow(10)];
    if (engine::randomBelow(10) != 0) {
        return chara_id;
    }
    for (const picojson::value& row : masterRows("master_citizen_appear")) {
        const int object_id = columnInt(row, "object_id");
        const int probability = columnInt(row, "appear_probability");
        // Each building of the row's kind draws anew until one succeeds, so several of a kind
        // raise the chance. When more than one row succeeds, the last one wins.
        if (std::any_of(build_objects.begin(), build_objects.end(), [&](const auto& object) {
                return object->object_id == object_id && engine::randomBelow(10000) < probability;
            })) {
            chara_id = columnInt(row, "citizen_id");
        }
    }
    return chara_id;
}

void addPassers(gameScene& town)
{
    // Until the first count road_count is 0, which leaves no places, so nobody passes by.
    if (mydata->frame_step % kRecountFrames == kRoadCountPhase) {
        road_count = int(std::count_if(build_objects.begin(), build_objects.end(),
                                       [](const auto& object) { return object->build_type == BUILD_ROAD; }));
    }
    const Build_Object* road = drawRoad();
    // The limit is held against everybody in people_objects, visitors and called people included,
    // not just citizens.
    if (!road || int(people_objects.size()) >= placesForCitizens()) {
        return;
    }
    // With a road drawn and a place free, 20% of frames bring a citizen. The other 80% bring a
    // walker one time in ten, so 8% overall, and 72% bring nobody.
    if (engine::randomBelow(10000) >= kWalkerRate) {
        addCitizen(town, road->grid_x, road->grid_y, PEOPLE_CITIZEN, citizenOfTown());
    } else if (engine::randomBelow(10) == 0) {
        // Walkers come in turn, not by chance: ids 2 to 11, then 2 again.
        addCitizen(town, road->grid_x, road->grid_y, PEOPLE_WALKER, kFirstWalker + walker_counter % kWalkers);
        ++walker_counter;
    }
}

// One at a time crosses the whole map; large towns have more of them to choose from.
void addVisitor(gameScene& town)
{
    // Removal doesn't lower visitor_count, so the next visitor can come only after this recount,
    // up to 60 frames later.
    if (mydata->frame_step % kRecountFrames == 0) {
        visitor_count = int(std::count_if(people_objects.begin(), people_objects.end(),
                                          [](const auto& one) { return one->kind == PEOPLE_VISITOR; }));
    }
    if (visitor_count > 0 || !mydata->townStands()) {
        return;
    }
    int kinds = 1;
    for (const int population : {100'000, 200'000, 400'000, 500'000}) {
        // Each population reached adds one kind: 250,000 passes two of them, so kinds is 3 and the
        // ids are 10011 to 10013.
        kinds += shown_town.population >= population;
    }
    People_Object& visitor = addCitizen(town, kVisitorGate.x, kVisitorGate.y, PEOPLE_VISITOR,
                                        kFirstVisitor + engine::randomBelow(kinds));
    visitor.direction = kVisitorDirection;
    // Undoes the fade-in that addCitizen has set up: a visitor is fully visible at once.
    visitor.fade_in = 0;
    visitor.player->setAlpha(255);
    ++visitor_count;
}

void addGuide(gameScene& town)
{
    if (tutorialDone() && !town.isVisit() && searchPeopleId(kGuide) == 0) {
        addCitizenOnRoad(town, PEOPLE_WALKER, kGuide);
    }
}

// --- leaving -------------------------------------------------------------------------------------------

// While the one who causes a raid is about, everybody wants to see it.
bool raidKeepsAll(const gameScene& town)
{
    const MASTER_RAID* raid = raidInTown(town);
    return raid && raid->raid_generator_id > 0 && raid->field_character_id > 0;
}

bool belongsToEvent(const People_Object& citizen)
{
    return std::any_of(event_data.begin(), event_data.end(), [&](const auto& event) {
        return event->event_id == mynetdata->event_id &&
               (citizen.chara_id == event->event_character_id ||
                citizen.chara_id == event->event_friend_character_id);
    });
}

bool mayLeave(const gameScene& town, const People_Object& citizen)
{
    // The state test relies on the order of PeopleState: values from PEOPLE_RAID_TAPPED on are
    // kept from leaving.
    return citizen.kind != PEOPLE_VISITOR && citizen.chara_id != kGuide &&
           citizen.state < PEOPLE_RAID_TAPPED && !isDialogOpen() && !hasBalloon(*citizen.node) &&
           !belongsToEvent(citizen) && !raidKeepsAll(town);
}

// At most one a frame begins to leave.
void drawWhoLeaves(const gameScene& town)
{
    for (auto it = people_objects.rbegin(); it != people_objects.rend(); ++it) {
        People_Object& citizen = **it;
        // Each one has a chance of 1 in 1024 a frame, and only once stay_frames has run out.
        if (engine::randomBelow(kStayChance) == 0 && citizen.fade_out == 0 && citizen.stay_frames <= 0) {
            // Becomes 1 or 0. Either way the search ends for this frame, so a hit on somebody who
            // must stay lets nobody go, and those earlier in the list don't count down
            // stay_frames.
            citizen.fade_out = mayLeave(town, citizen);
            return;
        }
        --citizen.stay_frames;
    }
}

void fade()
{
    // Goes from the back because removeCitizen(i) moves only later entries, which have been
    // handled already.
    for (std::size_t i = people_objects.size(); i-- > 0;) {
        People_Object& citizen = *people_objects[i];
        if (citizen.fade_out > 0 && citizen.state >= PEOPLE_RAID_TAPPED) { // called just before he was gone
            citizen.fade_out = 0;
            citizen.player->setAlpha(255);
        }
        if (citizen.fade_in > 0) {
            // Starts from 1, so the first frame shows 2 × 17 = 34. At 15 the opacity is 255 and
            // fade_in returns to 0, which ends the fade.
            const int opacity = kFadeStep * ++citizen.fade_in;
            citizen.player->setAlpha(std::min(opacity, 255));
            citizen.fade_in = opacity < 255 ? citizen.fade_in : 0;
        }
        if (citizen.fade_out > 0) {
            citizen.player->setAlpha(255 - kFadeStep * ++citizen.fade_out);
            if (citizen.fade_out > kFadeFrames) {
                // The reference citizen must not be used after this, so the removal stays the last
                // step of the round.
                removeCitizen(i);
            }
        }
    }
}

// --- walking -------------------------------------------------------------------------------------------

void place(People_Object& citizen)
{
    citizen.standWhereItIs();
}

void enter(People_Object& citizen, PeopleState state)
{
    citizen.state = state;
    // The animation is picked with the current direction, so a new direction has to be set before
    // enter is called.
    citizen.setSprAnimation(0, citizen.direction);
}

void beginTile(People_Object& citizen)
{
    citizen.step_progress = citizen.sub_step = citizen.move_frames = 0;
}

void step(People_Object& citizen)
{
    const Cell way = kScreenStep[std::size_t(citizen.direction)];
    if (citizen.speed < 2) {
        // Speed 0 is the fastest at 4 pixels a frame, speed 1 makes 2. The way down or up is half
        // the way across.
        const int pixels = citizen.speed == 0 ? 4 : 2;
        citizen.screen_x += pixels * way.x;
        citizen.screen_y += pixels / 2 * way.y;
        citizen.step_progress += pixels;
    } else {
        // Speed 3 gives pace 2: a pixel across every 2 frames, a pixel up or down every 4, and 72
        // frames for a tile.
        const int pace = citizen.speed - 1; // frames a pixel
        citizen.screen_x += citizen.move_frames % pace == 0 ? way.x : 0;
        citizen.screen_y += citizen.move_frames % (pace * 2) == 0 ? way.y : 0;
        if (++citizen.sub_step >= pace) {
            ++citizen.step_progress;
            citizen.sub_step = 0;
        }
    }
    ++citizen.move_frames;
    place(citizen);
}

const Build_Object* roadTowards(const People_Object& citizen, std::size_t direction)
{
    const Cell way = kGridStep[direction];
    return townIndex().roadAt({citizen.grid_x + way.x, citizen.grid_y + way.y});
}

// Of the roads around, the one built first or last.
int chooseDirection(const People_Object& citizen)
{
    // One draw holds for the whole search. Roads at places 4, 9 and 2 give 9 when last is true and
    // 2 when it is false; the one in between is never taken. The way back counts like the other
    // roads.
    const bool last = engine::randomBelow(2) == 1;
    int chosen = -1, chosenPlace = -1;
    for (std::size_t direction = 0; direction < kGridStep.size(); ++direction) {
        const Build_Object* road = roadTowards(citizen, direction);
        const int place = road ? placeOf(road) : -1;
        if (road && (chosen < 0 || (place > chosenPlace) == last)) {
            chosen = int(direction);
            chosenPlace = place;
        }
    }
    return chosen;
}

void chooseTile(People_Object& citizen)
{
    const int direction = chooseDirection(citizen);
    if (direction >= 0) {
        citizen.direction = direction;
        beginTile(citizen);
        enter(citizen, PEOPLE_WALK);
        return;
    }
    // The guide stays where something was built over its road.
    const bool guide = citizen.kind == PEOPLE_WALKER && citizen.chara_id == kGuide;
    const bool stays = guide && townIndex().objectAt({citizen.grid_x, citizen.grid_y});
    // With no road around, the fade begins here without mayLeave being asked. While a dialog is
    // open the citizen stays in PEOPLE_CHOOSE and looks again next frame.
    if (citizen.fade_out == 0 && !isDialogOpen() && !stays) {
        citizen.fade_out = 1;
    }
}

void arrive(People_Object& citizen)
{
    const Cell way = kGridStep[std::size_t(citizen.direction)];
    // The cell changes only at the end of a tile; during the walk grid_x and grid_y still name the
    // cell that was left.
    citizen.grid_x += way.x;
    citizen.grid_y += way.y;
    beginTile(citizen);
    // While the road goes straight on the state remains PEOPLE_WALK, so people pass junctions and
    // choose anew only where the road ahead ends.
    if (!roadTowards(citizen, std::size_t(citizen.direction))) {
        enter(citizen, PEOPLE_CHOOSE);
    } else if (engine::randomBelow(kPauseChance) == 0) {
        enter(citizen, PEOPLE_PAUSE);
    }
}

void live(People_Object& citizen)
{
    switch (citizen.state) {
    case PEOPLE_CHOOSE:
        chooseTile(citizen);
        break;
    case PEOPLE_WALK:
        step(citizen);
        // Steps of 4, 2 or 1 all meet 36 exactly, so nobody overshoots the tile at any speed.
        if (citizen.step_progress > kTile) {
            arrive(citizen);
        }
        break;
    case PEOPLE_PAUSE:
        if (citizen.player->getLoopCount() > 0) {
            citizen.step_progress = 0;
            enter(citizen, PEOPLE_WALK);
        }
        break;
    case PEOPLE_REACT:
        if (citizen.player->getLoopCount() > 0) {
            // Unlike after a pause, step_progress is kept: whoever was stopped in the middle of a
            // tile walks just the rest of it and stays in line with the grid.
            citizen.anim_counter = 0;
            enter(citizen, PEOPLE_WALK);
        }
        break;
    default: // called by the player
        break;
    }
    if (mydata->frame_step % kDepthFrames == 0 && citizen.node->z() != depthOf(citizen)) {
        citizen.node->setZ(depthOf(citizen));
    }
    ++citizen.anim_counter;
}

// Those whom the player has called have a way of their own. True when one is gone.
bool runCalled(gameScene& town, std::size_t index)
{
    // Those fading out are skipped. fade() runs earlier in the frame and clears fade_out for
    // people called in time, so they do get their turn here.
    return people_objects[index]->fade_out == 0 &&
           (runWorker(town, index) || runRaidHelper(town, index) || runEventCharacter(town, index));
}

void moveAll(gameScene& town)
{
    for (std::size_t i = 0; i < people_objects.size(); ++i) {
        People_Object& citizen = *people_objects[i];
        if (citizen.kind != PEOPLE_VISITOR) {
            if (runCalled(town, i)) {
                // The list has shifted under the index, so the others wait for the next frame.
                return;
            }
            live(citizen);
            continue;
        }
        step(citizen);
        if (citizen.step_progress >= kVisitorWay) {
            // Stepping back makes the loop visit the entry that moved into this place. At index 0
            // the unsigned value wraps and the loop's ++ brings it back to 0.
            removeCitizen(i--);
        }
    }
}

} // namespace

People_Object& addCitizen(gameScene& town, int x, int y, PeopleKind kind, int chara_id)
{
    People_Object& citizen =
        *people_objects.emplace_back(std::make_shared<People_Object>(x, y, kind, chara_id));
    citizen.tag = mydata->tag_counter++ + kGhostTag;
    // Hands the newcomer to fade(), which raises the alpha from the 0 set below.
    citizen.fade_in = 1;
    citizen.speed = town.getCharawalkspeed(chara_id);
    citizen.player->setAlpha(0);
    citizen.node->add(citizen.player);
    town.fieldLayer->add(citizen.node, depthOf(citizen), citizen.tag);
    // The reference outlives a growing list, since the list holds shared pointers, but not the
    // removal of this citizen.
    return citizen;
}

People_Object* addCitizenOnRoad(gameScene& town, PeopleKind kind, int chara_id)
{
    for (int tries = 0; tries < kRoadTries; ++tries) {
        if (const Build_Object* road = drawRoad()) {
            return &addCitizen(town, road->grid_x, road->grid_y, kind, chara_id);
        }
    }
    return nullptr;
}

void removeCitizen(std::size_t index)
{
    people_objects[index]->node->removeFromParent();
    people_objects.erase(people_objects.begin() + std::ptrdiff_t(index));
}

void gameScene::moveCharacter()
{
    addPassers(*this);
    offerRaidCharacters(*this);
    addVisitor(*this);
    offerEventCharacter(*this);
    offerWorkers(*this);
    addGuide(*this);
    drawWhoLeaves(*this);
    // Must come before moveAll, which passes over called people as long as their fade_out is set.
    fade();
    moveAll(*this);
    offerRequests(*this);
}

void gameScene::clear_people()
{
    while (!people_objects.empty()) {
        removeCitizen(people_objects.size() - 1);
    }
}

int gameScene::getCharawalkspeed(int chara_id)
{
    // The table holds hundredths: 300 becomes 3, and anything from 0 to 99 becomes 0, the fastest
    // in step(). Without a row the speed is 1, which is 2 pixels a frame.
    const picojson::value* row = findMasterRow("master_citizen", "citizen_id", chara_id);
    return row ? columnInt(*row, "citizen_speed") / 100 : 1;
}
