// Dialogs about the sites that open up land.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "dialogs/site_step.h"
#include "records/catalogue_lookups.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/building_texts.h"
#include "town/land.h"
#include "town/workers.h"
#include "widgets/figures.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

// Fills the dialogs a player meets on the way from a closed site to opened land. Most builders
// work out the progress anew through SiteStep or SiteCall, then choose texts and move the layout's
// buttons onto its left and right place marks. Sites come in two sorts, with a key building or
// with a pond, and aboutSite picks the wording for either. What is built also steers the answer:
// buildSiteWork leaves in m_checked whether workers were missing, and workOnSite goes by it.
constexpr float kSiteWidth = 180, kKeyWidth = 144;
constexpr float kNextGuideScale = 0.26f, kNextGuideDrop = 70;

void showKeyObject(gameDialog& dialog, const char* place, int object_id, float width)
{
    auto* sprite = dialog.part<engine::Sprite>(place);
    if (!sprite) {
        return;
    }
    mynetdata->sub_pattern_once = searchImageSubName(object_id);
    // The picture's name is made from the object id: 120 gives res_build_build_120_1_1.png.
    ziptoSpriteTex(sprite, "res_build_build_" + std::to_string(object_id) + "_1_1.png",
                   searchImageBuildType(object_id), object_id, 1);
    setThumbnailScale(sprite, object_id, width, 0, 100);
}

// Also makes the button visible, so a button that must stay hidden may not be moved, or has to be
// hidden afterwards. If the button or the mark isn't in the layout, nothing changes.
void moveTo(gameDialog& dialog, const char* button, const char* place)
{
    engine::Node* node = dialog.part<engine::Node>(button);
    engine::Node* mark = dialog.part<engine::Node>(place);
    if (node && mark) {
        node->setPosition(mark->position());
        node->setVisible(true);
    }
}

// Moves relative to where the node stands now, so a second call adds to the first.
void shift(gameDialog& dialog, const char* name, engine::Vec2 by)
{
    if (engine::Node* node = dialog.part<engine::Node>(name)) {
        node->setPosition(node->position() + by);
    }
}

// Texts about a building name it; those about a pond don't.
std::string aboutSite(const gameDialog& dialog, bool building, const char* buildingKey, const char* pondKey)
{
    return building ? formatText(localText(buildingKey, ""), searchImageBuildName(dialog.m_buildObjectID))
                    : localText(pondKey, "");
}

void explainDeed(gameDialog& dialog, bool building)
{
    dialog.setText("Message_Copy", aboutSite(dialog, building, "ls06013", "ls06019"));
    dialog.setText("Text_chara_Copy2", aboutSite(dialog, building, "ls06014", "ls06020"));
}

void showWorker(gameDialog& dialog)
{
    engine::Node* place = dialog.part<engine::Node>("Area_character");
    if (!place) {
        return;
    }
    // The layout's node only marks the spot: the walking figure takes its position, and the mark
    // is hidden.
    auto worker = makeCitizen(kWorker);
    worker->setPosition(place->position());
    worker->play("motion_dl/walk");
    dialog.m_root->add(worker);
    place->setVisible(false);
}

void showNotStarted(gameDialog& dialog, bool building)
{
    moveTo(dialog, "Button_dialog_ok", "Button_pos_left");
    moveTo(dialog, "Button_dialog_cancel", "Button_pos_right");
    dialog.show("Button_dialog_help", false);
    dialog.setText("Text_message", aboutSite(dialog, building, "ls06011", "ls06027"));
    explainDeed(dialog, building);
    // Before the first step there is no call for workers, so the count and the worker have nothing
    // to show.
    dialog.show("Text_title_2", false);
    dialog.show("Text_limit", false);
    dialog.show("Area_character", false);
}

void showStarted(gameDialog& dialog, bool building, const SiteStep& step)
{
    moveTo(dialog, "Button_dialog_ok", "Button_pos_left");
    // The right place goes to the help button in the player's own town. Visitors get the cancel
    // button there instead, but only while a call is on.
    dialog.show("Button_dialog_cancel", false);
    if (!step.visiting) {
        moveTo(dialog, "Button_dialog_help", "Button_pos_right");
    }
    showWorker(dialog);
    dialog.setText("Text_message", building ? localText("ls06015", "まだ建設できていません！")
                                            : localText("ls06021", "まだ開拓できていません！"));
    if (step.complete()) {
        explainDeed(dialog, building);
    } else if (!step.visiting) {
        // The player's own site still lacks workers: the text asks to call them, and an extra
        // button explains what a call is.
        dialog.setButton("button_scout_help", button_scout_help_Action);
        dialog.show("button_scout_help", true);
        dialog.show("Message_Copy", false);
        dialog.setText("Text_chara_Copy2", localText("ls06039", "作業員の招集を行いましょう。"));
        shift(dialog, "Text_chara_Copy2", {-100, 10});
    }
    dialog.setText("Text_limit", formatNumber(step.done) + " / " + formatNumber(step.needed));
    // Comes after the texts above because it replaces them, even for a complete site: a visitor is
    // here to help with the call and not to open the site.
    if (step.visiting && shown_town.unlock_called) {
        const bool there = searchPeopleId(kWorker) > 0;
        moveTo(dialog, "Button_dialog_cancel", "Button_pos_right");
        dialog.show("Message_Copy", false);
        // Without a worker in town there is nothing to confirm, so OK disappears and the text says
        // to wait for one.
        dialog.show("Button_dialog_ok", there);
        dialog.setText("Text_chara_Copy2",
                       there ? localText("ls06040", "作業員の招集に協力してあげましょう。")
                             : localText("ls06045", "作業員が通りかかるのを待ちましょう。"));
        // Can't add up with the shift above, as that one is for the player's own town and this one
        // for visits.
        shift(dialog, "Text_chara_Copy2", {0, 10});
    }
}

} // namespace

