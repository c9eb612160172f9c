/*
 * Plays through the scouting of an event character, from the balloon over his head to the end of
 * the event. A helper finds him among the people of the town, moves the camera to him and opens
 * his dialog; the test then cancels, accepts twice and accepts once more after the event has
 * ended. Tickets and the scout count show what was charged.
 */
#include "records/event_records.h"
#include "records/people_object.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "tests/town_player.h"

namespace {

class EventCharacters : public TownPlayer
{
protected:
    EventCharacters() : TownPlayer({.lang = "en", .date = "2016-12-01 12:00:00"}) {}
    void SetUp() override
    {
        enter();
        hearOfEvent();
        game.key("back");
        game.frames(40);
        ASSERT_FALSE(town().isChildLayer());
        // Raised so that the wait for a character does not hang on luck.
        event_data.front()->event_character_probability = 10000;
        event_data.front()->event_character_probability_friend = 10000;
    }
    // Whoever can be scouted now; null nobody.
    static People_Object* character()
    {
        const auto found = std::ranges::find_if(people_objects, [](const auto& person) {
            // Without the raid_help balloon he may be in town but cannot be scouted, so he does
            // not count.
            return (person->chara_id == event_data.front()->event_character_id ||
                    person->chara_id == event_data.front()->event_friend_character_id) &&
                   person->node->child("raid_help");
        });
        return found == people_objects.end() ? nullptr : found->get();
    }
    void tapCharacter()
    {
        ASSERT_TRUE(game.until([] { return character() != nullptr; }));
        game.frames(20);
        // The camera takes the negative of his place to bring him to the middle, and 50 more
        // vertically. It is set after the waiting frames, since he may have walked on.
        mydata->camera_x = float(-character()->screen_x);
        mydata->camera_y = float(-character()->screen_y) - 50;
        game.frames(2);
        shot("character");
        tap("raid_help");
        shot("scout");
    }
    static constexpr int kTicket = 102;
};

TEST_F(EventCharacters, AreScoutedAndFlyToTheEvent)
{
    const int tickets = searchItemVolume(kTicket), scouts = mynetdata->scout_count;
    tapCharacter();
    ASSERT_TRUE(game.tap("Button_dialog_cancel"));
    game.frames(20);
    // Opening the dialog and cancelling it costs nothing.
    EXPECT_EQ(searchItemVolume(kTicket), tickets);

    for (int round = 1; round <= 2; ++round) { // he can be asked again
        tapCharacter();
        ASSERT_TRUE(game.tap("Button_dialog_ok"));
        game.settle(2);
        game.frames(20);
        shot("flight");
        // The next round needs the flight to be over, as he can be tapped again only when he is
        // back with his balloon.
        ASSERT_TRUE(game.until([] { return mynetdata->event_chara_state == EVENT_CHARA_NONE; }));
        EXPECT_EQ(searchItemVolume(kTicket), tickets - round);
        EXPECT_EQ(mynetdata->scout_count, scouts + round);
    }

    tapCharacter();
    // The event ends while the dialog is already open. Accepting then must not take a third
    // ticket.
    event_data.front()->event_end_time = event_data.front()->event_start_time; // it is over
    ASSERT_TRUE(game.tap("Button_dialog_ok"));
    game.settle(2);
    EXPECT_EQ(searchItemVolume(kTicket), tickets - 2);
    ASSERT_TRUE(game.until([] { return event_data.front()->event_state == EVENT_WAITING; }));
    EXPECT_FALSE(character()) << "he leaves with the event";
}

} // namespace
