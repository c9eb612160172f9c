/*
 * Checks which reminders the game asks the phone to show when it goes to the background. The
 * fixture brings the shared player, event and raid records to a known state, and its helpers add
 * events and table rows. shown() sends the game to the background, turns the recorded requests
 * into one line of text and brings the game back, so a test can change the state and ask again.
 */
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "standin/desktop/driver.h"
#include "start/launch.h"
#include "start/login.h"

#include <gtest/gtest.h>

namespace {

// The clock stands at 2016-12-01 12:00.
class Reminders : public testing::Test
{
protected:
    Reminders()
    {
        m_title = gameLogin::createScene();
        mynetdata->tutorial_num = TUTORIAL_MAX;
        mynetdata->stamina = 30;
        mynetdata->max_stamina = 80;
        // 50 points are missing at 300 seconds each: 50 * 300 = 15000, the delay the tests expect
        // under tag 0.
        mynetdata->recovery_stamina_second = 300;
        mydata->reset();
        mydata->frame_step = 200;
        event_data.clear();
        master_raid.clear();
    }
    // These records are global and outlive the fixture, so what a test added is removed here.
    ~Reminders() override
    {
        event_data.clear();
        master_raid.clear();
        mydata->reset();
    }
    void event(const char* start, const char* end)
    {
        auto& event = event_data.emplace_back(std::make_unique<EVENT_DATA>());
        event->event_start_at = start;
        event->event_end_at = end;
    }
    void row(int id, int seconds, const char* end = "2037-12-31 23:59:59")
    {
        // The first row turns the entry into an array, later ones are appended; get<array>() must
        // not be used on a value of another type.
        picojson::value& table = master_data["master_local_communication"];
        if (!table.is<picojson::array>()) {
            table = picojson::value(picojson::array());
        }
        table.get<picojson::array>().emplace_back(picojson::object{
            {"text_id", picojson::value(double(id))},
            {"text_time", picojson::value(double(seconds))},
            {"text_start_at", picojson::value("2016-01-01 00:00:00")},
            {"text_end_at", picojson::value(end)},
            {"text_detail", picojson::value("t")},
            {"text_detail_en", picojson::value("in English")},
        });
    }
    // "tag:seconds" of each reminder, in order
    std::string shown()
    {
        // Keeps the requests of an earlier pass out. Those of this pass stay recorded afterwards,
        // so a test can still look at their texts.
        game.phone().clearCalls();
        game.background();
        std::string text;
        for (const auto& call : game.phone().calls("showLocalNotification")) {
            // The arguments are text, seconds, tag. Each entry ends with a space, and so do the
            // expected texts.
            text += std::to_string(std::get<int>(call.arguments[2])) + ":" +
                    std::to_string(std::get<int>(call.arguments[1])) + " ";
        }
        game.foreground();
        return text;
    }

    // Declared before m_title: members are destroyed in reverse, so the scene reference is given
    // up while the driver still exists.
    standin::Driver game{{.http = std::make_shared<standin::ScriptedHttp>()}};
    engine::Ref<engine::Scene> m_title;
};

TEST_F(Reminders, BuiltInOnesWithoutATable)
{
    EXPECT_EQ(shown(), "0:15000 3:86400 ");
    // Stamina at its maximum has nothing to recover, so only the reminder after one day (86400
    // seconds) is left.
    mynetdata->stamina = 80;
    EXPECT_EQ(shown(), "3:86400 ");
    mynetdata->tutorial_num = 5;
    EXPECT_EQ(shown(), "");
    // Put back, so that the push flag alone explains the next empty result.
    mynetdata->tutorial_num = TUTORIAL_MAX;
    mynetdata->flg_push = false;
    EXPECT_EQ(shown(), "");
}

TEST_F(Reminders, EventsComeAtTheFirstWholeHourInside)
{
    struct Case
    {
        const char *start, *end, *shown;
    };
    // Full stamina keeps tag 0 out of the results.
    mynetdata->stamina = 80;
    // With a table in place the built-in one-day reminder no longer shows up. Row 2 turns on event
    // reminders, under tag 1.
    row(2, 1);
    // Counted from 12:00. A running event is announced at 13:00, 3600 seconds away; one that ends
    // at 12:30 contains no further whole hour; one that starts at 14:30 is announced at 15:00, 3 *
    // 3600 = 10800.
    for (Case c : {Case{"2016-12-01 00:00:00", "2016-12-01 17:30:00", "1:3600 "},
                   {"2016-12-01 00:00:00", "2016-12-01 12:30:00", ""},
                   {"2016-12-01 14:30:00", "2016-12-02 14:30:00", "1:10800 "}}) {
        event_data.clear();
        event(c.start, c.end);
        EXPECT_EQ(shown(), c.shown) << c.start;
    }
    // The event left over from the last case, which has just given a reminder, so its state alone
    // makes the difference.
    event_data.front()->event_state = EVENT_READY;
    EXPECT_EQ(shown(), "") << "the player has seen it";
}

TEST_F(Reminders, TheTableDecidesWhatAndWhen)
{
    row(1, 1);
    row(3, 60);
    row(4, 0);
    row(5, 70);
    row(12, 80);
    row(6, 90, "2016-11-30 00:00:00");
    // The tag is text_id minus one: 5 gives 4 and 12 gives 11. Row 1 uses the stamina delay, not
    // its own second. Row 3 waits for a raid, row 4 has zero seconds and row 6 has ended.
    EXPECT_EQ(shown(), "0:15000 4:70 11:80 ");
    mynetdata->active_raid_id = 3;
    auto& raid = master_raid.emplace_back(std::make_unique<MASTER_RAID>());
    raid->raid_id = 3;
    raid->raid_status = RAID_RUNNING;
    // The player's active raid is now found running, so row 3 adds 2:60.
    EXPECT_EQ(shown(), "0:15000 2:60 4:70 11:80 ");

    gLocalizedString.initLocalizedString(1);
    shown();
    EXPECT_EQ(std::get<std::string>(game.phone().calls("showLocalNotification").front().arguments[0]),
              "in English");
    // The language is global and would carry over into what follows.
    gLocalizedString.initLocalizedString(0);

    // Broken from the second row on: what the first one gave stays.
    master_data["master_local_communication"].get<picojson::array>()[1] = picojson::value("x");
    // The first row gave 0:15000 before the text in second place stopped the reading. The built-in
    // reminders then follow in full, so stamina appears twice.
    EXPECT_EQ(shown(), "0:15000 0:15000 2:60 3:86400 ");
}

} // namespace
