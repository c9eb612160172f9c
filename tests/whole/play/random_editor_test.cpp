/*
 * Plays random edits in the town and checks after each step that game and server hold the same
 * picture of it. The test body builds one RandomEditor, enters the town, then alternates step()
 * with differences() until the steps or the seconds run out or something differs. A step makes a
 * few random moves through the driver and lets the game settle; differences() then reads the
 * game's global object lists and the server's player into two maps of one shape and compares them
 * both ways. The moves are noted as they are made, so that a failure can show what led to it.
 */
#include "editor/edit.h"
#include "engine/button.h"
#include "engine/loop.h"
#include "records/build_object.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "standin/desktop/way_in.h"
#include "standin/server/player.h"
#include "tests/whole/play/random_hand.h"
#include "town/objects.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <sstream>

// Somebody who rearranges his town without sense. After each step game and
// server agree on where everything stands, but for what is just being moved.
//     EDIT_SEED=7 EDIT_SECONDS=600 build/check/tests/test_whole
//     --gtest_filter='RandomEditor*'
// edits otherwise and longer.

namespace {

constexpr int kSteps = 250; // without EDIT_SECONDS
// Both the note and the fault in disturbLine() take this number, so what is noted is what the
// server is told to answer.
constexpr int kRefusal = 205;

// The defaulted comparison also gives the equality that differences() relies on: x, y and
// direction must all match.
struct Place
{
    int x = 0, y = 0, direction = 0;
    auto operator<=>(const Place&) const = default;
};
using Town = std::map<int, Place>; // by the server's id
// One shared value for whatever lies in storage. Both maps use it, so a stored object equals
// itself on the other side and differs from one that stands in the town.
constexpr Place kStored{-1000, 0, 0};

// Takes only the city that is being shown, since the game's lists are compared with that one.
// Storage is entered last, so an id found in both would count as stored.
Town townOfServer(standin::GameServer& server)
{
    const standin::Player player = server.player();
    Town town;
    for (const standin::City& city : player.cities) {
        if (city.map_id == shown_town.map_id) {
            for (const standin::Building& building : city.buildings) {
                town[building.instance_id] = {building.x, building.y, building.direction};
            }
        }
    }
    for (const standin::Stored& object : player.storage) {
        town[object.instance_id] = kStored;
    }
    return town;
}

// Parked and dragged ones count where the server still has them.
Town townOfGame()
{
    Town town;
    // Objects without a positive id and custom parts are left out, as they would have no partner
    // in the server's map.
    const auto add = [&](const Build_Object& object, bool saved) {
        if (object.instance_id > 0 && !isCustomPart(object)) {
            town[object.instance_id] =
                saved ? Place{object.saved_grid_x, object.saved_grid_y, object.saved_direction}
                      : Place{object.grid_x, object.grid_y, object.direction};
        }
    };
    // The saved place counts only while a move or turn is pending and the object itself is marked
    // as moved; all others are taken where they stand now.
    const bool unsaved = mydata->design_moved || mydata->design_rotated;
    for (const auto& object : build_objects) {
        add(*object, unsaved && object->moved);
    }
    for (const auto& object : tmpstock_objects) {
        add(*object, false);
    }
    if (mydata->scene_mode == SCENE_STOCK_PLACE) {
        for (const auto& object : building_objects) {
            add(*object, true);
        }
    }
    // Entered last, so storage wins over any place noted for the same id above.
    for (const auto& object : strage_objects) {
        if (!isCustomPart(*object)) {
            town[object->instance_id] = kStored;
        }
    }
    return town;
}

// Two buildings on one place, by where the server has them.
std::string crowded(const Town& town)
{
    // Copies, so that the server's places can be put in without moving anything in the game. Sizes
    // still come from the game's objects.
    std::vector<Build_Object_Dummy> standing;
    for (const auto* list : {&build_objects, &tmpstock_objects}) {
        for (const auto& object : *list) {
            if (const auto place = town.find(object->instance_id); place != town.end()) {
                standing.push_back(*object);
                standing.back().grid_x = place->second.x;
                standing.back().grid_y = place->second.y;
            }
        }
    }
    // With k below i each pair is tested once and nothing is tested against itself.
    for (std::size_t i = 0; i < standing.size(); ++i) {
        for (std::size_t k = 0; k < i; ++k) {
            const Build_Object_Dummy &a = standing[i], &b = standing[k];
            // Edges may touch: with a at x 4, width 2, and b at x 6, width 2, 4 < 8 holds but 6 <
            // 6 does not, so they are not on one place. Both axes must overlap.
            if (a.grid_x < b.grid_x + b.grid_w && b.grid_x < a.grid_x + a.grid_w &&
                a.grid_y < b.grid_y + b.grid_h && b.grid_y < a.grid_y + a.grid_h) {
                return std::to_string(a.instance_id) + " stands on " + std::to_string(b.instance_id) + "\n";
            }
        }
    }
    return "";
}

// Hand and game get the same seed. Moves draw their numbers from the hand, so a new random choice
// in any of them shifts everything that follows for a given seed.
class RandomEditor
{
public:
    explicit RandomEditor(long seed)
        : m_hand(seed), m_game({.drawnEach = 300,
                                .lang = "en",
                                .date = "2016-09-10 12:00:00",
                                .seed = seed}) // no event on that day
    {
    }

