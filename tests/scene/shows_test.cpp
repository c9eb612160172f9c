/*
 * Checks that shows asked for with beginShow wait for one another and for whatever else holds the
 * town: an edit, an open dialog or a visit to a friend. Progress is read from mydata->scene_mode,
 * frame by frame. Every test ends in expectFreeTown, which wants play mode back, the show block
 * lifted and a menu that takes a tap.
 */
#include "editor/edit.h"
#include "missions/raids_and_orders.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/shows.h"
#include "scene/touch_gate.h"
#include "tests/town_player.h"

namespace {

class Shows : public TownPlayer
{
protected:
    auto inMode(SceneMode mode)
    {
        return [mode] { return mydata->scene_mode == mode; };
    }
    void readPage()
    {
        ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }));
        game.frames(20);
        for (const char* button : {"Button_shortcut", "Button_close"}) { // to the orders, and away
            press(button);
        }
    }
    void expectFreeTown()
    {
        game.frames(12);
        EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
        EXPECT_TRUE(town().isFreeOf(BLOCK_SHOW));
        EXPECT_TRUE(game.tap("Button_Menu"));
    }
};

// A worker arrives while a raid begins: the answer must not end the wrong show.
TEST_F(Shows, ComeOneAfterTheOther)
{
    mynetdata->area_step = 0;
    beginShow(SCENE_ORDER_START);
    beginShow(SCENE_SITE_EFFECT);
    game.frames(5);
    // Five frames on, the first show still holds the mode, so the second was put in line and did
    // not replace it.
    EXPECT_EQ(mydata->scene_mode, SCENE_ORDER_START);
    EXPECT_FALSE(game.tap("Button_Menu"));
    readPage();
    ASSERT_TRUE(game.until(inMode(SCENE_SITE_EFFECT), 2));
    ASSERT_TRUE(game.until(inMode(SCENE_PLAY), 2));
    game.frames(5);
    while (game.tap("Button_dialog_ok")) { // how the site stands
        game.frames(15);
    }
    expectFreeTown();
}

TEST_F(Shows, WaitForTheEndOfAnEdit)
{
    town().button_design_Action();
    ASSERT_TRUE(game.until(inMode(SCENE_DESIGN), 2));
    beginShow(SCENE_ORDER_START);
    game.frames(10);
    EXPECT_EQ(mydata->scene_mode, SCENE_DESIGN);
    endEdit(town(), SCENE_PLAY);
    readPage();
    expectFreeTown();
}

TEST_F(Shows, ThatBringNewsAreSeenAfterAVisit)
{
    mynetdata->area_step = 0;
    const auto notice = gameDialog::create(DIALOG_NOTICE, "", "");
    notice->showOn(&town(), Z_FRONT);
    beginShow(SCENE_SITE_EFFECT);
    beginShow(SCENE_ORDER_START);
    // Neither show may begin while the notice is open. No frame runs between its end and the
    // visit, so both are still waiting when the player leaves and must not start in the friend's
    // town.
    notice->destroy(); // it led to the friends
    visit("20000001");
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
    goHome();
    readPage();
    expectFreeTown();
}

TEST_F(Shows, OfARaidThatIsOverMeanwhileLeadToItsPage)
{
    beginShow(SCENE_RAID_LEAVE);
    ASSERT_TRUE(game.until([] { return gameMissionDialog::sharedGameMissionDialog() != nullptr; }, 5));
    game.frames(20);
    EXPECT_TRUE(game.tap("Button_decide"));
    expectFreeTown();
}

TEST_F(Shows, LeaveNothingBehindWhenTheyAreCutShort)
{
    beginShow(SCENE_ORDER_START);
    game.frames(10);
    // The mode changes behind the show's back, so its block has to go although the show never
    // reached its own end.
    mydata->scene_mode = SCENE_PLAY; // by whatever way
    expectFreeTown();
}

} // namespace
