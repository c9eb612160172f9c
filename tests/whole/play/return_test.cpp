/*
 * Plays a town through about an hour of game time, collecting coins as they appear, then starts
 * the program again on the same folder at three later dates and checks that nothing earned is
 * missing. Progress is taken from the player record that booked() returns, not from the screen.
 * Each evening goes from begin() through collecting to leaveTown(), and the next one builds on
 * what that left behind.
 */
#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/session.h"
#include "scene/touch_gate.h"
#include "tests/town_player.h"

namespace {

// One player and his evenings: each is a run of the program on the same folder.
class Return : public TownPlayer
{
protected:
    Return() : TownPlayer({.drawnEach = 300, .lang = "en", .everyMonth = true}) {}
    void SetUp() override {}
    void begin(const std::string& date)
    {
        options.date = date;
        startAgain();
        ASSERT_TRUE(standin::enterTown(game));
        answerAll();
    }
    // What the town has to say is read to its end.
    void answerAll()
    {
        // Two quiet rounds in a row are needed, since a new message can follow the one just
        // closed; whatever asks or blocks the menu sets the count back to 0. The limit of 100
        // rounds ends the loop if something never closes.
        for (int quiet = 0, i = 0; quiet < 2 && i < 100; ++i) {
            game.frames(30);
            game.settle();
            const bool asked = !town().isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW);
            quiet = asked || !town().takesMenuTap() ? 0 : quiet + 1;
            if (asked && !game.tap("Button_dialog_ok") && !game.tap("Button_dialog_shortcut")) {
                game.key("back");
            }
        }
    }
    void away(double seconds)
    {
        game.background();
        game.wait(seconds);
        game.foreground();
        answerAll();
    }

    void collect()
    {
        // The size and the entry are read anew each round, because tapping and answering run the
        // game, which may alter the list.
        for (std::size_t i = 0; i < build_objects.size(); ++i) {
            const Build_Object& object = *build_objects[i];
            if (object.icon_state == ICON_COIN) {
                town().build_view_adjust(object.grid_x, object.grid_y);
                game.frames(5);
                const engine::Size size = object.icon_sprite->size();
                const engine::Vec2 place = object.icon_sprite->toStage({size.width / 2, size.height / 2});
                game.tap(place.x, place.y);
                game.frames(20);
                answerAll();
            }
        }
    }

    struct Fortune
    {
        std::int64_t coins = 0;
        int crystals = 0;
        std::size_t buildings = 0, requests = 0;
    };
    Fortune fortune()
    {
        const standin::Player player = booked();
        // Both crystal balances are added, so a shift from one to the other is no loss.
        return {player.money, player.cristal + player.free_cristal, player.cities.front().buildings.size(),
                player.mission.size()};
    }
    static int event()
    {
        const auto running = std::ranges::find_if(
            event_data, [](const auto& event) { return event->event_state == EVENT_RUNNING; });
        return running == event_data.end() ? 0 : (*running)->event_id;
    }
};

TEST_F(Return, FindsAllThatWasEarnedAndMore)
{
    begin("2008-02-05 20:00:00");
    const Fortune first = fortune();
    // Six waits of 590 seconds make 3540, just under the hour.
    for (int i = 0; i < 6; ++i) { // an hour
        collect();
        away(590);
    }
    collect();
    const Fortune earned = fortune();
    const int thatEvent = event();
    EXPECT_GT(earned.coins, first.coins);
    EXPECT_GT(thatEvent, 0);
    standin::leaveTown(game);

    const struct
    {
        const char* date;
        bool nextEvent;
    } evenings[] = {
        {"2008-02-05 21:10:00", false}, {"2008-02-06 21:10:00", false}, {"2008-03-16 21:10:00", true}};
    for (const auto& evening : evenings) {
        SCOPED_TRACE(evening.date);
        begin(evening.date);
        const Fortune found = fortune();
        EXPECT_GE(found.coins, earned.coins);
        EXPECT_GE(found.crystals, earned.crystals);
        EXPECT_GE(found.buildings, earned.buildings);
        EXPECT_GE(found.requests, earned.requests);
        // The flag adds 0 or 1: if event 3 ran on the first evening, the February dates expect 3
        // again and the March date 4.
        EXPECT_EQ(event(), thatEvent + evening.nextEvent);
        collect();
        EXPECT_GT(fortune().coins, found.coins) << "more has grown";
        standin::leaveTown(game);
    }
}

} // namespace
