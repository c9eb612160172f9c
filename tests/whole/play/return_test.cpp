#include "engine/sprite.h"
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "standin/desktop/way_in.h"

#include <gtest/gtest.h>
#include <picojson.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <unistd.h>

namespace {

// One player and his evenings: each is a run of the program on the same folder.
class Return : public testing::Test
{
protected:
    Return() : m_folder(testing::TempDir() + "return-" + std::to_string(getpid()))
    {
        std::filesystem::remove_all(m_folder);
    }
    ~Return() override { std::filesystem::remove_all(m_folder); }

    void begin(const std::string& date)
    {
        game.emplace(
            standin::DriverOptions{.lang = "en", .date = date, .dataDir = m_folder, .everyMonth = true});
        ASSERT_TRUE(standin::enterTown(*game));
        answerAll();
    }
    void quit()
    {
        EXPECT_TRUE(game->server()->violations().empty()) << game->server()->violations().front();
        standin::leaveTown(*game);
        game.reset();
    }

    // What the town has to say is read to its end.
    void answerAll()
    {
        for (int quiet = 0, i = 0; quiet < 2 && i < 100; ++i) {
            game->frames(30);
            game->settle();
            gameScene& town = *gameScene::sharedGameScene();
            const bool asked = !town.isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW);
            quiet = asked || !town.takesMenuTap() ? 0 : quiet + 1;
            if (asked && !game->tap("Button_dialog_ok") && !game->tap("Button_dialog_shortcut")) {
                game->key("back");
            }
        }
    }
    void away(double seconds)
    {
        game->background();
        game->wait(seconds);
        game->foreground();
        answerAll();
    }

    void collect()
    {
        for (std::size_t i = 0; i < build_objects.size(); ++i) {
            const Build_Object& object = *build_objects[i];
            if (object.icon_state == ICON_COIN) {
                gameScene::sharedGameScene()->build_view_adjust(object.grid_x, object.grid_y);
                game->frames(5);
                const engine::Size size = object.icon_sprite->size();
                const engine::Vec2 place = object.icon_sprite->toStage({size.width / 2, size.height / 2});
                game->tap(place.x, place.y);
                game->frames(20);
                answerAll();
            }
        }
    }

    struct Fortune
    {
        double coins = 0, crystals = 0, buildings = 0, requests = 0;
    };
    Fortune fortune()
    {
        picojson::value town;
        picojson::parse(town, game->server()->townJson());
        const auto size = [](const picojson::value& list) {
            return double(list.get<picojson::array>().size());
        };
        return {town.get("money").get<double>(),
                town.get("cristal").get<double>() + town.get("free_cristal").get<double>(),
                size(town.get("cities").get(0).get("buildings")), size(town.get("mission"))};
    }
    static int event()
    {
        const auto running = std::ranges::find_if(
            event_data, [](const auto& event) { return event->event_state == EVENT_RUNNING; });
        return running == event_data.end() ? 0 : (*running)->event_id;
    }

    std::optional<standin::Driver> game;

private:
    std::string m_folder;
};

TEST_F(Return, FindsAllThatWasEarnedAndMore)
{
    begin("2008-02-05 20:00:00");
    const Fortune first = fortune();
    for (int i = 0; i < 6; ++i) { // an hour
        collect();
        away(590);
    }
    collect();
    const Fortune earned = fortune();
    const int thatEvent = event();
    EXPECT_GT(earned.coins, first.coins);
    EXPECT_GT(thatEvent, 0);
    quit();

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
        EXPECT_EQ(event(), thatEvent + evening.nextEvent);
        collect();
        EXPECT_GT(fortune().coins, found.coins) << "more has grown";
        quit();
    }
}

} // namespace
