/*
 * Shows a mission window one page at a time from a table. setMissionScene finds the entry of a
 * mode, remembers the mode, makes the entry's layout m_root, sets which parts are visible and then
 * runs the entry's fill step. The button handlers find the entry again through m_mode, so one
 * button can act differently from page to page, and they play the sound that its action returns.
 * stamp() ends a page: it locks the OK button, fades the layout out and calls resultShown().
 */
#include "missions/window_pages.h"

#include "engine/actions.h"
#include "missions/request_progress.h"
#include "missions/request_window.h"
#include "records/actions.h"
#include "records/catalogue_lookups.h"
#include "records/mission_records.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/shortcuts.h"
#include "widgets/celebration.h"

#include <algorithm>

namespace {

constexpr int kLayoutZ = 150, kPageZ = 200, kConfettiZ = 1000;
constexpr const char* kPageLayouts[] = {kSceneLayout, kDialogLayout}; // above the others
// showLayout() names a loaded layout after its file, so this ending tells layouts from other
// children of the window.
constexpr std::string_view kLayoutNames = ".csd", kPanelNames = "Mission_";

struct PageButton
{
    std::string_view name;
    void (MissionPages::*tapped)(engine::Widget*);
    bool (*shown)(const MissionPage&);
};
// The names cross here: Button_ok leads to button_request_Action and the entry's ok, Button_decide
// to button_ok_Action and the entry's decide. Button_shortcut is hidden on each page change; fill
// runs later and may show it.
constexpr PageButton kButtons[] = {
    {"Button_ok", &MissionPages::button_request_Action,
     [](const MissionPage& page) { return page.ok != nullptr; }},
    {"Button_decide", &MissionPages::button_ok_Action,
     [](const MissionPage& page) { return page.decide != nullptr; }},
    {"Button_cancel", &MissionPages::button_cancel_Action,
     [](const MissionPage& page) { return page.cancel; }},
    {"Button_shortcut", &MissionPages::button_shortcut_Action, [](const MissionPage&) { return false; }},
    {"Button_close", &MissionPages::button_close_Action, [](const MissionPage& page) { return page.cross; }},
};

// Null means that the part is no button of the table; the name has to match as a whole.
const PageButton* buttonOf(const engine::Node& part)
{
    const auto* button = std::ranges::find(kButtons, part.name(), &PageButton::name);
    return button == std::end(kButtons) ? nullptr : button;
}

constexpr std::string_view kStarNames = "kira_";

constexpr int kStampZ = 100;
// A stamped page is gone after 1 + 0.3 = 1.3 seconds.
constexpr float kPageStays = 1, kFadeSeconds = 0.3f;

} // namespace

using Pages = MissionPages;