SiteStep::SiteStep(const gameDialog& dialog)
    : site(siteOf(dialog.m_siteUnlockId)), visiting(dialog.m_scene && dialog.m_scene->isVisit())
{
    if (site) {
        // A negative count marks a site that hasn't been started. Zero already means started, with
        // no worker called yet.
        started = site->step_count >= 0;
        // Capped, so 9 steps recorded for a site that needs 8 count as 8. For a site not started,
        // done stays negative, which is why complete() asks for started first.
        done = std::min(site->step_count, site->step_num);
        needed = site->step_num;
        stamina = visiting ? site->cooperate_stamina : site->consume_stamina;
    }
}

void buildSiteStep(gameDialog& dialog)
{
    const SiteStep step(dialog);
    const bool building = isBuildingSite(keyObjectOf(dialog.m_siteUnlockId));
    if (building) {
        showKeyObject(dialog, "Build_object", dialog.m_buildObjectID + 7, kSiteWidth); // under construction
    }
    if (!step.started) {
        shift(dialog, "Build_object", {-38, 0});
    }
    dialog.setTexts({{"Text_norma_Copy", "ls05142", "達成条件:"},
                     {"Text_title_1", "ls05180", "消費スタミナ:"},
                     {"Text_title_2", "ls06003", "招集状況:"}});
    dialog.setText("Text_norma", aboutSite(dialog, building, "ls06012", "ls06028"));
    dialog.setButton("Button_dialog_help", button_dialog_help_Action);
    // Set before the layouts below, which have the last word: showNotStarted hides the button
    // again, and showStarted moves it only in the player's own town.
    dialog.show("Button_dialog_help", !step.visiting);
    // A call for help makes sense only once the site is started, and only while no other call is
    // on.
    dialog.setUsable("Button_dialog_help", step.started && !shown_town.unlock_called);
    if (step.started) {
        showStarted(dialog, building, step);
    } else {
        showNotStarted(dialog, building);
    }
    dialog.setText("Text_stamina", formatNumber(std::min(step.stamina, step.needed)));
}

// The stamina for a step, or while workers are missing the crystals that make up for them.
void buildSiteWork(gameDialog& dialog)
{
    const SiteStep step(dialog);
    dialog.setText("Message_text", dialog.m_message);
    dialog.setButton("Button_dialog_crystal", button_crystalUse_Action);
    moveTo(dialog, "Button_dialog_ok", "Button_pos_left");
    // Three cases share this layout: not started, complete, and waiting for workers. The first two
    // ask for a plain yes or no; the third offers crystals, and only in the player's own town.
    const bool short_of_workers = step.started && !step.complete();
    dialog.show("Button_dialog_cancel", !short_of_workers);
    dialog.show("Button_dialog_crystal", short_of_workers && !step.visiting);
    dialog.show("Pink_text", short_of_workers);
    // Read by workOnSite when OK is pressed: the dialog then said that workers are missing, so OK
    // only closes the matter and takes no step.
    dialog.m_checked = short_of_workers;
    if (!short_of_workers) {
        moveTo(dialog, "Button_dialog_cancel", "Button_pos_right");
        shift(dialog, "Message_text", {0, -20});
        return;
    }
    if (!step.visiting) {
        moveTo(dialog, "Button_dialog_crystal", "Button_pos_right");
    }
    dialog.setTexts(
        {{"Pink_text", "ls06008", "クリスタルを消費することで\n招集を完了させることが出来ます。"}});
}

