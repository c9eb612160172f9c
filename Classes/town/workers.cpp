/*
 * Decides when a worker turns up in a town, asks the player about him and carries out the answer.
 * offerWorkers() draws for new ones, and runWorker() acts on the state of one already there: a
 * tapped worker gets a dialog, a flying one heads for the site, a sent one vanishes and counts for
 * the player's own town. ask() leaves the chosen site in the area fields of mynetdata, where the
 * later steps read it.
 */
#include "town/workers.h"

#include "engine/platform.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/balloons.h"
#include "town/citizens.h"
#include "town/effect_pool.h"
#include "town/flight.h"
#include "town/land.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kDrawFrames = 30;

bool friendAsksForHelp(const gameScene& town)
{
    return town.isVisit() && shown_town.unlock_called && shown_town.flg_cooperated == 0;
}

// Holds plain pointers into the lists that were searched, so use it at once and don't keep it
// across frames.
struct Place
{
    const Build_Object* object = nullptr;
    const MASTER_MISSION* site = nullptr;
    int index = -1; // of the site
};

// The first started site, in the order in which its key objects stand. `full`: without one, the first whose
// workers are all there.
Place siteThatNeedsWorkers(const SharedList<Build_Object>& objects, const SharedList<MASTER_MISSION>& sites,
                           bool full)
{
    // Only a fallback: the search goes on, since a later site that still lacks workers is
    // preferred.
    Place complete;
    for (const auto& object : objects) {
        if (object->site_mission_id < 0 || !takesWorkers(*object)) {
            continue;
        }
        for (std::size_t i = 0; i < sites.size(); ++i) {
            const MASTER_MISSION& site = *sites[i];
            if (site.site_unlock_id != object->site_mission_id || site.status >= SITE_OPEN ||
                site.step_count < 0) {
                continue;
            }
            const Place place{object.get(), &site, int(i)};
            // With step_num 3, a count of 2 ends the search here, while a count of 3 makes the
            // site at most the fallback.
            if (site.step_count < site.step_num) {
                return place;
            }
            complete = full && !complete.site ? place : complete;
        }
    }
    return complete;
}

// Searches the player's own town even while another one is on the screen; shownSite() searches the
// one that is shown.
Place ownSite(bool full)
{
    return siteThatNeedsWorkers(ownTown().objects, ownTown().sites, full);
}

Place shownSite(bool full)
{
    return siteThatNeedsWorkers(build_objects, master_site_mission, full);
}

void addWorker(gameScene& town, int chara_id, TalkType talk, const char* picture)
{
    People_Object* worker = addCitizenOnRoad(town, PEOPLE_WALKER, chara_id);
    if (!worker) {
        return;
    }
    worker->talk_type = talk;
    worker->talk_tag = worker->tag;
    // The handler keeps the worker's tag and not a pointer to him, because he can be removed while
    // the town lives on.
    addBalloon(*worker->node, picture, kCallBalloon, [&town, talk, tag = worker->tag] {
        if (talk == TALK_WORKER) {
            town.setCharaTalkEvent4(tag);
        } else {
            town.setCharaTalkEvent5(tag);
        }
    })->setName("raid_help");
}

void sendHome(int chara_id)
{
    // From the back, so that a removal doesn't shift the places still to be looked at.
    for (std::size_t i = people_objects.size(); i-- > 0;) {
        if (people_objects[i]->chara_id == chara_id) {
            removeCitizen(i);
        }
    }
}

void offerWorker(gameScene& town)
{
    if (mydata->frame_step % kDrawFrames != 0) {
        return;
    }
    const bool helps = friendAsksForHelp(town);
    // In a visited town a site counts only while help is asked for; otherwise the empty Place ends
    // the offer below.
    const Place place = helps || !town.isVisit() ? shownSite(false) : Place{};
    if (!place.site || !tutorialDone() || searchPeopleId(kWorker) > 0 || !town.AreaUnlockCheck()) {
        return;
    }
    int rate = place.site->scout_character_rate;
    if (helps) {
        rate = visitsFriend() ? place.site->scout_character_friend_rate : 0;
    }
    // A rate of 250 wins on remainders below 250, which is 2.5 percent for each draw, and a rate
    // of 0 never wins.
    if (engine::random31() % 10000 < rate) {
        addWorker(town, kWorker, TALK_WORKER,
                  helps ? "res/mission/icon_raid_2.png" : "res/mission/icon_worker.png");
    }
}

// One draw a visit.
void offerFriendsWorker(gameScene& town)
{
    if (!town.isVisit() || !mydata->friend_worker_chance || !tutorialDone() ||
        searchPeopleId(kFriendsWorker) > 0 || !town.MyAreaUnlockCheck()) {
        return;
    }
    const Place place = ownSite(false);
    int rate = 0;
    if (place.site) {
        rate = visitsFriend() ? place.site->scout_character_my_rate_on_friend_city
                              : place.site->scout_character_my_rate_on_other_city;
    }
    // A lost draw uses up the chance, also when there is no site of the player's own and the rate
    // is 0. A won one leaves it set, and the search for kFriendsWorker above then prevents a
    // second worker while he is there.
    if (engine::random31() % 10000 < rate) {
        addWorker(town, kFriendsWorker, TALK_FRIEND_WORKER, "res/mission/icon_worker.png");
    } else {
        mydata->friend_worker_chance = false;
    }
}

