/*
 * Checks which state survives a restart, a long absence or the way out of the town, and which must
 * not. Marks on buttons are kept in settings such as new_message and new_present, so they are back
 * after kill() until the player opens what they point to. The harvest lives in the global
 * all_harvest and has to end with its town.
 */
#include "engine/settings.h"
#include "records/dialog_kinds.h"
#include "records/effect_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/notice.h"
#include "scene/town_widgets.h"
#include "tests/town_player.h"

namespace {

// What outlasts the town: marks that nobody has looked at, a night away, a harvest that was told.
class Marks : public TownPlayer
{
protected:
    static bool marked(const engine::Node* button) { return button->child("btn_new_shop")->visible(); }
};

TEST_F(Marks, StayOverARestartUntilThePlayerHasLooked)
{
    town().message_count_change(1);
    town().present_count_change(1);
    town().button_news_Action();
    kill();
    EXPECT_EQ(mynetdata->news_version, mynetdata->news) << "they were read";
    EXPECT_TRUE(marked(town().widgets->Button_Message));
    EXPECT_TRUE(marked(town().widgets->Button_Present));
    town().button_message_Action();
    EXPECT_EQ(engine::settings().getInt("new_message"), 0);
    // Looking at the messages clears their own mark and leaves that of the presents.
    EXPECT_EQ(engine::settings().getInt("new_present"), 1);
}

TEST_F(Marks, AFriendRequestMarksTheFriendsAlone)
{
    // Without a friend notification in the booked data the checks below would prove nothing.
    ASSERT_GT(std::ranges::count(booked().notifications, "friend", &standin::Notification::notice_code), 0);
    EXPECT_TRUE(marked(town().widgets->Button_Friend));
    EXPECT_FALSE(marked(town().widgets->Button_Event));
}

TEST_F(Marks, ANightAwayFromANoticeLeadsToANewLogin)
{
    constexpr double kNight = 10 * 3600;
    showNotice(&town(), Z_CARD, {.kind = DIALOG_NOTICE});
    game.frames(20);
    game.background();
    game.wait(kNight);
    game.foreground();
    game.frames(40);
    // The open notice holds the return to the title back; it begins once the notice is confirmed.
    EXPECT_EQ(mydata->title_return_pending, 0);
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    EXPECT_TRUE(game.until([] { return mydata->title_return_pending != 0; }, 10));
}

TEST_F(Marks, AHarvestIsToldInItsOwnTownOnly)
{
    all_harvest.active = true;
    standin::leaveTown(game);
    EXPECT_FALSE(all_harvest.active);
}

} // namespace