void buildSiteCrystals(gameDialog& dialog)
{
    const SiteStep step(dialog);
    const bool building = isBuildingSite(keyObjectOf(dialog.m_siteUnlockId));
    if (building) {
        showKeyObject(dialog, "Build_object", dialog.m_buildObjectID, kSiteWidth);
    }
    // The plain count and not the capped one, because button_crystalUse_Action charges by the same
    // difference: 5 of 8 shows a price of 3. An unknown site gives 0 for both figures.
    const int done = step.site ? step.site->step_count : 0;
    dialog.setText("Text_limit", formatNumber(done) + " / " + formatNumber(step.needed));
    dialog.setText("Text_limit_Copy", [price = step.needed - done] { return ofCrystals(price); });
    dialog.setTexts({{"Text_message", "ls06015", "まだ建築できていません！"},
                     {"Text_norma_Copy", "ls05142", "達成条件:"},
                     {"Text_title_2", "ls06003", "招集状況:"}});
    dialog.setText("Text_norma", aboutSite(dialog, building, "ls06012", "ls06028"));

    std::string deed = localText("ls00130", "クリスタルを消費して");
    std::string price = localText(building ? "ls00133" : "ls00135", "招集状況分のクリスタルを消費します。");
    // Outside English the two sentences are put together from parts, with the building or the pond
    // named in the second. The English texts do without these parts.
    if (!inEnglish()) {
        deed += building ? localText("ls00132", "建築を完成させます。")
                         : localText("ls00134", "開拓を完成させます。");
        price = localText("ls00131", "残りの") + price;
    }
    dialog.setText("Message_Copy", deed);
    dialog.setText("Text_chara_Copy2", price);

    // OK is bound to the crystal handler, which sees this dialog's type and goes on to the
    // purchase instead of opening the price again.
    dialog.setButton("Button_dialog_ok", button_crystalUse_Action);
    moveTo(dialog, "Button_dialog_ok", "Button_pos_left");
    moveTo(dialog, "Button_dialog_cancel", "Button_pos_right");
    dialog.show("Button_dialog_help", false);
    showWorker(dialog);
}

void buildSiteGo(gameDialog& dialog)
{
    const SiteStep step(dialog);
    dialog.setButton("Button_dialog_help", button_dialog_help_Action);
    // Needs at least one worker called, which also rules out a site not started, whose count is
    // negative.
    dialog.setUsable("Button_dialog_help", !step.visiting && step.done >= 1 && !shown_town.unlock_called);
}

void buildSiteCondition(gameDialog& dialog)
{
    dialog.setText("Message", dialog.m_message);
    if (isBuildingSite(keyObjectOf(dialog.m_siteUnlockId))) {
        showKeyObject(dialog, "Build_object", dialog.m_buildObjectID, kKeyWidth);
    }
}

void buildNextSite(gameDialog& dialog)
{
    showGuide(dialog, kNextGuideScale, kNextGuideDrop);
    // Ids ending in 0 are switched to their picture under construction, so 120 becomes 127. An id
    // that already ends in 7 is left alone, so building the dialog twice does no harm.
    if (dialog.m_buildObjectID % 10 == 0) {
        dialog.m_buildObjectID += 7; // under construction
    }
    showKeyObject(dialog, "Build_object_Copy", dialog.m_buildObjectID, kKeyWidth);
    dialog.setText("Message", dialog.m_message);
}

void buildSiteOpened(gameDialog& dialog)
{
    showGuide(dialog);
    const MASTER_MISSION* site = siteOf(dialog.m_siteUnlockId);
    dialog.setText("Message", site ? site->citizen_end_message : "");
    if (dialog.m_scene) {
        // Building this dialog also changes the town: the grid is checked again for the opened
        // site, and the call for workers ends.
        dialog.m_scene->setGridAreaSiteCheck();
    }
    shown_town.unlock_called = false;
    dialog.confetti();
}

void buildWorkerCall(gameDialog& dialog)
{
    const SiteCall call(dialog);
    // A worker call can't be paid with crystals, so the parts of the layout that offer them are
    // hidden.
    dialog.show("Button_dialog_crystal", false);
    dialog.show("Pink_text", false);
    moveTo(dialog, "Button_dialog_ok", "Button_pos_left");
    moveTo(dialog, "Button_dialog_cancel", "Button_pos_right");
    dialog.setText("Message_text",
                   formatText(localText("ls06018", "スタミナを%d消費して招集を行います。\nよろしいですか？"),
                              call.stamina));
    // The two lines show the count before and after this call: with 3 of 8 called they read 3 / 8
    // and 4 / 8.
    const int shown = std::min(call.done, call.needed);
    const std::string of = " / " + formatNumber(call.needed);
    dialog.setText("Message_text_1", localText("ls06003", "招集状況:") + " " + formatNumber(shown) + of);
    dialog.setText("Message_text_2", formatNumber(shown + 1) + of);
    dialog.setText("Message_text_Stamina",
                   [] { return formatText(localText("ls03131", "スタミナ:%d"), mynetdata->stamina); });
    // The cost is copied into the function, since the local call is gone by the time it may run
    // later. The player's stamina is read at each run instead: 50 with a cost of 5 gives 45.
    dialog.setText("Message_text_Stamina_after",
                   [takes = call.stamina] { return std::to_string(mynetdata->stamina - takes); });
}
