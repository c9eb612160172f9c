/*
 * Times the pass that decides which missions may begin, in a town with far more of everything than
 * usual. The town is entered normally first, then missions, buildings, stored objects and citizens
 * are added straight to the shared records that update_mission() works on. The median of 30 passes
 * is held against the limit.
 */
#include "bench.h"

#include "records/build_object.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "standin/desktop/way_in.h"
#include "town/citizens.h"

namespace {

constexpr int kMissions = 1000, kFirstMission = 100'000;
constexpr std::size_t kObjects = 5000, kStored = 1000, kCitizens = 200;
constexpr int kAbsent = 999'999; // object id that all are asked about

// Each waits for something else that isn't so, and for another that is done.
void addMissions()
{
    constexpr int kConditions[] = {4, 5}; // start_condition_type
    for (int i = 0; i < kMissions; ++i) {
        auto mission = std::make_unique<MASTER_MISSION>();
        mission->mission_id = kFirstMission + i;
        // The first mission is cleared and waits for none; the others name it, so that this
        // condition holds and the one about the absent object has to be looked at. Mission
        // 100,001, for example, is locked and has condition type 5.
        mission->cleared_mission_id = i > 0 ? kFirstMission : 0;
        mission->status = i > 0 ? MISSION_LOCKED : MISSION_CLEARED;
        mission->mission_city_lv = 1;
        mission->start_condition_type = kConditions[std::size_t(i) % std::size(kConditions)];
        mission->start_condition_method = "equal";
        mission->start_condition_value = kAbsent;
        master_mission.push_back(std::move(mission));
    }
}

void fillTown(gameScene& town)
{
    // Taken before the loop, so that only the original buildings serve as models. With 300 of
    // them, object 300 copies number 0 and object 301 number 1. There must be at least one, or the
    // remainder divides by zero.
    const std::size_t models = build_objects.size();
    while (build_objects.size() < kObjects) {
        const Build_Object& model = *build_objects[build_objects.size() % models];
        town.set_buildObject_init(int(build_objects.size()), model.object_id, 0, 0, 0, 1, 1);
    }
    while (strage_objects.size() < kStored) {
        town.set_strageObject_init(int(strage_objects.size()), 1, 1, 1, 0);
    }
    while (people_objects.size() < kCitizens) {
        addCitizenOnRoad(town, PEOPLE_WALKER, 2);
    }
}

} // namespace

BENCH(missions)
{
    standin::Driver game({.drawnEach = 30, .date = "2016-11-01 12:00:00"});
    standin::enterTown(game);
    game.until([] { return mynetdata->popup_check == START_MODE_MAX; });
    gameScene& town = *gameScene::sharedGameScene();
    addMissions();
    fillTown(town);
    std::vector<double> passes;
    for (int i = 0; i < 30; ++i) {
        // Goes to the next multiple of 30, even from a multiple: 47 becomes 60, and 60 becomes 90.
        mydata->frame_step = (mydata->frame_step / 30 + 1) * 30;
        passes.push_back(bench::milliseconds([&] { town.update_mission(); }));
    }
    bench::limit("1,000 missions, what may begin now", bench::median(passes), 2);
}
