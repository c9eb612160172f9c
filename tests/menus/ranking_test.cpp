#include "menus/ranking.h"
#include "records/list_records.h"
#include "records/scene_data.h"
#include "tests/town_player.h"

namespace {

class Rankings : public TownPlayer
{
protected:
    void SetUp() override
    {
        enter();
        town().button_ranking_Action();
        ASSERT_TRUE(window());
        // The fatal check keeps the test body from running when no list has come.
        ASSERT_TRUE(game.until([&] { return game.find("visit0") != nullptr; }));
        settle();
    }
    gameRanking* window() { return gameRanking::sharedInstance(); }
};

TEST_F(Rankings, EachTabShowsItsList)
{
    for (const char* tab : {"Tab_event", "Tab_good", "Tab_friend", "Tab_easy"}) {
        // Empties the record so that only requests caused by this tab can satisfy the check below.
        game.server()->clearReceived();
        tap(tab);
        EXPECT_FALSE(game.server()->received().empty()) << tab;
        EXPECT_TRUE(game.find("visit0")) << tab;
    }
    tap("Button_dialog_close");
    EXPECT_FALSE(window());
    EXPECT_FALSE(gameScene::sharedGameScene()->isChildLayer());
}

TEST_F(Rankings, ARefusedListIsNotThatOfTheTabBeforeAndIsAskedForAgain)
{
    game.server()->failNext("good_ranking", {standin::Fault::ErrorCode, 1010});
    // The delay leaves a moment in which the new list is asked for but not there, when rows of the
    // old tab would be wrong.
    game.delayAnswer("good_ranking", 3);
    press("Tab_good");
    EXPECT_FALSE(game.find("visit0")) << "while it is awaited";
    settle();
    tap("Button_dialog_ok");
    EXPECT_FALSE(game.find("visit0"));
    EXPECT_TRUE(text("point_ranking").ends_with("RANKING:-")) << text("point_ranking");
    // Pressing the tab that is already chosen must ask again, because its list was refused.
    tap("Tab_good");
    EXPECT_TRUE(game.find("visit0"));
}

TEST_F(Rankings, OwnPlace)
{
    // Rank 0 means no place and gives a dash, 5000 is the last rank told as a number, and 5001 is
    // already outside.
    const struct
    {
        int rank;
        const char* text;
    } cases[] = {{0, "Point:1,234  RANKING:-"},
                 {5000, "Point:1,234  RANKING:5,000"},
                 {5001, "Point:1,234  RANKING:ランク外"}};
    for (const auto& [rank, text] : cases) {
        window()->setRankPoint(rank, 1234);
        EXPECT_EQ(game.text("point_ranking").text, text);
    }
}

TEST_F(Rankings, PagesOfTenRows)
{
    // 21 rows at ten a page make pages of 10, 10 and 1. The last row has index 100 + 20, hence
    // visit120 on page 3.
    std::vector<StRankingInfo> friends(21);
    for (int row = 0; row < 21; ++row) {
        friends[std::size_t(row)].list_index = 100 + row;
        friends[std::size_t(row)].disp_user_id = "p" + std::to_string(row);
    }
    // Three different numbers, so that their order in the screen's text proves gold before silver
    // before bronze.
    friends[0].gold_count = 71;
    friends[0].silver_count = 72;
    friends[0].bronze_count = 73;
    window()->setRankings(friends, friends);
    tap("Button_friend");
    const std::string tree = screen();
    EXPECT_LT(tree.find("\"71\""), tree.find("\"72\""));
    EXPECT_LT(tree.find("\"72\""), tree.find("\"73\""));
    EXPECT_EQ(game.text("Text_num").text, "1 / 3");
    EXPECT_FALSE(game.find("Button_left")->visible());
    tap("Turn_right");
    EXPECT_TRUE(game.find("Button_left")->visible());
    tap("Turn_right");
    EXPECT_EQ(game.text("Text_num").text, "3 / 3");
    EXPECT_FALSE(game.find("Button_right")->visible());
    EXPECT_TRUE(game.find("visit120"));
    // The other list must begin at its first page, although this one was left at the third.
    tap("Button_world");
    EXPECT_EQ(game.text("Text_num").text.substr(0, 1), "1");
}

TEST_F(Rankings, TenQuickTapsTurnTenPages)
{
    for (int quick = 0; quick < 10; ++quick) {
        EXPECT_TRUE(game.tap("Turn_right"));
        game.frames(3);
    }
    // Page 1 and ten turns make 11; a tap lost while a page still turns would leave a lower
    // number.
    EXPECT_TRUE(text("Text_num").starts_with("11 / ")) << text("Text_num");
}

TEST_F(Rankings, VisitOpensTheOtherTown)
{
    EXPECT_TRUE(game.tap("visit0"));
    arrive(true);
    game.frames(30);
    EXPECT_FALSE(window());
    town().button_profile_Action();
    ASSERT_TRUE(game.until([this] { return game.find("xxchild_Text_friend") != nullptr; }));
    EXPECT_EQ(text("xxchild_Text_friend"), "20 / 66人") << "of his level";
}

} // namespace
