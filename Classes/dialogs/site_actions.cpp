// What the site dialogs do: steps, calls for workers and for friends, crystals, the way between the maps.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "dialogs/site_step.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "scene/notice.h"
#include "scene/shows.h"
#include "scene/steps.h"
#include "town/flight.h"

#include <algorithm>

namespace {

// Acts on the answers given in the site dialogs. Steps, worker calls and crystal purchases look
// the site up afresh by the dialog's site id, so progress is read from the mission records and not
// from the dialog. Steps and purchases check what they cost before they send a request through
// game_cont. The area_ fields of mynetdata keep which site is meant after the dialog has closed,
// and askForStep reads two of them back. The crystal purchase runs through two dialogs that share
// one handler, which tells them apart by their type.
template <class Sites> int placeOf(const Sites& sites, int site_unlock_id)
{
    const auto found = std::find_if(sites.begin(), sites.end(),
                                    [&](const auto& site) { return site->site_unlock_id == site_unlock_id; });
    return found == sites.end() ? -1 : int(found - sites.begin());
}

// The index is a place in a site list and can be -1 when the site isn't in it, so readers of
// area_step have to allow for that.
void remember(const gameDialog& dialog, int index)
{
    mynetdata->area_step = index;
    mynetdata->area_value = dialog.m_buildObjectID;
    mynetdata->area_point = dialog.m_siteUnlockId;
}

// Only checks; no stamina is taken here. On false the player has already been shown the notice, so
// callers just stop.
bool affordsStamina(gameDialog& dialog, int stamina)
{
    const Short lack = shortOf({.stamina = stamina});
    if (lack == Short::Nothing) {
        return true;
    }
    showNotice(&dialog, Z_FRONT, shortageNotice(lack));
    return false;
}

// Gives the first match in list order, whatever the order of the states asked for, or null. The
// list keeps ownership, so the pointer must not be held after people may have been removed.
People_Object* personIn(std::initializer_list<int> states)
{
    const auto found = std::find_if(people_objects.begin(), people_objects.end(), [&](const auto& person) {
        return std::find(states.begin(), states.end(), person->state) != states.end();
    });
    return found == people_objects.end() ? nullptr : found->get();
}

void sendWorker(int site_unlock_id)
{
    People_Object* worker = personIn({PEOPLE_WORKER_DIALOG, PEOPLE_HELPER_DIALOG});
    if (!worker) {
        return;
    }
    if (worker->state == PEOPLE_HELPER_DIALOG) {
        // A helper only changes state, while a worker is also given a flight to the building that
        // belongs to the site.
        worker->state = PEOPLE_HELPER_SENT;
    } else {
        worker->state = PEOPLE_WORKER_FLY;
        const auto key = std::find_if(build_objects.begin(), build_objects.end(), [&](const auto& object) {
            return object->site_mission_id == site_unlock_id;
        });
        if (key != build_objects.end()) {
            flyTo(*worker, {(*key)->grid_x, (*key)->grid_y}, kWorkerFlight);
        }
    }
    playSound(SE_EFFECT);
}

} // namespace

SiteCall::SiteCall(const gameDialog& dialog)
{
    const bool visiting = gameScene::isVisiting();
    // At home, or with a worker of the visited town in the dialog, the site is one of the shown
    // town. On a visit without such a worker, the call counts for a site in the player's own town.
    if (!visiting || personIn({PEOPLE_WORKER_DIALOG})) {
        index = placeOf(master_site_mission, dialog.m_siteUnlockId);
        if (index >= 0) {
            const MASTER_MISSION& site = *master_site_mission[std::size_t(index)];
            done = site.step_count;
            needed = site.step_num;
            stamina = visiting ? site.cooperate_stamina : site.consume_stamina;
        }
        return;
    }
    index = placeOf(ownTown().sites, dialog.m_siteUnlockId);
    if (index >= 0) {
        const MASTER_MISSION& site = *ownTown().sites[std::size_t(index)];
        needed = site.step_num;
        // Workers found in friends' towns are added to the recorded steps, but never beyond the
        // need: 3 steps and 4 such workers for a site that needs 5 give 5.
        done = std::min(site.step_count + mydata->friend_worker_count, needed);
        // The stamina comes from the shown town's list at the same index. That list may be shorter
        // than the player's own, so the index is checked first.
        if (index < std::ssize(master_site_mission)) {
            stamina = master_site_mission[std::size_t(index)]->consume_stamina;
        }
    }
}

int askForStep(gameDialog& dialog)
{
    const SiteStep step(dialog);
    const std::string name = searchImageBuildName(dialog.m_buildObjectID);
    // Both the first step and the last one cost stamina, so both ask the same question. In
    // between, the site waits for workers and the answer depends on whose town it is.
    if (!step.started || step.complete()) {
        const std::string question =
            formatText(localText("ls01065", "スタミナを%d消費します。\nよろしいですか？"), step.stamina);
        dialog.follow(DIALOG_SITE_WORK, name, question)->showOn(&dialog, Z_FRONT);
    } else if (step.visiting && shown_town.unlock_called) {
        auto call = gameDialog::create(DIALOG_SITE_SCOUT, localText("ls06038", "作業員招集実行"), "");
        // The scout dialog is about the site kept in the area_ fields, not about the one this
        // dialog shows.
        call->buildObjectID(mynetdata->area_value);
        call->m_siteUnlockId = mynetdata->area_point;
        call->showOn(&dialog, Z_FRONT);
    } else {
        dialog
            .follow(DIALOG_SITE_WORK, name,
                    localText("ls06007", "作業員の招集が完了していない為\n建設を行う事が出来ません。\n"
                                         "街を歩いている作業員を探しましょう。"))
            ->showOn(&dialog, Z_FRONT);
    }
    return SE_DECIDE;
}

