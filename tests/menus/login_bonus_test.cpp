/*
 * Follows the login calendar on its last day, from its opening through the reward to the news that
 * come after it. The test first changes the master data and the day count, then sets the start
 * step that opens the calendar; the order matters because the calendar is built from both.
 */
#include "engine/settings.h"
#include "menus/login_bonus.h"
#include "menus/news.h"
#include "records/master_data.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "tests/town_player.h"

namespace {

using LoginBonus = TownPlayer;

TEST_F(LoginBonus, CalendarClosesAfterTodaysRewardWasSeen)
{
    for (picojson::value& bonus : getMasterArray("master_login_bonus")) {
        if (columnInt(bonus, "month") == 11) { // others bring less
            // A volume put in by the test, so that "×77" further down can be traced to this
            // month's row.
            bonus.get<picojson::object>()["bonus_volume"] = picojson::value(77.0);
        }
    }
    const int dialogs = mynetdata->dialog_count;
    engine::settings().setInt("login_bonus_count", 25); // the last day
    mynetdata->popup_check = START_BONUS;
    game.frames(1);
    // A weak reference, which turns false once the calendar is gone instead of keeping it alive.
    engine::Weak<gameLoginBonus> calendar;
    for (const auto& child : town().children()) {
        if (auto* shown = dynamic_cast<gameLoginBonus*>(child.get())) {
            calendar = engine::Weak(shown);
        }
    }
    ASSERT_TRUE(calendar);
    EXPECT_EQ(mynetdata->dialog_count, dialogs + 1);
    game.frames(50);
    // Closing before the reward was shown must leave the calendar in place.
    calendar->close_scene();
    EXPECT_TRUE(calendar) << "today's reward comes first";
    game.frames(15);
    EXPECT_EQ(game.text("Title_text").text.substr(0, 2), "11");
    EXPECT_NE(game.text("Text_7").text.find("×77"), std::string::npos) << game.text("Text_7").text;
    EXPECT_TRUE(game.tap("Button_dialog_ok"));
    game.frames(20);
    EXPECT_TRUE(game.tap("Button_dialog_close"));
    EXPECT_FALSE(calendar);
    EXPECT_TRUE(game.until([] { return gameNotification::sharedGameNotification() != nullptr; }));
    // The calendar has given its place back, so the count is one above the start and not two.
    EXPECT_EQ(mynetdata->dialog_count, dialogs + 1) << "the news come next, alone";
    EXPECT_EQ(mydata->login_bonus_open, 0);
}

} // namespace
