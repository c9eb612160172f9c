/*
 * Shows one request in a window and lets the player confirm it or jump to where it can be done.
 * The constructor hides the optional parts and wires the buttons, then setMissionDetail must be
 * called to choose the panel, fill it and place the buttons. It keeps the mission_id, from which
 * the shortcut button finds the request again when tapped. The mode decides about the reward note,
 * the opening animation and the closing sound.
 */
#include "missions/request_page.h"

#include "dialogs/shortcuts.h"
#include "engine/actions.h"
#include "missions/mission_list.h"
#include "missions/missions.h"
#include "phone/game_sound.h"
#include "records/catalogue_lookups.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "scene/game_scene.h"

namespace {

// All start hidden, and setMissionDetail and placeButtons show just what the request needs. A part
// left out of this list would show in every mode if the layout has it visible.
constexpr const char* kHiddenAtFirst[] = {
    "Mission_normal", "Mission_result",         "Mission_raid_outbreak", "Mission_raid_detail",
    "Button_ok",      "Mission_order_outbreak", "Mission_order_friend",  "Mission_raid_friend",
    "Button_decide",  "Button_cancel",          "Button_shortcut"};

constexpr float kButtonsApart = 120; // from the middle
constexpr float kRaise = 7;          // the request's texts need more room between title and buttons
constexpr float kPopFrom = 0.9f, kPopSeconds = 0.25f;
constexpr int kBuild = 1, kSellForPoints = 5; // clear_action_id

// An empty string means that there is no shortcut, and placeButtons then centres the other button.
std::string shortcutOf(const MASTER_MISSION& mission)
{
    return mission.clear_action_id == kSellForPoints ? "" : shortcutPicture(mission.clear_action_id);
}

} // namespace

RequestPage::RequestPage(int mode, float shortcutStretch)
    : MissionWindow("missionScene.csd"), m_mode(mode), m_shortcutStretch(shortcutStretch)
{
    for (const char* name : kHiddenAtFirst) {
        show(name, false);
    }
    setButton("Button_ok", &RequestPage::button_request_Action);
    setButton("Button_shortcut", &RequestPage::button_shortcut_Action);
    // The shifts are added to the layout's own positions. Doing it here, once per window, keeps
    // setMissionDetail free to run again without moving anything further.
    for (const char* name : {"Sprite_11", "Text_title"}) {
        if (auto* header = part<engine::Node>(name)) {
            header->setPosition(header->x(), header->y() - kRaise);
        }
    }
    for (const char* name : {"Button_ok", "Button_shortcut"}) {
        if (auto* button = part<engine::Node>(name)) {
            button->setPosition(button->x(), button->y() + kRaise);
        }
    }
}

// An index outside the table returns early and leaves the panels and buttons hidden.
void RequestPage::setMissionDetail(int index)
{
    if (index < 0 || index >= int(master_mission.size())) {
        return;
    }
    const MASTER_MISSION& mission = *master_mission[std::size_t(index)];
    m_missionId = mission.mission_id;
    // A request that is reached or further gets the result panel, and an earlier one the normal
    // panel.
    const char* name = mission.status >= MISSION_REACHED ? "Mission_result" : "Mission_normal";
    show(name, true);
    show("Button_ok", true);
    if (auto* page = part<engine::Node>(name)) {
        fillRequest(*page, mission, m_mode == MISSION_REQUEST_CLEARED);
    }
    placeButtons(mission);
    if (m_mode == MISSION_REQUEST_DETAIL) {
        popIn();
    }
}

void RequestPage::placeButtons(const MASTER_MISSION& mission)
{
    // With a root 960 wide the middle is 480: a request with a shortcut puts OK at 360 and the
    // shortcut at 600, one without puts OK at 480. The heights stay as the constructor left them.
    const float middle = m_root->size().width / 2;
    const std::string picture = shortcutOf(mission);
    const bool leads = mission.status <= MISSION_RUNNING && !picture.empty();
    if (auto* ok = part<engine::Node>("Button_ok")) {
        ok->setPosition(leads ? middle - kButtonsApart : middle, ok->y());
    }
    if (auto* shortcut = part<engine::Button>("Button_shortcut"); shortcut && leads) {
        shortcut->setVisible(true);
        shortcut->setPictures(picture + ".png", picture + "_on.png");
        shortcut->setTitle("");
        shortcut->setScale(m_shortcutStretch, 1);
        shortcut->setPosition(middle + kButtonsApart, shortcut->y());
    }
}

void RequestPage::popIn()
{
    const engine::Size size = m_root->size();
    if (auto* shade = part<engine::Node>("Panel_17")) {
        // The shade shrinks with the root, so at the starting scale of 0.9 it still spans 1.8
        // times its size.
        shade->setScale(2); // covers the screen from the start
    }
    // Scaling works around the anchor, so it moves to the centre. The position follows by half the
    // size, which puts the window's corner at 0, 0 once the scale is 1.
    m_root->setAnchor(0.5f, 0.5f);
    m_root->setPosition(size.width / 2, size.height / 2);
    m_root->setScale(kPopFrom);
    m_root->run(engine::easeBounceOut(engine::scaleTo(kPopSeconds, 1)));
    playSound(SE_POP);
}

void RequestPage::confirm()
{
    close();
    playSound(m_mode == MISSION_REQUEST_DETAIL ? SE_CANCEL : SE_DECIDE);
}

void RequestPage::button_request_Action(engine::Widget*)
{
    // acceptTap is asked only while the window is open.
    if (isOpen() && acceptTap()) {
        confirm();
    }
}

void RequestPage::button_shortcut_Action(engine::Widget*)
{
    gameScene* town = gameScene::sharedGameScene();
    const MASTER_MISSION* mission = missionWithId(m_missionId);
    // acceptTap comes last, so a tap that fails for another reason never reaches it.
    if (!town || !mission || !isOpen() || !acceptTap()) {
        return;
    }
    // Both windows close before the town returns to its game mode and the shortcut is followed.
    // The mission pointer stays usable, as it points into master_mission and not into this window.
    close();
    if (gameMissionList* list = gameMissionList::sharedGameMissionList()) {
        list->closeForShortcut();
    }
    town->setModeGame();
    // Only a build request has a category to open at. The others set -1, which also replaces the
    // value of an earlier shortcut.
    mynetdata->shortcut_index =
        mission->clear_action_id == kBuild ? searchImageBuildCategoryType(mission->clear_action_key) : -1;
    followShortcut(mission->clear_action_id);
}
