/*
 * Works through the options window by tapping its buttons, and compares the game's own flags with
 * the requests that reach the server. Switches have to follow the player's answer to a question
 * and go back when the server refuses, without disturbing the others. The remaining tests cover
 * blocked players, the help and tips pages, and the screenshot, after which the town must be in
 * play again.
 */
#include "menus/options.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "tests/town_player.h"

// The options as a player uses them, with the game server behind.

namespace {

class Options : public TownPlayer
{
protected:
    void SetUp() override
    {
        enter();
        town().button_option_Action();
        ASSERT_TRUE(gameOption::sharedGameOption());
        settle();
    }
    // Later requests overwrite earlier ones, so the latest to this api wins. If there was none the
    // map is empty, which the tests use as a sign that nothing was sent.
    std::map<std::string, std::string> last(const std::string& api)
    {
        std::map<std::string, std::string> members;
        for (const standin::Received& request : game.server()->received()) {
            if (request.api == api) {
                members = request.members;
            }
        }
        return members;
    }
};

TEST_F(Options, SwitchesReachTheServer)
{
    tap("Button_sound");
    EXPECT_FALSE(mynetdata->sound_use);
    auto sent = last("user_option");
    // One button switches music and effects together, so both values sent must agree.
    EXPECT_EQ(sent["bgm"], sent["se"]);
    // Kept for comparison, as the next request should carry a different value.
    const std::string board = sent["bbs_friend"];

    tap("Button_bbs");
    tap("Button_dialog_cancel");
    EXPECT_FALSE(mynetdata->flg_bbs_write_friend_only) << "the player said no";
    tap("Button_bbs");
    tap("Button_dialog_ok");
    EXPECT_TRUE(mynetdata->flg_bbs_write_friend_only);
    EXPECT_NE(last("user_option")["bbs_friend"], board);

    // The button asks the opposite question the second time. The first pass sets the exclusion and
    // the second lifts it, so the switch ends where it began.
    for (const char* asked : {"除外されるように設定します。", "解除します。"}) {
        tap("Button_free");
        EXPECT_NE(text("Message_text").find(asked), std::string::npos) << text("Message_text");
        tap("Button_dialog_ok");
    }

    tap("Button_close");
    EXPECT_FALSE(gameOption::sharedGameOption());
    EXPECT_FALSE(gameScene::sharedGameScene()->isChildLayer());
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

TEST_F(Options, ARefusedSwitchGoesBackAndTheOthersStay)
{
    // An answer with an empty body counts as agreement, so this switch must hold.
    game.server()->failNext("user_option", {standin::Fault::EmptyBody}); // agreed, without a word
    tap("Button_free");
    tap("Button_dialog_ok");
    game.server()->clearReceived();
    // The refusal has to undo just the switch it belongs to: the friend flag goes back while the
    // free search flag set above stays.
    game.server()->failNext("user_option", {standin::Fault::ErrorCode, 1010});
    tap("Button_bbs");
    tap("Button_dialog_ok");
    tap("Button_dialog_ok"); // refused
    EXPECT_FALSE(mynetdata->flg_bbs_write_friend_only);
    EXPECT_TRUE(mynetdata->flg_free_search);
    // Counted from the clearing above: the refused request alone, with none sent to take it back.
    EXPECT_EQ(sent("user_option"), 1);
}

TEST_F(Options, PlayersAreBlockedOnceAndReleased)
{
    const std::string code = "20000001";
    // The player with this code is a friend, so blocking lowers the count by one and releasing
    // restores it.
    const int friends = shown_town.friend_count;
    // A failed list must read differently from an empty one; opening the page again asks anew.
    game.server()->failNext("nglist", {standin::Fault::ErrorCode, 1010});
    tap("Button_ng");
    tap("Button_dialog_ok");
    EXPECT_EQ(game.text("Text_NGlist").text, "取得に失敗しました。");
    tap("Button_close");
    tap("Button_ng");
    EXPECT_EQ(game.text("Text_NGlist").text, "現在、NGユーザーは設定されていません。");
    EXPECT_TRUE(shows("Text_NGlist"));
    tap("Button_NGset"); // nothing typed
    EXPECT_TRUE(last("nglist_set").empty());

    tap("editBox");
    game.type(code);
    tap("Button_NGset");
    EXPECT_EQ(game.find<engine::ScrollView>("ScrollView_NGlist")->inner().children().size(), 1u);
    EXPECT_EQ(shown_town.friend_count, friends - 1);
    EXPECT_FALSE(shows("Text_NGlist"));

    game.server()->clearReceived();
    // The game knows from its list that this player is blocked and shows a notice without asking
    // the server.
    tap("Button_NGset"); // the same player again
    EXPECT_TRUE(last("nglist_set").empty());
    tap("Button_dialog_ok");

    // Releases the player through the first row, after which the text for an empty list returns.
    tap("ScrollView_NGlist/#0/#0");
    EXPECT_TRUE(shows("Text_NGlist"));
    EXPECT_EQ(shown_town.friend_count, friends);
    tap("Button_close"); // back to the options
    EXPECT_TRUE(gameOption::sharedGameOption());
    EXPECT_TRUE(shows("ScrollView_option"));
}

// A help entry unfolds within the list, so the inner height grows on the first tap and returns to
// the old value on the second. A tip opens a dialog and leaves its list behind it.
TEST_F(Options, HelpOpensInPlaceAndTipsInADialog)
{
    tap("Button_help");
    const auto height = [&] { return game.find<engine::ScrollView>("ScrollView_help")->innerSize().height; };
    const float closed = height();
    tap("ScrollView_help/#1/#1");
    EXPECT_GT(height(), closed);
    tap("ScrollView_help/#1/#1");
    EXPECT_EQ(height(), closed);

    tap("Button_tips");
    tap("ScrollView_tips/#0");
    EXPECT_TRUE(game.find("tenma"));
    tap("Button_dialog_ok");
    EXPECT_TRUE(shows("ScrollView_tips"));
}

TEST_F(Options, ScreenshotShowsTheTownAlone)
{
    // Scrolls the list so that the screenshot button comes into reach.
    game.drag(300, 200, 300, 420, 10);
    game.frames(30);
    tap("Button_ss");
    EXPECT_FALSE(gameOption::sharedGameOption());
    tap("Button_dialog_ok");
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

TEST_F(Options, TheTownPlaysOnAfterACancelledScreenshot)
{
    // A question that was answered with no comes first, so that the screenshot's own cancel is
    // tested after another dialog has been cancelled.
    tap("Button_bbs");
    tap("Button_dialog_cancel");
    game.drag(400, 100, 400, 460, 5); // it stands at the list's end
    settle();
    tap("Button_ss");
    tap("Button_dialog_cancel");
    EXPECT_EQ(mydata->scene_mode, SCENE_PLAY);
}

} // namespace
