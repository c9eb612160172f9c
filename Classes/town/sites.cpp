/*
 * Answers whether any site can be worked on next, for the town on show and, during a visit, for
 * the player's own town behind it. Both questions run the same search, which pairs objects with
 * their site records and stops at the first that passes. It changes nothing and keeps no result,
 * so callers get the state of the moment.
 */
#include "records/build_object.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/land.h"

#include <algorithm>

// Whether workers are wanted: some site can be worked on next.

namespace {

struct Town
{
    const SharedList<Build_Object>& objects;
    const SharedList<MASTER_MISSION>& sites;
    const SharedList<AREA_DATA>& open;
    bool own; // the one on show, not the player's behind a visit
};

// A request that asks for this very building keeps its site closed.
bool isAskedFor(const Build_Object& object)
{
    return std::any_of(master_mission.begin(), master_mission.end(), [&](const auto& mission) {
        return mission->status != MISSION_RUNNING && mission->clear_action_id == -1 &&
               mission->clear_action_key == object.object_id;
    });
}

bool canWork(const Town& town, const Build_Object& object, const MASTER_MISSION& site, bool visit)
{
    const MyNetData& net = *mynetdata;
    // Both are gathered over the passes of the loop; with no open areas it never runs and the
    // answer is no.
    bool base = false, target = false;
    for (const auto& open : town.open) {
        if (site.base_map_id == open->map_id && site.base_area_id == open->area_id) {
            base = base || baseIsOpen(town.open, site);
        }
        target = target || (site.map_id == open->map_id && site.area_id == open->area_id &&
                            site.site_id == open->site_id);
        if (town.own && !visit && site.site_id == 0 && site.step_count < 0 && isAskedFor(object)) {
            target = true;
        }
        if (target) {
            return false; // open already
        }
        // On a visit the base counts only once unlock_called is set and while flg_cooperated is 0.
        // It is cleared on each pass, so an earlier match can't slip through.
        if (town.own && visit && (!shown_town.unlock_called || shown_town.flg_cooperated != 0)) {
            base = false;
        }
        // The level matters only at home: there a city_lv of 4 is refused a site with
        // mission_city_lv 5.
        const bool allowed = town.own ? visit || net.city_lv >= site.mission_city_lv : takesWorkers(object);
        if (allowed && base && site.step_count >= 0) {
            return true;
        }
    }
    return false;
}

bool anyToWorkOn(const Town& town, bool visit)
{
    return std::any_of(town.objects.begin(), town.objects.end(), [&](const auto& object) {
        return object->site_mission_id >= 0 &&
               std::any_of(town.sites.begin(), town.sites.end(), [&](const auto& site) {
                   // The id and status tests come first, so the open areas are walked only for a
                   // matching site.
                   return site->mission_id == object->site_mission_id && site->status < SITE_OPEN &&
                          canWork(town, *object, *site, visit);
               });
    });
}

} // namespace

bool gameScene::AreaUnlockCheck()
{
    return anyToWorkOn({build_objects, master_site_mission, area_check, true}, isVisit());
}

bool gameScene::MyAreaUnlockCheck()
{
    return isVisit() && anyToWorkOn({ownTown().objects, ownTown().sites, ownTown().open_sites, false}, true);
}
