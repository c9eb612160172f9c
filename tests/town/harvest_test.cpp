#include "engine/sprite.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "tests/town_player.h"
#include "town/land.h"

// Harvests on a bad line: what the player is shown and what the server has booked agree in the end.

namespace {

using standin::Fault;

class Harvest : public TownPlayer
{
protected:
    // Strokes over up to so many coin icons that the screen shows; the number of those collected.
    int collect(int most)
    {
        int collected = 0;
        for (std::size_t i = 0; i < build_objects.size() && collected < most; ++i) {
            const Build_Object& object = *build_objects[i];
            if (object.icon_state != ICON_COIN) {
                continue;
            }
            // From the field to the screen: take off the field's offset, add the camera, multiply
            // by the zoom and add the middle of the screen. An icon at 100, 50 with the camera at
            // -60, -30 and zoom 1 is touched at 440, 260.
            const engine::Vec2 icon = object.icon_sprite->position() - kFieldOffset;
            const engine::Vec2 point =
                (icon + engine::Vec2{mydata->camera_x, mydata->camera_y}) * mydata->zoom +
                engine::Vec2{400, 240};
            if (point.x < 240 || point.x > 680 || point.y < 130 || point.y > 400) {
                continue; // under the menus
            }
            // Until a coin is collected a touch counts as the beginning; after that the finger
            // only moves, so the coins belong to one stroke.
            const auto phase = collected == 0 ? engine::TouchPhase::Began : engine::TouchPhase::Moved;
            game.touch(phase, 0, point.x, point.y);
            game.frames(1);
            m_last = point;
            // The frame above has handled the touch. An icon that is no longer a coin adds 1, a
            // missed one adds 0.
            collected += object.icon_state != ICON_COIN;
        }
        game.touch(engine::TouchPhase::Ended, 0, m_last.x, m_last.y);
        return collected;
    }
    static void ripen()
    {
        for (const auto& object : build_objects) {
            // Buildings with another icon keep it, and those without a coin yield at their grade
            // stay bare.
            if (object->icon_state == ICON_NONE &&
                searchImageCoinIn(object->object_id, object->grade, 0) > 0) {
                object->setTexture_coinIcon(ICON_COIN, true);
            }
        }
    }
    // Coins in flight are still pending, so only the sum can be compared with the server's money.
    static std::int64_t coins() { return mynetdata->coin + mynetdata->coin_pending; }

private:
    engine::Vec2 m_last;
};

TEST_F(Harvest, IsBookedOnceWhateverTheLineDoes)
{
    const struct
    {
        const char* name;
        std::vector<Fault::Kind> faults;
    } cases[] = {{"fine", {}},
                 {"request lost", {Fault::LoseRequest}},
                 {"reply lost", {Fault::LoseReply}},
                 {"reply cut", {Fault::CutBody}}};
    for (const auto& line : cases) {
        const std::int64_t before = coins();
        // Both sides must agree before each case, or a difference left by the last one would be
        // blamed on this line.
        ASSERT_EQ(before, booked().money) << line.name;
        for (const auto fault : line.faults) {
            game.server()->failNext("collect", {fault});
        }
        ripen();
        ASSERT_EQ(collect(1), 1) << line.name;
        // The player sees the gain at once, whatever becomes of the request.
        EXPECT_GT(coins(), before) << line.name;
        game.frames(30);
        game.settle();
        if (mynetdata->dialog_count > 0) { // asks to try again
            EXPECT_TRUE(game.tap("Button_dialog_ok")) << line.name;
            game.frames(10);
            game.settle();
        }
        EXPECT_EQ(mynetdata->dialog_count, 0) << line.name;
        // When just the reply was lost, the server has the harvest already. The repeated request
        // must not book it a second time.
        EXPECT_EQ(booked().money, coins()) << line.name;
    }
}

// The new town's figures have the coins that are still flying.
TEST_F(Harvest, CountsOnceWhenTheMapChangesAtOnce)
{
    ripen();
    ASSERT_EQ(collect(1), 1);
    askForOtherMap(town());
    game.frames(6);
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    // The frame counter starts again with the new town, so a small value shows that the change has
    // happened.
    ASSERT_TRUE(game.until([] { return mydata->frame_step < 100; }));
    arrive(false);
    EXPECT_EQ(coins(), booked().money);
}

TEST_F(Harvest, CleaningForAFriendGivesItsStaminaOnce)
{
    game.server()->setPlayerNumber("stamina", 20);
    visit("20000001");
    const auto dirty = std::ranges::find_if(
        build_objects, [](const auto& object) { return object->icon_state == ICON_DIRTY; });
    ASSERT_NE(dirty, build_objects.end());
    bool handled = false;
    town()._select_itemObject(int(dirty - build_objects.begin()), 400, 240, handled);
    ASSERT_TRUE(handled);
    EXPECT_NE(screen().find("\"+5\""), std::string::npos);
    game.settle();
    // 20 set at the server and 5 for the cleaning make 25. It must still be 25 when the floating
    // text has gone, so the text does not add its 5 again.
    EXPECT_EQ(mynetdata->stamina, 25) << "as the reply says";
    game.frames(80);
    EXPECT_EQ(mynetdata->stamina, 25) << "after the text";
    const std::vector<standin::Award> awards = booked().award;
    const auto helped = std::ranges::find(awards, int(AWARD_HELPED), &standin::Award::award_id);
    ASSERT_NE(helped, awards.end());
    EXPECT_EQ(helped->award_step, 1);
}

TEST_F(Harvest, TellsOfEveryItem)
{
    game.frames(60);
    all_harvest = {};
    // The message tells the difference to these volumes, so they are noted before the items are
    // added, and the harvest is marked active after that.
    for (const auto& item : item_objects) {
        all_harvest.items_before[item->item_id] = item->volume;
    }
    searchItemVolumeAdd(ITEM_DRINK, 3);
    searchItemVolumeAdd(ITEM_GREY_PIECE, 2); // has no label of its own there
    all_harvest.active = true;
    ASSERT_TRUE(game.until([] { return gameDialog::inFront() != nullptr; }, 10));
    const std::string& told = gameDialog::inFront()->m_extra;
    // The drink has its own label, followed by the 3; the grey piece is told by its name and ×2.
    EXPECT_EQ(told, localText("ls00274", "") + "3\n" + nameOf(itemOf(ITEM_GREY_PIECE)) + " ×2\n");
}

// Two hours away with the answer still out: the notice, the title, and the town as the server has it.
TEST_F(Harvest, OutlivesALongAbsence)
{
    const std::int64_t before = booked().money;
    game.delayAnswer("collect", 5);
    ASSERT_EQ(collect(2), 2);
    // Taken while the answer is still out: this sum has to be found again on both sides after the
    // return.
    const std::int64_t gained = coins();
    EXPECT_GT(gained, before);
    game.frames(1);
    game.background();
    game.wait(7200);
    game.foreground();
    ASSERT_TRUE(game.until([] { return mynetdata->dialog_count > 0; }));
    // Two coins were collected, yet they went out together, and the absence did not send them
    // again.
    EXPECT_EQ(sent("collect"), 1) << "one request for the stroke";
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    ASSERT_TRUE(game.until([] { return !gameScene::sharedGameScene(); }));
    enter();
    EXPECT_EQ(booked().money, gained);
    EXPECT_EQ(coins(), gained);
}

} // namespace