// pageIn() takes the first match, so a second entry for the same mode would never be reached.
// MISSION_RAID_DETAIL has both ok and decide and shows both buttons: the first calls friends, the
// second enters the raid.
const MissionPage MissionPages::kPages[] = {
    {.mode = MISSION_REQUEST,
     .layout = kSceneLayout,
     .panel = "Mission_normal",
     .titleKey = "ls00226",
     .title = "ミッション",
     .ok = step<Pages, &Pages::leave>},
    {.mode = MISSION_RAID_OUTBREAK,
     .layout = kSceneLayout,
     .panel = "Mission_raid_outbreak",
     .titleKey = "ls00227",
     .title = "レイドミッション発生！",
     .fill = step<Pages, &Pages::showOwnRaid>,
     .ok = step<Pages, &Pages::leave>},
    {.mode = MISSION_RAID_DETAIL,
     .layout = kSceneLayout,
     .panel = "Mission_raid_detail",
     .titleKey = "ls00228",
     .title = "レイドミッション発生中！",
     .fill = step<Pages, &Pages::showOwnRaid>,
     .ok = step<Pages, &Pages::callFriends>,
     .decide = step<Pages, &Pages::enterRaid>,
     .cancel = true,
     .sound = SE_POP},
    {.mode = MISSION_RAID_FRIEND,
     .layout = kSceneLayout,
     .panel = "Mission_raid_detail",
     .titleKey = "ls00228",
     .title = "レイドミッション発生中！",
     .fill = step<Pages, &Pages::showFriendRaid>,
     .decide = step<Pages, &Pages::helpFriend>,
     .cancel = true,
     .sound = SE_POP},
    {.mode = MISSION_RAID_FRIENDOUTBREAK,
     .layout = kSceneLayout,
     .panel = "Mission_raid_outbreak",
     .titleKey = "ls00227",
     .title = "レイドミッション発生！",
     .fill = step<Pages, &Pages::showFriendRaid>,
     .ok = step<Pages, &Pages::leave>},
    {.mode = MISSION_RAID_FRIENDOUTBREAKDETAIL,
     .layout = kSceneLayout,
     .panel = "Mission_raid_outbreak",
     .titleKey = "ls00228",
     .title = "レイドミッション発生中！",
     .fill = step<Pages, &Pages::showFriendRaid>,
     .ok = step<Pages, &Pages::leave>},
    {.mode = MISSION_RAID_COOPERATION,
     .layout = kSceneLayout,
     .panel = "Mission_raid_detail",
     .titleKey = "ls00228",
     .title = "レイドミッション発生中！",
     .fill = step<Pages, &Pages::showOwnRaid>,
     .ok = step<Pages, &Pages::callFriends>,
     .decide = step<Pages, &Pages::leave>,
     .sound = SE_POP},
    {.mode = MISSION_RAID_CONTINUE,
     .layout = kSceneLayout,
     .panel = "Mission_raid_detail",
     .titleKey = "ls01067",
     .title = "レイドミッション未解決",
     .fill = step<Pages, &Pages::showOwnRaid>,
     .ok = step<Pages, &Pages::callFriends>,
     .decide = step<Pages, &Pages::leave>,
     .sound = SE_POP},
    {.mode = MISSION_RAID_OUTBREAKDETAIL,
     .layout = kSceneLayout,
     .panel = "Mission_raid_detail",
     .titleKey = "ls00228",
     .title = "レイドミッション発生中！",
     .fill = step<Pages, &Pages::showFriendRaid>,
     .decide = step<Pages, &Pages::enterRaid>,
     .cancel = true,
     .sound = SE_POP},
    {.mode = MISSION_RAID_CALLED,
     .layout = kDialogLayout,
     .panel = "Mission_request",
     .titleKey = "ls00229",
     .title = "協力要請完了",
     .fill = step<Pages, &Pages::showCalledFriends>,
     .decide = step<Pages, &Pages::leave>,
     .sound = SE_POP},
    {.mode = MISSION_REQUEST_DETAIL,
     .layout = kSceneLayout,
     .panel = "Mission_normal",
     .titleKey = "ls00240",
     .title = "リクエスト詳細",
     .ok = step<Pages, &Pages::backToList>},
    {.mode = MISSION_REQUEST_CLEARED,
     .layout = kSceneLayout,
     .panel = "Mission_result",
     .titleKey = "ls00230",
     .title = "リクエスト達成",
     .fill = step<Pages, &Pages::showClearedRequest>,
     .ok = step<Pages, &Pages::stampRequest>,
     .sound = SE_FANFARE},
    {.mode = MISSION_RAID_RESULT,
     .layout = kSceneLayout,
     .panel = "Mission_raid_outbreak",
     .titleKey = "ls00232",
     .title = "レイドミッション達成！",
     .fill = step<Pages, &Pages::showRaidResult>,
     .ok = step<Pages, &Pages::stampRaid>,
     .cross = false},
};

const MissionPage* MissionPages::pageOf(MissionMode mode) const
{
    return pageIn(kPages, mode);
}

// The result points into the table that was passed, so that table must outlive it; kPages is
// static and does.
const MissionPage* MissionPages::pageIn(std::span<const MissionPage> pages, MissionMode mode)
{
    const auto page = std::ranges::find(pages, mode, &MissionPage::mode);
    return page == pages.end() ? nullptr : &*page;
}

// Only a reference to the look is kept, so it must outlive the window. The first running raid is
// chosen: if it is third in master_raid, m_raidIndex becomes 2, and without one it stays -1.
MissionPages::MissionPages(const MissionLook& look) : m_look(look)
{
    const auto running =
        std::ranges::find(master_raid, int(RAID_RUNNING), [](const auto& raid) { return raid->raid_status; });
    if (running != master_raid.end()) {
        m_raidIndex = int(running - master_raid.begin());
    }
}

// The old layouts and confetti go before the lookup, so a mode without an entry leaves the layouts
// hidden and m_mode unchanged.
void MissionPages::setMissionScene(MissionMode mode)
{
    for (const auto& layout : children()) {
        if (layout->name().ends_with(kLayoutNames)) {
            layout->setVisible(false);
        }
    }
    endCelebration();
    const MissionPage* page = pageOf(mode);
    if (!page) {
        return;
    }
    // Set before fill runs, because celebrate() and the button handlers find their page through
    // m_mode.
    m_mode = mode;
    showLayout(page->layout);
    for (const auto& part : m_root->children()) {
        if (const PageButton* button = buttonOf(*part)) {
            part->setVisible(button->shown(*page));
        } else if (part->name().starts_with(kPanelNames)) {
            // For MISSION_RAID_DETAIL this shows Mission_raid_detail and hides Mission_normal.
            // Parts that are neither button nor panel keep their state. The null check comes first
            // because a name can't be compared with a null pointer.
            part->setVisible(page->panel && part->name() == page->panel);
        }
    }
    if (page->titleKey) {
        setText("Text_title", page->titleKey, page->title);
    }
    // Runs after the default visibility is set, so that what fill shows or hides is not
    // overwritten.
    if (page->fill) {
        page->fill(*this);
    }
    playSound(page->sound);
}