// Asks whether he shall come; in a friend's town it is the friend's site that is shown.
void ask(gameScene& town, People_Object& worker, const Place& place, PeopleState waiting)
{
    if (!place.site) {
        worker.state = PEOPLE_PAUSE;
        return;
    }
    // Helpers counted by sendToOwnTown() are added to the site's own count: with 2 there, 1 sent
    // and step_num 3, the player gets the notice and not the dialog.
    const int called =
        place.site->step_count + (waiting == PEOPLE_HELPER_DIALOG ? mydata->friend_worker_count : 0);
    if (called >= place.site->step_num) {
        showNotice(&town, Z_FRONT, workersNotice());
        worker.state = PEOPLE_PAUSE;
        return;
    }
    mynetdata->area_step = place.index;
    mynetdata->area_value = place.object->object_id;
    mynetdata->area_point = place.object->site_mission_id;
    const bool showSite = waiting == PEOPLE_WORKER_DIALOG && town.isVisit();
    auto dialog = showSite
                      ? gameDialog::create(DIALOG_SITE_STEP, searchImageBuildName(mynetdata->area_value), "")
                      : gameDialog::create(DIALOG_SITE_SCOUT, localText("ls06038", "作業員招集実行"), "");
    dialog->m_siteUnlockId = mynetdata->area_point;
    dialog->buildObjectID(mynetdata->area_value);
    dialog->showOn(&town, Z_ARROW);
    // The waiting states have no case in runWorker(), so the dialog opens once and not on each
    // frame.
    worker.state = waiting;
}

bool flyToSite(gameScene& town, std::size_t index)
{
    People_Object& worker = *people_objects[index];
    const int site = mynetdata->area_point;
    const auto key = std::find_if(build_objects.begin(), build_objects.end(),
                                  [&](const auto& object) { return object->site_mission_id == site; });
    // The site's key object may have gone since the dialog was opened; the worker then just walks
    // on.
    if (key == build_objects.end()) {
        worker.walkOn();
        return false;
    }
    const Cell target{(*key)->grid_x, (*key)->grid_y};
    // Nothing below happens until fly() returns true, so the request goes out once, at the end of
    // the flight.
    if (!fly(town, worker, target)) {
        return false;
    }
    const int width = (*key)->grid_w;
    // `worker` must not be used after this; what is still needed has been copied to locals.
    removeCitizen(index);
    if (town.isVisit()) {
        // With the flag cleared friendAsksForHelp() is false too, so offerWorker() finds no site
        // in this town any more.
        if (std::exchange(shown_town.unlock_called, false)) { // thanked first: he is helped only once
            const Price thanks{.items = {{ITEM_SCOUT_TICKET, -1}}};
            take(thanks);
            game_cont->drop_item("item", ITEM_SCOUT_TICKET, 1, thanks);
        }
        game_cont->unlock_site_step_friend(site, shown_town.disp_user_id);
    } else {
        game_cont->unlock_site_step(site);
    }
    town.setIndicator(0);
    mydata->friend_worker_chance = false;
    town.setEffectSingle(EFFECT_UPGRADED, target.x, target.y, 0, 0, width);
    return true;
}

void sendToOwnTown(gameScene& town, std::size_t index)
{
    vanish(town, index);
    game_cont->unlock_site_step(mynetdata->area_point);
    town.setIndicator(0);
    mydata->friend_worker_sent = true;
    mydata->friend_worker_chance = false;
    ++mydata->friend_worker_count;
}

} // namespace

void offerWorkers(gameScene& town)
{
    // At home he leaves as soon as AreaUnlockCheck() fails, in a visited town when it isn't a
    // friend's. This runs before the draws, so a new worker can come in the same call.
    if (searchPeopleId(kWorker) > 0 && !(town.isVisit() ? visitsFriend() : town.AreaUnlockCheck())) {
        sendHome(kWorker);
    }
    offerWorker(town);
    offerFriendsWorker(town);
}

bool runWorker(gameScene& town, std::size_t index)
{
    People_Object& worker = *people_objects[index];
    switch (worker.state) {
    case PEOPLE_WORKER_TAPPED:
        // Asks for full sites too, so that ask() can show its notice when the last place was taken
        // meanwhile; without them it would only make him pause.
        ask(town, worker, shownSite(true), PEOPLE_WORKER_DIALOG);
        return false;
    case PEOPLE_HELPER_TAPPED:
        ask(town, worker, ownSite(true), PEOPLE_HELPER_DIALOG);
        return false;
    case PEOPLE_WORKER_FLY:
        return flyToSite(town, index);
    case PEOPLE_HELPER_SENT:
        sendToOwnTown(town, index);
        return true;
    default:
        return false;
    }
}
