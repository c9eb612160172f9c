/*
 * Checks that a rank reached in play is celebrated once, after the server has counted it, and that
 * counts survive refused answers, late answers and a killed game. The tests add to an award's
 * count, let frames pass until the server has answered, and then read the popup, the award list or
 * what the server has booked. A last test, apart from the town, covers how a reward's name and
 * count are joined.
 */
#include "menus/awards.h"
#include "missions/request_progress.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/award_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "tests/town_player.h"

#include <algorithm>
#include <utility>

namespace {

class Awards : public TownPlayer
{
protected:
    void settle() override
    {
        game.frames(3);
        game.settle();
        game.frames(30); // each award has had its turn
    }
    // Expects the popup to be open already. The first OK turns it from the rank to the reward, the
    // second leaves it, so that the next rank can have its turn. A failed ASSERT here ends this
    // helper but not the test that called it.
    void expectCelebration(const std::string& rank)
    {
        // Names the rank in failure messages, since several calls share these lines.
        SCOPED_TRACE(rank);
        ASSERT_TRUE(popup_flg);
        EXPECT_NE(game.text("clap_text").text.find(rank), std::string::npos) << game.text("clap_text").text;
        tap("Button_ok"); // on to the reward
        EXPECT_NE(game.text("clap_text").text.find("プレゼントBOX"), std::string::npos);
        EXPECT_TRUE(popup_flg);
        tap("Button_ok");
    }
};

TEST_F(Awards, EachRankIsCelebratedOnceAndListed)
{
    EXPECT_FALSE(popup_flg) << "what was reached before the login was celebrated before it";
    // Two gifts are short of a first rank, so they show up in the list later but bring no popup.
    game_cont->award_add(AWARD_GIFTS, 2);
    game_cont->award_add(AWARD_CONVERTED, 50); // all three at once
    game_cont->user_get();                     // as on the way home from a visit
    game.settle();
    settle();
    // Ranks reached in one step are queued from the lowest up, one popup after the other.
    for (const char* rank : {"ブロンズ", "シルバー", "ゴールド"}) {
        expectCelebration(rank);
    }
    EXPECT_FALSE(popup_flg);
    EXPECT_EQ(mynetdata->dialog_count, 0);

    tap("Button_ScreenShot");
    ASSERT_TRUE(awardMain::sharedInstance());
    EXPECT_NE(screen().find("あなたはクリスタル職人になりました。"), std::string::npos);
    EXPECT_NE(screen().find("\"2 / "), std::string::npos) << "gifts, on the way to the first rank";
    game.tap("Button_dialog_close");
    game.tap("Button_dialog_close");
    settle();
    EXPECT_FALSE(awardMain::sharedInstance());
    EXPECT_EQ(mynetdata->dialog_count, 0);
    EXPECT_TRUE(gameScene::sharedGameScene()->takesMenuTap());

    kill();
    settle();
    EXPECT_FALSE(popup_flg) << "nor again after the next login";
}

// The celebration hangs on the server's answer and not on the count kept in the game, so a refused
// report brings an error notice and no popup.
TEST_F(Awards, AreCelebratedOnceTheServerHasCounted)
{
    game.server()->failNext("award_clear", {standin::Fault::ErrorCode, 1010});
    game_cont->award_add(AWARD_CONVERTED, 5);
    settle();
    tap("Button_dialog_ok");
    settle();
    EXPECT_FALSE(popup_flg) << "there is no prize";
    game.delayAnswer("award_clear", 3);
    game_cont->award_add(AWARD_CONVERTED, 1);
    // The answer is still held back during these frames; the popup may come once it has arrived.
    game.frames(60);
    EXPECT_FALSE(popup_flg);
    settle();
    expectCelebration("ブロンズ");

    game.server()->failNext("award_clear", {standin::Fault::ErrorCode, 1010});
    game_cont->award_add(AWARD_CONVERTED, 10);
    settle();
    tap("Button_dialog_ok");
    tap("Button_ScreenShot");
    // The refused rank is still listed as a goal to reach.
    EXPECT_NE(screen().find("クリスタルを10個合成"), std::string::npos) << "no medal either";
}

TEST_F(Awards, CountAlsoWhatAKilledGameHadNoTimeToReport)
{
    constexpr int kCoins = 1; // a citizen's request, which counts alike
    MASTER_MISSION& request = *missionWithId(kCoins);
    request.status = MISSION_RUNNING;
    startMission(request);
    settle();

    // Nothing runs between these two calls and the kill, so there is no frame in which they could
    // be reported. The next start has to send them.
    town().checkMissionAction(request.clear_action_id, request.clear_action_key, 1);
    game_cont->award_add(AWARD_COINS, 3);
    kill();
    game.frames(40);
    settle();
    const standin::Player player = booked();
    const auto coins = std::ranges::find(player.award, int(AWARD_COINS), &standin::Award::award_id);
    // Guards the dereference below, as the award is missing if nothing was reported.
    ASSERT_NE(coins, player.award.end());
    // The exact count also shows that the report was not booked twice.
    EXPECT_EQ(coins->award_step, 3);
    EXPECT_EQ(std::ranges::find(player.mission, kCoins, &standin::Mission::mission_id)->progress_value, 1);
}

// 1000 is grouped as "1,000" in both languages, but just the English text has a space before the
// "×".
TEST(PresentText, SetsTheCountApartInEnglishOnly)
{
    standin::Driver game{{.http = std::make_shared<standin::ScriptedHttp>()}};
    for (const auto& [language, text] : {std::pair(1, "Coins ×1,000"), std::pair(0, "コイン×1,000")}) {
        gLocalizedString.initLocalizedString(language);
        EXPECT_EQ(nameAndCount({"coin", 0, 1000}), text);
    }
}

} // namespace