// Loads a layout once and finds it by name from then on. The caller gets it visible and as m_root,
// but the other layouts are not hidden here.
engine::Node* MissionPages::showLayout(const char* name)
{
    m_root = child(name);
    if (!m_root) {
        m_root = load(name);
        m_root->setName(name);
        // The string_view makes count compare the text of the names, not their addresses.
        // missionScene.csd gets 200, a layout outside the list 150.
        m_root->setZ(std::ranges::count(kPageLayouts, std::string_view(name)) > 0 ? kPageZ : kLayoutZ);
        // Handlers are attached only on loading; a layout shown again still has them.
        for (const auto& part : m_root->children()) {
            if (const PageButton* button = buttonOf(*part)) {
                setButton(button->name, button->tapped);
            }
        }
    }
    m_root->setVisible(true);
    return m_root;
}

// --- buttons ---------------------------------------------------------------------------------------

int MissionPages::leave()
{
    close();
    return SE_DECIDE;
}

void MissionPages::button_ok_Action(engine::Widget*)
{
    const MissionPage* page = pageOf(m_mode);
    if (page && page->decide && isOpen()) {
        // The action runs before its sound is played and may close the window, so nothing of the
        // window is used afterwards.
        playSound(page->decide(*this));
    }
}

void MissionPages::button_request_Action(engine::Widget*)
{
    const MissionPage* page = pageOf(m_mode);
    if (page && page->ok && isOpen()) {
        playSound(page->ok(*this));
    }
}

void MissionPages::button_cancel_Action(engine::Widget* sender)
{
    // Leaves the same way as the close button, with its sound and its check for a window that is
    // already closed.
    button_close_Action(sender);
}

void MissionPages::button_shortcut_Action(engine::Widget*)
{
    if (isOpen()) {
        followShortcutButton();
    }
}

void MissionPages::followShortcutButton()
{
    gameScene* town = gameScene::sharedGameScene();
    const MASTER_MISSION* mission = missionWithId(m_missionId);
    // Checked before anything is closed, so without a town or a known mission the window just
    // stays open.
    if (!town || !mission) {
        return;
    }
    close();
    if (gameMissionList* list = gameMissionList::sharedGameMissionList()) {
        list->closeForShortcut();
    }
    town->setModeGame();
    // Only a building mission has a category to point at; for other actions the index is -1.
    mynetdata->shortcut_index = mission->clear_action_id == ACTION_BUILD
                                    ? searchImageBuildCategoryType(mission->clear_action_key)
                                    : -1;
    followShortcut(mission->clear_action_id);
}

// --- celebrations ----------------------------------------------------------------------------------

void MissionPages::celebrate()
{
    const MissionPage* page = pageOf(m_mode);
    auto* panel = page && page->panel ? part<engine::Node>(page->panel) : nullptr;
    // A page without a panel has no stars to animate and gets the confetti alone.
    if (panel) {
        for (const auto& star : panel->children()) {
            // endCelebration() removes only the confetti, so a star may still be twinkling when
            // its page celebrates again. It must not get a second action on top.
            if (star->name().starts_with(kStarNames) && star->runningActions() == 0) {
                twinkle(*star);
            }
        }
    }
    m_confetti = addConfetti(*this, kConfettiZ);
}

void MissionPages::endCelebration()
{
    if (m_confetti) {
        m_confetti->removeFromParent();
    }
}

void MissionPages::stamp(engine::Sprite& stamp, float scale)
{
    stamp.setZ(kStampZ);
    stamp.run(stampFall(stamp, 2, scale, 2));
    // Locked at once, since the page stays on screen for more than a second and another tap would
    // start the stamp again.
    if (auto* ok = part<engine::Button>("Button_ok")) {
        ok->setBright(false);
        ok->setEnabled(false);
    }
    show("Button_close", false);
    // Stays true while the stamped page is shown and fades.
    mydata->result_effect = true;
    m_root->run(
        engine::sequence({engine::delay(kPageStays), engine::fadeOut(kFadeSeconds), engine::call([this] {
                              // Cleared before resultShown(), which closes the window unless a
                              // derived class overrides it.
                              mydata->result_effect = false;
                              resultShown();
                          })}));
}
