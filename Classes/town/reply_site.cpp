/*
 * Keeps the building sites in step with the server: how many steps are done, what the next one
 * costs and when it may follow. The count reply updates the sites and then opens the question,
 * through a dialog or through the worker. The step and crystal replies work on the site chosen in
 * the session and start the site effect when it is time. siteFriendStepReply shares the path of
 * the player's own step, but only during a visit.
 */
#include "net/reply_handlers.h"
#include "town/reply_town.h"

#include "net/envelope.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "town/land.h"
#include "town/workers.h"

#include <algorithm>

// Sites open step by step: by the player, by friends, or at once for crystals.

namespace {
// Shorter texts, the empty one included, are taken as no date, and the time known before stays.
constexpr std::size_t kDateLength = 18;

// Null if the chosen index lies outside the list, so callers must check it.
MASTER_MISSION* chosenSite()
{
    const int index = mynetdata->area_step;
    return index >= 0 && index < std::ssize(master_site_mission) ? master_site_mission[index].get() : nullptr;
}

void showSiteDialog(DialogKind kind, const std::string& title, const std::string& message)
{
    auto dialog = gameDialog::create(kind, title, message);
    dialog->buildObjectID(mynetdata->area_value);
    dialog->m_siteUnlockId = mynetdata->area_point;
    dialog->showOn(gameScene::sharedGameScene(), Z_QUESTION);
}

} // namespace

void siteCallReply(GameReply&)
{
    showSiteDialog(DIALOG_SITE_CALLED, localText("ls00229", "協力要請完了"),
                   localText("ls07018", "フレンドに協力を要請しました。"));
    ownTown().unlock_called = true;
}

void siteCountReply(GameReply& reply)
{
    gameScene* town = gameScene::sharedGameScene();
    const bool visiting = town && town->isVisit();
    for (const ReplyObject& row : reply.data().objects("CitySiteUnlockStepData")) {
        const int id = row.number("site_unlock_id");
        const int steps = row.number("step_count");
        const int stamina = row.number("consume_stamina");
        for (const auto& site : master_site_mission) {
            if (site->site_unlock_id == id) {
                // Compared before step_count is overwritten below: with 2 steps known and 3
                // reported the call is closed, with 2 reported it stays open.
                if (!visiting && steps > site->step_count) { // a friend has followed the call
                    shown_town.unlock_called = false;
                }
                site->step_count = steps;
                (visiting ? site->cooperate_stamina : site->consume_stamina) = stamina;
            }
        }
        if (row.text("next_step_at").size() >= kDateLength) {
            readDate(row.text("next_step_at"), shown_town.site_next_step_at);
        }
    }
    // Needed for the visit, where an open call is answered through him. Without him, without a
    // call or at home the dialog is opened directly.
    const auto worker =
        std::ranges::find(people_objects, kWorker, [](const auto& one) { return one->chara_id; });
    if (visiting && shown_town.unlock_called && worker != people_objects.end()) {
        (*worker)->state = PEOPLE_WORKER_TAPPED; // he asks himself
    } else {
        showSiteDialog(DIALOG_SITE_STEP, searchImageBuildName(keyObjectOf(mynetdata->area_point)), "");
    }
}

void siteStepReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data();
    const int steps = data.number("step_count");
    const std::string& next_at = data.text("next_step_at");
    guardedStep([&] { readStamina(reply.reply.object("user_stamina")); });
    // Stamina never stays below zero, whatever was read.
    net.stamina = std::max(net.stamina, 0);
    // Stored before the checks below, so the time is kept even when no site is chosen or no town
    // is there.
    readDate(next_at, shown_town.site_next_step_at);

    MASTER_MISSION* site = chosenSite();
    gameScene* town = gameScene::sharedGameScene();
    if (!site || !town) {
        return;
    }
    if (town->isVisit() && reply.api == "unlock_site_step") { // a worker sent home: this site is the friend's
        return;
    }
    site->step_count = steps;
    // A count of 0 or less starts the effect at once. Otherwise the site must be full and its
    // completion pending: 5 of 5 with the flag set starts it, while 4 of 5, or 5 of 5 without the
    // flag, only has the town check its sites.
    if (steps <= 0 || (steps >= site->step_num && mydata->site_complete_pending)) {
        beginShow(SCENE_SITE_EFFECT);
    } else {
        town->checkAreaBuild();
    }
}

void siteFriendStepReply(GameReply& reply)
{
    const gameScene* town = gameScene::sharedGameScene();
    if (town && town->isVisit()) {
        siteStepReply(reply);
    }
}

void siteCrystalReply(GameReply& reply)
{
    // Subtracted before the site is looked up, so the balance follows the server even without a
    // chosen site.
    crystalSub(reply.data().number("consume_cristal"));
    if (MASTER_MISSION* site = chosenSite()) {
        // All steps count as done, and with the next time set to now there is nothing left to wait
        // for.
        site->step_count = site->step_num;
        shown_town.site_next_step_at = mynetdata->server_time;
        beginShow(SCENE_SITE_EFFECT);
    }
}
