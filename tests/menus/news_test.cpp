/*
 * Checks the news window: the important notices at the start, the box of presents, and the web
 * page that shares the window with them. The tests compare the player's goods before and after a
 * present is taken, with server errors put in at chosen points, so that a present is neither lost
 * nor counted twice. The page has to give way to the presents and to a dialog above it.
 */
#include "menus/news.h"
#include "net/connection.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "tests/town_player.h"

namespace {

using standin::Fault;

class News : public TownPlayer
{
protected:
    // Without the usual entry, a test must enter the town itself, through open() or directly,
    // before it touches the menu.
    void SetUp() override {} // some look at the start itself
    void open()
    {
        enter();
        town().button_news_Action();
        ASSERT_TRUE(gameNotification::sharedGameNotification());
        settle();
    }
};

TEST_F(News, StartShowsTheImportantNoticesAndGoesOnAfterThem)
{
    ASSERT_TRUE(standin::enterTown(game, false));
    ASSERT_TRUE(game.until([] { return gameNotification::sharedGameNotification() != nullptr; }));
    settle();
    EXPECT_EQ(game.text("Title_text").text, "重要");
    const auto* page = game.find<engine::WebView>("webview");
    ASSERT_TRUE(page);
    EXPECT_TRUE(page->visible());
    EXPECT_NE(page->address().find("important"), std::string::npos);
    // The start sequence has to wait while the notices are open, so its step stays below the final
    // one until they are closed.
    game.frames(60);
    EXPECT_LT(mynetdata->popup_check, START_MODE_MAX);
    tap("Button_close");
    EXPECT_TRUE(game.until([] { return mynetdata->popup_check == START_MODE_MAX; }));
    EXPECT_FALSE(gameNotification::sharedGameNotification());
    EXPECT_FALSE(gameScene::sharedGameScene()->isChildLayer());
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(News, PresentIsReceivedOnce)
{
    // Set before the restart, so that the new game comes up in English.
    options.lang = "en";
    startAgain();
    open();
    tap("Button_present");
    ASSERT_EQ(present_list.size(), 1u);
    EXPECT_NE(screen().find("\"Welcome\""), std::string::npos);
    const int before = crystalAll();

    // A refused present must leave the crystals as they were and the present open to another try.
    game.server()->failNext("admin_present_unseal", {Fault::ErrorCode, 1010});
    tap("b0");
    tap("Button_dialog_ok");
    tap("Button_dialog_ok"); // of the error notice
    EXPECT_EQ(crystalAll(), before);

    tap("b0");
    EXPECT_EQ(text("Message_text"), present_list[0]->present_message_en);
    tap("Button_dialog_ok");
    EXPECT_EQ(crystalAll(), before + 10);
    // The present is received, but the fresh list fails to come. The old buttons must go, or the
    // same present could be tapped again.
    game.server()->failNext("admin_present_list", {Fault::ErrorCode, 1010});
    tap("Button_dialog_ok");
    tap("Button_dialog_ok"); // of the error notice
    EXPECT_FALSE(game.find("b0")) << "a button of the list before";
    tap("Button_present"); // asks again
    ASSERT_EQ(present_list.size(), 1u);
    // The new list still holds the present, now marked as received and with its button disabled.
    EXPECT_EQ(present_list[0]->flg_present_receive, 1);
    EXPECT_FALSE(game.find<engine::Button>("b0")->enabled());
    EXPECT_EQ(crystalAll(), before + 10);
}

TEST_F(News, ItemsOverTheLimitStayInTheBox)
{
    open();
    tap("Button_present");
    PRESENT_LIST& present = *present_list[0];
    present.present_type = "item";
    present.present_key = 1;
    present.present_volume = 5;
    // Brings the stock to 995. Five more would make 1000, one over the 999 that fit, so the game
    // declines by itself and sends nothing.
    searchItemVolumeAdd(1, 995 - searchItemVolume(1));
    game.server()->clearReceived();
    tap("b0");
    EXPECT_EQ(text("xxchild_Text_count"), "×5");
    tap("Button_dialog_ok");
    EXPECT_EQ(mynetdata->dialog_count, 2); // the notice above the window
    EXPECT_TRUE(game.server()->received().empty());
    tap("Button_dialog_ok");

    // From 994 the same five end exactly on the limit.
    searchItemVolumeSub(1, 1);
    tap("b0");
    tap("Button_dialog_ok");
    EXPECT_EQ(searchItemVolume(1), 999);
}

TEST_F(News, PageStaysHiddenUnderThePresentsAndUnderADialog)
{
    open();
    // Both taps go out without settling, so the page arrives when the presents are already shown
    // and must stay hidden.
    game.tap("Button_event");
    game.tap("Button_present"); // before the page has come
    settle();
    EXPECT_FALSE(game.find<engine::WebView>("webview")->visible());
    tap("Button_notice");
    auto* page = game.find<engine::WebView>("webview");
    ASSERT_TRUE(game.until([&] { return page->visible(); }));
    const auto dialog = gameDialog::create(DIALOG_NOTICE, "", "");
    dialog->showOn(gameScene::sharedGameScene(), 2000);
    game.frames(1);
    // Under the dialog the page must not take touches, and it gets them back in the frame after
    // the dialog has gone.
    EXPECT_FALSE(page->touchable());
    dialog->destroy();
    game.frames(1);
    EXPECT_TRUE(page->touchable());
}

} // namespace
