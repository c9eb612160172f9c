/*
 * Fills the dialogs that celebrate something and carries out what follows once the player has read
 * them. The variants with a second button or a picture start from the plain celebration and add to
 * it. The functions for the answer move shared session and scene state on, so that waiting events
 * and checks can continue, and return the sound to play.
 */
#include "dialogs/kinds.h"
#include "engine/director.h"
#include "menus/options.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"

#include <algorithm>

namespace {

constexpr engine::Color kPink{233, 37, 164, 255};
constexpr float kButtonsApart = 150; // each from the middle
constexpr float kOnSaleWidth = 180;
constexpr int kCheckFrames = 60;
constexpr int kPause = 5; // frames

} // namespace

void buildCelebration(gameDialog& dialog)
{
    if (engine::Text* text = dialog.setText("Message_text", dialog.m_message)) {
        text->setTextColor(kPink);
    }
    dialog.show("Button_dialog_ok_sub", false);
    dialog.twinkle();
    dialog.confetti();
}

void buildCelebrationWithPage(gameDialog& dialog)
{
    buildCelebration(dialog);
    auto* page = dialog.setButton("Button_dialog_ok_sub", [&dialog](engine::Widget* sender) {
        // The second button answers as cancel, which lets it be told apart from OK.
        dialog.button_dialog_cancel_Action(sender);
    });
    auto* ok = dialog.part<engine::Button>("Button_dialog_ok");
    // The plain celebration has already hidden the second button, so if either is missing OK stays
    // alone in its place.
    if (!page || !ok) {
        return;
    }
    float middle = engine::director().visibleSize().width / 2;
    ok->setPosition(middle - kButtonsApart, ok->y());
    page->setPosition(middle + kButtonsApart, page->y());
    page->setVisible(true);
    if (dialog.m_type == DIALOG_ORDERS_COMPLETE) {
        page->setPictures("res/production/btn_awarddetail.png", "res/production/btn_awarddetail_on.png");
    }
}

void buildOnSale(gameDialog& dialog)
{
    buildCelebration(dialog);
    dialog.setObjectPicture(dialog.m_buildObjectID, 1, 1, kOnSaleWidth);
}

// Raids and orders begin a moment later.
int featureRead(gameDialog&)
{
    // Counts one celebration as read and stops at zero, so a surplus call cannot make the count
    // negative.
    mynetdata->celebration_pending = std::max(mynetdata->celebration_pending - 1, 0);
    mydata->mission_wait = kPause;
    return SE_DECIDE;
}

int milestoneRead(gameDialog&)
{
    // Only the milestone state moves on; any other state is left as it is.
    if (mynetdata->event_chara_state == EVENT_CHARA_MILESTONE) {
        mynetdata->event_chara_state = EVENT_CHARA_UPGRADE;
    }
    return SE_DECIDE;
}

// The counter jumps so that what is done every 60 frames comes next.
int tutorialCleared(gameDialog&)
{
    // Ends two short of the next multiple of 60: from 130 it goes to (2 + 1) * 60 - 2 = 178.
    mydata->frame_step = (mydata->frame_step / kCheckFrames + 1) * kCheckFrames - 2;
    if (gameScene* town = gameScene::sharedGameScene(); town && game_cont) {
        town->tutorial_check(true);
        game_cont->notification_get_check();
        gameOption::saveOption();
        town->mission_count_change(1);
    }
    return SE_DECIDE;
}