    // False if the town is not entered or the start popups do not come to their end; the second is
    // not waited for if the first fails.
    bool start()
    {
        return standin::enterTown(m_game) &&
               m_game.until([] { return mynetdata->popup_check >= START_MODE_MAX; });
    }
    void leave() { standin::leaveTown(m_game); }

    void step()
    {
        // The numbers add up to 100: 24 for a button, 22 for a building, down to 2 for the rarest.
        static constexpr RandomHand::Move<RandomEditor> kAll[] = {
            {24, &RandomEditor::tapButton},  {22, &RandomEditor::tapBuilding},
            {16, &RandomEditor::dragInHand}, {8, &RandomEditor::park},
            {6, &RandomEditor::scroll},      {6, &RandomEditor::secondFinger},
            {4, &RandomEditor::hold},        {7, &RandomEditor::pressBack},
            {3, &RandomEditor::tapList},     {2, &RandomEditor::getTired},
            {2, &RandomEditor::disturbLine},
        };
        // Runs one to four moves, since the count goes down to 0 inclusive, with 3 to 17 frames
        // after each. The return to town comes after each move because the next may use the game
        // scene without asking whether it is there.
        for (int more = below(4); more >= 0; --more) { // before the first is answered
            m_hand.move(*this, kAll);
            m_game.frames(3 + below(15));
            returnToTown();
        }
        // Only a settled game can be compared, as answers may still be under way before. Settling
        // can itself end at the title, hence the second return.
        m_game.settle();
        returnToTown();
    }

    // What differs; empty when nothing does.
    std::string differences()
    {
        const Town here = townOfGame(), there = townOfServer(*m_game.server());
        std::ostringstream out;
        // Called in both directions. An object at 4, 6 in the game and 5, 6 on the server gives
        // two lines, one from each side; one that is missing on a side gives a single line.
        const auto tell = [&](const char* who, const Town& one, const Town& other) {
            for (const auto& [id, place] : one) {
                if (const auto found = other.find(id); found == other.end() || found->second != place) {
                    out << who << " has " << id << " at " << place.x << ", " << place.y << " side "
                        << place.direction << "\n";
                }
            }
        };
        tell("the game", here, there);
        tell("the server", there, here);
        for (const std::string& violation : m_game.server()->violations()) {
            out << violation << "\n";
        }
        return out.str() + crowded(there);
    }

    std::string lastSteps() { return m_hand.lastMoves(m_game); }
    void printPlaces() const { m_hand.printPlaces(); }
    standin::Driver& game() { return m_game; }

private:
    // Some notices lead to the title.
    void returnToTown()
    {
        if (!gameScene::sharedGameScene()) {
            start();
        }
    }

    int below(int end) { return m_hand.below(end); }
    template <class... Words> void note(const Words&... words) { m_hand.note(words...); }

    // Not into windows that have nothing to do with editing.
    static bool isForeign(const std::string& name)
    {
        static constexpr const char* kForeign[] = {
            "Button_Gasha",   "Button_News",    "Button_Option",     "Button_Premium", "Button_Land",
            "Button_Social",  "Button_Friend",  "Button_Ranking",    "Button_Message", "Button_Profile",
            "Button_Mission", "Button_clystal", "Button_ScreenShot", "Button_Present", "Button_crystal",
            "Button_Event",   "Button_Raid",    "Button_Order",      "Button_stamina2"};
        return name.starts_with("visit") || std::ranges::find(kForeign, name) != std::end(kForeign);
    }

    // Foreign buttons are filtered out first; if none is left, the move passes without a tap or a
    // note.
    void tapButton()
    {
        auto buttons = m_hand.buttons();
        std::erase_if(buttons, [](engine::Node* button) { return isForeign(std::string(button->name())); });
        if (!buttons.empty()) {
            const engine::Node& button = m_hand.choose(buttons);
            const engine::Vec2 place = RandomHand::middle(button);
            note("tap", place.x, place.y, "#", button.name());
            m_game.tap(place.x, place.y);
        }
    }

    engine::Vec2 anywhere() { return m_hand.anywhere(); }
    engine::Vec2 building() { return m_hand.building(); }

    void tapBuilding()
    {
        const engine::Vec2 place = building();
        note("tap", place.x, place.y);
        m_game.tap(place.x, place.y);
    }

    void drag(engine::Vec2 from, engine::Vec2 to)
    {
        // The 14 stands here as text and below as a number; change both together.
        note("drag", from.x, from.y, to.x, to.y, "14");
        m_game.drag(from.x, from.y, to.x, to.y, 14);
    }

    void dragInHand()
    {
        const Build_Object* object = objectInHand();
        drag(object ? screenPointOf({object->grid_x, object->grid_y}) + engine::Vec2{0, 10} : building(),
             anywhere());
    }

