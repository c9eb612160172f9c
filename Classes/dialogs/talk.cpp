// The guide and the citizens speak.
#include "dialogs/kinds.h"
#include "engine/animation.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/shortcuts.h"
#include "widgets/figures.h"

namespace {

constexpr int kStands = 1; // object id of a citizen's talk: what the figure does
constexpr float kCitizenDrop = 70;
constexpr float kStandingScale = 0.2f, kWalkingScale = 1.5f;

// The layout's "Build_object" node only marks where the figure stands: it is hidden, and the
// figure takes its position lowered by drop. Without that node the figure is still added, at its
// default position. The player returned belongs to the dialog's root, and callers use it to start
// a motion.
ss::Player* showSpeaker(gameDialog& dialog, const std::string& figure, float scale, float drop)
{
    auto player = makePlayer("res/human_ss5/" + figure);
    player->setScale(scale);
    if (engine::Node* place = dialog.part<engine::Node>("Build_object")) {
        place->setVisible(false);
        player->setPosition(place->position() - engine::Vec2{0, drop});
    }
    return dialog.m_root->add(player);
}

// Here m_buildObjectID is a mission's number counted from 1, so 1 reads master_mission[0]. Zero, a
// negative number or one past the end gives nullptr, which callers take as a talk without a
// mission.
const MASTER_MISSION* missionOf(const gameDialog& dialog)
{
    const int place = dialog.m_buildObjectID;
    return place >= 1 && place <= std::ssize(master_mission) ? master_mission[std::size_t(place - 1)].get()
                                                             : nullptr;
}

engine::Ref<gameDialog> tutorialDialog(DialogKind kind, const std::string& message = "",
                                       const std::string& next = "")
{
    return gameDialog::create(kind, localText("ls00162", "チュートリアル"), message, next);
}

} // namespace

void showGuide(gameDialog& dialog, float scale, float drop)
{
    showSpeaker(dialog, "chara_1", scale, drop)->play(mynetdata->chara_motion);
}

void buildGuideTalk(gameDialog& dialog)
{
    showGuide(dialog);
    dialog.setText("Message", dialog.m_message);
    if (const MASTER_MISSION* mission = missionOf(dialog)) {
        setShortcutPicture(dialog, mission->clear_action_id);
    }
}

// A mission comes first: its shortcut is followed and further pages are ignored. Without a
// mission, a non-empty m_extra opens as the next page and m_extra2 is passed on as the one after
// it. With neither, the talk simply ends.
int guideTalkRead(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return SE_DECIDE;
    }
    if (const MASTER_MISSION* mission = missionOf(dialog)) {
        // The category has to be stored before the shortcut is followed, because
        // gameScene::button_build_Action reads shortcut_index to choose its tab.
        if (mission->clear_action_id == ACTION_BUILD) {
            mynetdata->shortcut_index = searchImageBuildCategoryType(mission->clear_action_key);
        }
        followShortcut(mission->clear_action_id);
        return SE_DECIDE;
    }
    if (!dialog.m_extra.empty()) {
        auto page = tutorialDialog(DIALOG_GUIDE_TALK, dialog.m_extra, dialog.m_extra2);
        page->showOn(&dialog, Z_FRONT);
        return kNoSound;
    }
    return SE_DECIDE;
}

void buildCitizenTalk(gameDialog& dialog)
{
    const bool stands = dialog.m_buildObjectID == kStands;
    showSpeaker(dialog, dialog.m_extra, stands ? kStandingScale : kWalkingScale, kCitizenDrop)
        ->play(stands ? "motion_dl/speak" : "motion_dl/walk");
    dialog.setText("Message", dialog.m_message);
}

void buildShopHint(gameDialog& dialog)
{
    buildCitizenTalk(dialog);
    if (auto* ok = dialog.part<engine::Button>("Button_dialog_ok")) {
        ok->setPictures("res/mission/btn_shortcut_shop.png", "res/mission/btn_shortcut_shop_on.png");
    }
}

int openShopAtHint(gameDialog& dialog)
{
    // Set before the call below, which takes the index as a category and resets it to -1. A value
    // of 2, for example, opens the factories' tab.
    mynetdata->shortcut_index = dialog.m_buildObjectID;
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->button_build_Action();
    }
    return SE_DECIDE;
}
