#include "engine/settings.h"
#include "net/connection.h"
#include "popups_test.h"
#include "social/board.h"

namespace {

class Board : public PopupTest
{
protected:
    // board_key must be set before the board opens, since it decides whether the terms come first.
    void SetUp() override
    {
        PopupTest::SetUp();
        engine::settings().setBool("board_key", m_terms);
        openBoard();
    }
    void openBoard()
    {
        game.frames(10);
        gameScene::sharedGameScene()->button_message_Action();
        settle();
    }
    // The newline finishes the entry and does not become part of the text: the server is later
    // told "Thank you!" without it.
    void write(const char* button, const std::string& text)
    {
        tap(button);
        game.type(text + "\n");
        settle();
    }
    // Cuts off the label by its length in bytes and reads the number behind it. The label is not
    // checked, so the text has to begin with exactly these characters.
    int posts() { return stoiEX(game.text("Text_total").text.substr(std::string("総件数：").size())); }

    bool m_terms = false;
};

TEST_F(Board, PostsAreWrittenAnsweredAndDeleted)
{
    const int before = posts();
    ASSERT_GT(before, 0);
    tap("Button_write");
    tap("Button_dialog_ok"); // nothing written yet
    EXPECT_EQ(sent("bbs_write"), 0);
    write("Button_input", "Good morning!");
    tapTwice("Button_dialog_ok");
    EXPECT_EQ(sent("bbs_write"), 1);
    tap("Button_dialog_ok");
    EXPECT_EQ(posts(), before + 1);

    // The new post is now post0, so post1 is one that was there before. This is why the test needs
    // at least one post at the start.
    tap("post1");
    write("Button_input", "Thank you!");
    tap("Button_res");
    tapTwice("Button_ok");
    EXPECT_EQ(sent("bbs_rply"), 1);
    EXPECT_EQ(told("bbs_rply", "message"), "Thank you!");
    tap("Button_dialog_ok");

    tap("post0");
    EXPECT_EQ(game.text("Text_message").text, "Good morning!");
    tap("Button_del");
    tap("Button_cancel");
    EXPECT_EQ(sent("bbs_del"), 0);
    tap("Button_del");
    tapTwice("Button_ok");
    EXPECT_EQ(sent("bbs_del"), 1);
    // One post written and one deleted gives the old total; the answer does not count as a post of
    // its own.
    EXPECT_EQ(posts(), before);
    tap("Button_dialog_close");
    EXPECT_FALSE(gameBoard::sharedInstance());
    EXPECT_FALSE(gameScene::sharedGameScene()->isChildLayer());
}

TEST_F(Board, ShowsTwentyPostsAPageAndNinePages)
{
    // Pages hold 20 posts and end at 9, so 500 posts show 9 pages and not 25. Ids start at 0 and
    // those up to 5 are seen: of 20 posts, ids 6 to 19 are new, which makes 14.
    const struct
    {
        int posts;
        const char *pages, *news;
    } cases[] = {{0, "", "新着件数：0"},
                 {1, "1 / 1", "新着件数：0"},
                 {20, "1 / 1", "新着件数：14"},
                 {21, "1 / 2", "新着件数：15"},
                 {500, "1 / 9", "新着件数：494"}};
    gameBoard* board = gameBoard::sharedInstance();
    for (const auto& [count, pages, news] : cases) {
        // Set again for each case, because showing a list moves the mark on to its newest post.
        engine::settings().setDouble("bbs_id", 5); // seen so far
        board->setServerEnd(SERVER_END_RELOAD);    // empties the board
        for (int i = 0; i < count; ++i) {
            board->setBoardList({.list_index = i, .bbs_id = i, .disp_user_id = "20000002"});
        }
        board->setServerEnd(SERVER_END_LIST);
        EXPECT_EQ(game.text("Text_num").text, pages);
        EXPECT_EQ(text("Text_new"), news);
        EXPECT_EQ(game.find("Text_alert")->visible(), count == 0);
        settle();
    }
}

TEST_F(Board, AFailedListClosesAgain)
{
    // SetUp has already opened the board with a good list, so it is closed first and the refusal
    // meets a fresh one.
    tap("Button_dialog_close");
    game.server()->failNext("bbs_getlist", {Fault::ErrorCode, 1010});
    openBoard();
    tap("Button_dialog_ok");
    EXPECT_TRUE(game.find("Text_alert")->visible());
    EXPECT_EQ(posts(), 0);
    tap("Button_dialog_close");
    EXPECT_FALSE(gameBoard::sharedInstance());
}

// Posts are numbered over all boards: somebody else's must not make the own ones old.
TEST_F(Board, OnlyTheOwnOneKnowsWhatWasRead)
{
    engine::settings().setDouble("bbs_id", 1);
    connection line(0, gameBoard::sharedInstance());
    line.bbs_getlistother(other.disp_user_id);
    settle();
    EXPECT_EQ(engine::settings().getDouble("bbs_id"), 1);
    line.bbs_getlist();
    settle();
    EXPECT_GT(engine::settings().getDouble("bbs_id"), 1);
}

class BoardTerms : public Board
{
protected:
    // Set in the constructor because SetUp, which runs afterwards, already stores the value and
    // opens the board.
    BoardTerms() { m_terms = true; }
};

TEST_F(BoardTerms, MustBeAgreedTo)
{
    EXPECT_FALSE(game.tap("Button_dialog_ok")); // the box is not ticked
    tap("Button_dialog_cancel");
    EXPECT_FALSE(gameBoard::sharedInstance());
    EXPECT_EQ(sent("bbs_getlist"), 0);
    openBoard();
    tap("CheckBox_");
    tap("Button_dialog_ok");
    EXPECT_GT(posts(), 0);
    // Agreement is saved as false. The default of true makes the check fail as well if the key was
    // not stored at all.
    EXPECT_FALSE(engine::settings().getBool("board_key", true));
}

} // namespace