    // Does nothing while the button is missing or hidden. Outside SCENE_PARKING it is tapped first
    // and given five frames, then a building is dragged onto its middle.
    void park()
    {
        const engine::Button* hand = gameScene::sharedGameScene()->widgets->Button_temp_mode;
        if (!hand || !hand->visible()) {
            return;
        }
        if (mydata->scene_mode != SCENE_PARKING) {
            note("tap Button_temp_mode");
            m_game.tap("Button_temp_mode");
            m_game.frames(5);
        }
        drag(building(), RandomHand::middle(*hand));
    }

    void scroll() { drag(anywhere(), anywhere()); }

    // While the first one drags.
    void secondFinger()
    {
        const Build_Object* object = objectInHand();
        const engine::Vec2 from =
            object ? screenPointOf({object->grid_x, object->grid_y}) + engine::Vec2{0, 10} : building();
        const engine::Vec2 to = anywhere(), other = below(2) ? anywhere() : engine::Vec2{758, 122};
        note("touch down 0", from.x, from.y, "\ntouch move 0", to.x, to.y, "\ntouch down 1", other.x,
             other.y);
        m_game.touch(engine::TouchPhase::Began, 0, from.x, from.y);
        m_game.frames(6);
        // Goes by way of the middle: from 100, 200 to 300, 400 the finger passes 200, 300.
        m_game.touch(engine::TouchPhase::Moved, 0, (from.x + to.x) / 2, (from.y + to.y) / 2);
        m_game.frames(2);
        m_game.touch(engine::TouchPhase::Moved, 0, to.x, to.y);
        m_game.frames(2);
        m_game.touch(engine::TouchPhase::Began, 1, other.x, other.y);
        m_game.frames(3);
        // Either finger may lift first, but each lifts where it last was. With first = 1, finger 1
        // ends at other, then finger 0 at to.
        const int first = below(2);
        m_game.touch(engine::TouchPhase::Ended, first, first ? other.x : to.x, first ? other.y : to.y);
        m_game.frames(3);
        m_game.touch(engine::TouchPhase::Ended, 1 - first, first ? to.x : other.x, first ? to.y : other.y);
    }

    void hold()
    {
        const engine::Vec2 place = building();
        note("hold", place.x, place.y);
        m_game.touch(engine::TouchPhase::Began, 0, place.x, place.y);
        m_game.frames(15);
        m_game.touch(engine::TouchPhase::Ended, 0, place.x, place.y);
    }

    // From play rather into design mode.
    void pressBack()
    {
        const bool play = mydata->scene_mode == SCENE_PLAY;
        note(play ? "tap Button_Design" : "key back");
        play ? m_game.tap("Button_Design") : m_game.key("back");
    }

    // The cards of a strip.
    void tapList()
    {
        const float x = float(60 + below(500));
        note("tap", x, 50);
        m_game.tap(x, 50);
    }

    // The next request is refused, late.
    void disturbLine()
    {
        // 0 to 19 seconds. Since step() settles before the comparison, the game must by then agree
        // with a server that refused.
        const int seconds = below(20);
        note("server delay \"\"", seconds, "\nserver error \"\"", kRefusal);
        m_game.delayAnswer("", seconds);
        m_game.server()->failNext("", {standin::Fault::ErrorCode, kRefusal});
    }

    // Leads to the notice that offers a drink, or rests.
    void getTired()
    {
        // Two times in three 100, otherwise 0. Game and server are both told, so they start from
        // the same number.
        const int stamina = below(3) ? 100 : 0;
        note("stamina", stamina);
        mynetdata->stamina = stamina;
        m_game.server()->setPlayerNumber("stamina", stamina);
        // Only ever raises: 300 becomes 1000, 5000 stays.
        mynetdata->coin = std::max<std::int64_t>(mynetdata->coin, 1000);
    }

    RandomHand m_hand;
    standin::Driver m_game;
};

TEST(RandomEditor, GameAndServerAgree)
{
    const long seed = setting("EDIT_SEED", 1), seconds = setting("EDIT_SECONDS", 0);
    RandomEditor editor(seed);
    ASSERT_TRUE(editor.start());
    // Both must agree before the first step, so that a later difference comes from the steps.
    ASSERT_EQ(editor.differences(), "");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    // With seconds given the clock decides, looked at only between steps, so the last one may run
    // over. Without them it is kSteps.
    for (int i = 0; seconds ? std::chrono::steady_clock::now() < end : i < kSteps; ++i) {
        editor.step();
        if (const std::string wrong = editor.differences(); !wrong.empty()) {
            // Does not end the test by itself: the loop stops at the first difference, and the
            // town is still left in order below.
            ADD_FAILURE() << "seed " << seed << ", step " << i << ":\n" << wrong << editor.lastSteps();
            editor.game().shot("edit.png");
            break;
        }
    }
    if (seconds) {
        editor.printPlaces();
    }
    editor.leave();
}

} // namespace
