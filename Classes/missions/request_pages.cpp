/*
 * Fills the request pages of the mission window and handles what happens to a cleared one.
 * setMissionDetail chooses the panel by status, fills it, places the buttons and, in detail mode,
 * lets the window pop in. For a cleared request showClearedRequest hides the stamp and celebrates,
 * and stampRequest later brings the stamp down. The last step of a button returns the number of a
 * sound instead of playing it.
 */
#include "missions/request_texts.h"

#include "engine/actions.h"
#include "missions/window_pages.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/mission_records.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/shortcuts.h"

#include <utility>

namespace {

constexpr float kButtonsApart = 120; // from the middle
constexpr float kRaise = 7;          // the request's texts need more room between title and buttons
constexpr float kPopFrom = 0.9f, kPopSeconds = 0.25f;
constexpr float kStampScale = 0.5f, kStampCitizen = 0.65f;

// Empty means no shortcut. Exchange requests get none, whatever picture their action has.
std::string shortcutOf(const MASTER_MISSION& mission)
{
    return mission.clear_action_id == ACTION_EXCHANGE ? "" : shortcutPicture(mission.clear_action_id);
}

} // namespace

void MissionPages::setMissionDetail(int index)
{
    if (index < 0 || index >= int(master_mission.size())) {
        return;
    }
    const MASTER_MISSION& mission = *master_mission[std::size_t(index)];
    m_missionId = mission.mission_id;
    // One flag drives both panels, so exactly one of them is shown.
    const bool done = mission.status >= MISSION_REACHED;
    show("Mission_normal", !done);
    show("Mission_result", done);
    if (auto* page = part<engine::Node>(done ? "Mission_result" : "Mission_normal")) {
        fillRequest(*page, mission, m_mode == MISSION_REQUEST_CLEARED);
    }
    placeButtons(mission);
    if (m_mode == MISSION_REQUEST_DETAIL) {
        popIn();
    }
}

void MissionPages::placeButtons(const MASTER_MISSION& mission)
{
    // These shifts, and those of the buttons below, add to the current positions. Call this once
    // per window: a second call would move the parts by another 7.
    for (const char* name : {"Sprite_11", "Text_title"}) {
        if (auto* header = part<engine::Node>(name)) {
            header->setPosition(header->x(), header->y() - kRaise);
        }
    }
    const float middle = m_root->size().width / 2;
    const std::string picture = shortcutOf(mission);
    const bool leads = mission.status <= MISSION_RUNNING && !picture.empty();
    if (auto* ok = part<engine::Node>("Button_ok")) {
        // With a root 800 wide, OK goes to 280 and the shortcut to 520. Without a shortcut OK sits
        // at 400.
        ok->setPosition(leads ? middle - kButtonsApart : middle, ok->y() + kRaise);
    }
    if (auto* shortcut = part<engine::Button>("Button_shortcut"); shortcut && leads) {
        shortcut->setVisible(true);
        shortcut->setPictures(picture + ".png", picture + "_on.png");
        shortcut->setTitle("");
        shortcut->setPosition(middle + kButtonsApart, shortcut->y() + kRaise);
    }
}

void MissionPages::popIn()
{
    // The root may already be scaled, so the animation is relative to that: from 0.8 it starts at
    // 0.72 and ends at 0.8 again, not at 1.
    const float full = m_root->scale();
    m_root->setScale(kPopFrom * full);
    m_root->run(engine::easeBounceOut(engine::scaleTo(kPopSeconds, full)));
    playSound(SE_POP);
}

int MissionPages::backToList()
{
    close();
    return SE_CANCEL;
}

void MissionPages::showClearedRequest()
{
    auto* page = part<engine::Node>("Mission_result");
    auto* stamp = page ? page->find<engine::Sprite>("Sprite_24") : nullptr;
    if (stamp) {
        // Hidden until stampRequest puts it down.
        stamp->setVisible(false);
    }
    // Reads the flag and resets it in one step, so the title for an already achieved request is
    // used for this window and not for the next.
    if (std::exchange(mynetdata->mission_request, false)) {
        setText("Text_title", "ls01084", "達成済みリクエスト");
        if (stamp) {
            stamp->setTexture("res/mission/icon_stamp01.png");
            stamp->setScale(kStampCitizen);
        }
    }
    celebrate();
    game_cont->notification_get_check(); // the reward lies in the present box
}

int MissionPages::stampRequest()
{
    auto* page = part<engine::Node>("Mission_result");
    // With a sprite to stamp, the window is not left here. Without the page or the sprite there is
    // nothing to stamp, and the button leaves at once.
    if (auto* sprite = page ? page->find<engine::Sprite>("Sprite_24") : nullptr) {
        stamp(*sprite, kStampScale);
        return SE_DECIDE;
    }
    return leave();
}