// The first step starts the site; the last one, with all workers there, opens it.
int workOnSite(gameDialog& dialog)
{
    const SiteStep step(dialog);
    const bool lacked_workers = dialog.m_checked; // which the player was told; they may be there by now
    // The stamina check stands last because it shows a notice when it fails; a site that can't go
    // on for another reason must not bring that up.
    if (!step.site || lacked_workers || (step.started && !step.complete()) ||
        !affordsStamina(dialog, step.stamina)) {
        return SE_DECIDE;
    }
    if (step.started) {
        // All workers are there: the opening is marked as pending and the show starts, with no
        // request sent from here.
        mydata->site_complete_pending = true;
        beginShow(SCENE_SITE_EFFECT);
        return SE_DECIDE;
    }
    remember(dialog, placeOf(master_site_mission, dialog.m_siteUnlockId));
    if (step.visiting) {
        // In a friend's town the request also needs the mayor's user id, since the site id alone
        // doesn't tell whose site it is.
        game_cont->unlock_site_step_friend(dialog.m_siteUnlockId, shown_town.disp_user_id);
    } else {
        game_cont->unlock_site_step(dialog.m_siteUnlockId);
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setIndicator(0);
    }
    return SE_DECIDE;
}

int callWorker(gameDialog& dialog)
{
    const SiteCall call(dialog);
    if (!affordsStamina(dialog, call.stamina)) {
        // The call is off, so the workers held for it are released before the dialog is answered.
        releaseSiteWorkers(dialog);
        return SE_DECIDE;
    }
    // Remembered before the worker leaves; the index may point into the player's own list, as
    // SiteCall decides.
    remember(dialog, call.index);
    sendWorker(dialog.m_siteUnlockId);
    return SE_DECIDE;
}

int changeMap(gameDialog&)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return SE_DECIDE;
    }
    MyNetData& net = *mynetdata;
    // Visit state, mayor and target map are read before clearGameData, so that whatever it resets
    // can't change where the player is going.
    const bool visiting = town->isVisit();
    const std::string mayor = shown_town.disp_user_id;
    // The two maps are 0 and 1, and this picks the other one: 0 gives 1, and 1 gives 0.
    const int map = shown_town.map_id == 0 ? 1 : 0;
    net.visit_reply_flag = true;
    town->clearGameData(false);
    shown_town.map_id = map;
    startLoading(visiting ? LOADING_VISIT : LOADING_HOME);
    town->gameinit(net.friend_visit_flag, kLoadAll);
    if (visiting) {
        game_cont->friend_get(mayor);
    } else {
        town->checkSendMissionAction(false);
        game_cont->user_get();
        net.friend_get = true;
    }
    town->land_count_change(0);
    engine::settings().setInt("new_land", 0);
    engine::settings().flush();
    return SE_DECIDE;
}

// From the question about a step to the price, and from there to the purchase.
void button_crystalUse_Action(gameDialog& dialog, engine::Widget*)
{
    // The handler goes on reading the dialog after closing it, so the object has to outlive this
    // call.
    dialog.close();
    if (dialog.m_type == DIALOG_SITE_WORK) {
        dialog.follow(DIALOG_SITE_CRYSTALS, searchImageBuildName(dialog.m_buildObjectID))
            ->showOn(&dialog, Z_FRONT);
    } else if (const int index = placeOf(master_site_mission, dialog.m_siteUnlockId);
               dialog.m_type == DIALOG_SITE_CRYSTALS && index >= 0 && dialog.m_scene) {
        const MASTER_MISSION& site = *master_site_mission[std::size_t(index)];
        // One crystal for each missing worker: with 5 of 8 called, 3 are needed. This is checked
        // before pays() takes the stamina, so a lack of crystals costs nothing.
        if (!dialog.affords({.crystals = site.step_num - site.step_count})) {
            return;
        }
        const Price price{.stamina = check_stamina_use(ACTION_COMPLETE_SITE)}; // crystals go with the answer
        if (!dialog.m_scene->pays(price)) {
            return;
        }
        remember(dialog, index);
        mydata->site_complete_pending = true;
        game_cont->unlock_site_step_crystal(site.site_unlock_id, price);
        dialog.m_scene->setIndicator(0);
    }
    playSound(SE_DECIDE);
}

void button_dialog_help_Action(gameDialog& dialog, engine::Widget*)
{
    dialog.close();
    if (shown_town.friend_count != 0 && dialog.m_scene) {
        dialog.m_scene->setIndicator(0);
        game_cont->unlock_site_step_call(dialog.m_siteUnlockId);
        // Only the object and the site are noted here; area_step keeps its former value, unlike
        // after remember().
        mynetdata->area_value = dialog.m_buildObjectID;
        mynetdata->area_point = dialog.m_siteUnlockId;
    } else {
        showNotice(&dialog, Z_FRONT, noFriendsNotice());
    }
    playSound(SE_DECIDE);
}

// The dialog stays open underneath, so the player returns to it after reading the explanation.
void button_scout_help_Action(gameDialog& dialog, engine::Widget*)
{
    gameDialog::create(DIALOG_NOTICE, localText("ls03142", "招集とはなんですか？"), localText("ls03143", ""))
        ->showOn(&dialog, Z_FRONT);
}
