#include "editor/combining.h"
#include "editor/edit.h"
#include "editor/placing.h"
#include "engine/settings.h"
#include "folders.h"
#include "net/connection.h"
#include "records/actions.h"
#include "records/award_records.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/city_records.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/grid.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "scene/town_widgets.h"
#include "shop/premium_menu.h"
#include "standin/desktop/way_in.h"
#include "standin/server/player.h"
#include "town/event_factory.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "town/reply_town.h"

#include <gtest/gtest.h>
#include <picojson.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
#include <regex>
#include <set>
#include <sstream>

// Each request that takes or gives something in advance, as a player makes it: once refused, then granted.
// The game and its server have to agree afterwards, and before the answer the player already has what it will
// say.

namespace {

using standin::Fault;
using State = std::map<std::string, std::string>;

// What citizens may ask for, of the deeds below.
constexpr int kCounted[] = {ACTION_BUILD,         ACTION_UPGRADE,     ACTION_SELL,    ACTION_EXCHANGE,
                            ACTION_COLOR,         ACTION_COLLECT,     ACTION_CLEAN,   ACTION_CLEAN_FRIEND,
                            ACTION_CITYHALL_LOOK, ACTION_CUSTOM_PART, ACTION_COMBINE, ACTION_REBUILD};

// Needs a scene, so call it only between enter() and the leaving of the town.
gameScene& town()
{
    return *gameScene::sharedGameScene();
}

// Takes the first match in the order of build_objects. The positive number leaves out the
// neighbours that surround() adds, whose number is kNeighbour.
template <class Fits> Build_Object& find(Fits fits)
{
    const auto found = std::ranges::find_if(
        build_objects, [&](const auto& object) { return object->instance_id > 0 && fits(*object); });
    EXPECT_NE(found, build_objects.end());
    return **found;
}

// The present place and direction become the saved ones before a deed such as user_build_design2
// moves the object.
Build_Object& select(Build_Object& object)
{
    selectOnly(object);
    object.saved_grid_x = object.grid_x;
    object.saved_grid_y = object.grid_y;
    object.saved_direction = object.direction;
    mydata->list_mode = SCENE_PLAY;
    return object;
}

// One that can still rise, with its work just begun.
Build_Object& selectOf(int category)
{
    // The level has to be below the maximum, because the same house serves several deeds and rises
    // with some of them; once it is at the top, the next house is found instead.
    Build_Object& building = find([category](const Build_Object& object) {
        return searchImageBuildCategoryType(object.object_id) == category &&
               object.grade < searchImageUpgradeMax(object.object_id);
    });
    clearIcon(building);
    return select(building);
}

Build_Object& selectHouse()
{
    return selectOf(CATEGORY_HOUSE);
}

// Decorations are for the deeds that sell or store something, so the houses which the other deeds
// look for stay in place.
Build_Object& selectDecoration()
{
    return select(find([](const Build_Object& object) {
        return searchImageBuildCategoryType(object.object_id) == CATEGORY_DECORATION;
    }));
}

Build_Object& selectFactory()
{
    return selectOf(CATEGORY_FACTORY);
}

// Compares addresses, not numbers or kinds, so two equal buildings are kept apart. The index holds
// until build_objects changes; ask again after a building was added or removed.
int indexOf(const Build_Object& object)
{
    return int(std::ranges::find(build_objects, &object, [](const auto& one) { return one.get(); }) -
               build_objects.begin());
}

// A rebuild wants certain neighbours. These are known to the game alone.
constexpr int kNeighbour = -7;
// Each matching row has up to four pairs of columns, a count and a kind: a count of 2 in _01 puts
// down two objects of the kind in _01, a count of 0 none. They all stand on the building's own
// cell. Having a negative number they appear neither in own() nor in find(), and the caller has to
// remove them.
void surround(const Build_Object& building)
{
    for (const picojson::value& row : masterRows("master_object_rebuild_condition")) {
        if (columnInt(row, "object_id") != building.object_id) {
            continue;
        }
        for (const char* number : {"_01", "_02", "_03", "_04"}) {
            for (int i = columnInt(row, std::string("cond_object_count") + number); i > 0; --i) {
                town().set_buildObject_init(kNeighbour,
                                            columnInt(row, std::string("cond_object_id") + number),
                                            building.grid_x, building.grid_y, 0, 1, 1);
            }
        }
    }
}

// From the storage to the nearest free place.
void takeOut(bool (*fits)(const Build_Object&))
{
    // The function that chooses decides which request follows: ordinary buildings lead to
    // storage_out, custom parts to central_storage_out.
    const auto stored =
        std::ranges::find_if(strage_objects, [&](const auto& object) { return fits(*object); });
    ASSERT_NE(stored, strage_objects.end());
    const Build_Object& object = **stored;
    // A new building is taken in hand and saved by the same two calls, so it is this mode that
    // makes build_save() take something out of the storage instead of building it.
    mydata->scene_mode = SCENE_STORAGE_PLACE;
    takeInHand(town(), newObject(object.object_id, 0, object.color, object.grade), middleCell());
    town().build_save(true);
}

// Fills in whatever some kind of dialog may want, so one function serves them all. The names of
// the setters do not fit here: the one for X takes the level and the one for Y the colour. The
// dialog is open on return, and the caller either confirms it or presses one of its buttons.
engine::Ref<gameDialog> dialogAbout(const Build_Object& object, DialogKind kind)
{
    auto dialog = gameDialog::create(kind, "", "");
    dialog->buildObjectID(object.object_id);
    dialog->buildObjectX(object.grade);
    dialog->buildObjectY(object.color);
    // A colour from 1 to 5 that differs from the present one: 1 gives 2, and 5 goes round to 1.
    // Painting a house in the colour it has would change nothing, and grant() wants to see a
    // change.
    dialog->sellPrice(object.color % 5 + 1);
    dialog->set_upgrade(object.grade);
    dialog->set_production(object.production_type);
    dialog->showOn(&town(), 103);
    return dialog;
}

// Calls the dialog's action directly, without looking for the button on the screen. Dialogs in
// which another button counts are opened with dialogAbout() and served with press().
void confirm(const Build_Object& object, DialogKind kind)
{
    dialogAbout(object, kind)->button_dialog_ok_Action();
}

// Puts the icon on in the game first, so the deed need not wait until the building has earned
// something. The tap only gathers; the request goes out when the stroke ends, so without
// endStroke() there would be nothing to refuse or grant.
void collect(Build_Object& object, IconState icon)
{
    object.setTexture_coinIcon(icon, true);
    bool done = false;
    town()._select_itemObject(int(indexOf(object)), 400, 240, done);
    endStroke();
    EXPECT_TRUE(done);
}

// There is no SetUp(): each test calls enter() itself, because the towns differ and some tests
// need a new game for each round.
class PaidRequests : public testing::Test
{
public:
    struct Deed
    {
        const char* api;
        // A plain function pointer, so the lambdas in the table capture nothing. Those that need
        // the driver or its buttons reach them through the fixture they are given.
        void (*act)(PaidRequests&);
        // The size that enter() was called with has to match, or the table test passes the deed
        // over and its final count fails.
        const char* town = "small";
        bool paysLater = false; // the answer tells how many crystals
        // What the server has to count after one granted deed. A repeat after an unreadable answer
        // does not add to it, so only a deed that really consists of several requests needs
        // another number.
        int requests = 1;
    };
    static const std::vector<Deed> kDeeds;

    // Each button is tried until it takes the tap, since it may appear only some frames after the
    // one before it. The frames at the end let the last press take effect before the caller looks.
    void press(std::initializer_list<const char*> buttons)
    {
        for (const char* button : buttons) {
            EXPECT_TRUE(game->until([&] { return bool(game->tap(button)); }, 2)) << button;
        }
        game->frames(12);
    }
    // The action is repeated until the menu exists, because one call can come too early, while the
    // town does not take it yet.
    void openPremium(std::initializer_list<const char*> buttons)
    {
        ASSERT_TRUE(game->until([] {
            town().button_premium_Action();
            return gamePremiumMenu::sharedGamePremiumMenu() != nullptr;
        }));
        game->frames(12);
        press(buttons);
    }

    // Does nothing during a visit, since a deed runs twice: grant() can go on in the friend's town
    // to which refuse() has led. The wait ends when the visit is flagged and the scene has run for
    // more than 200 steps.
    void visit()
    {
        if (!gameScene::isVisiting()) {
            game_window.emplace(1);
            game_window->friend_visit("20000001");
            ASSERT_TRUE(
                game->until([] { return mynetdata->friend_visit_flag == 1 && mydata->frame_step > 200; }));
        }
    }

    // Empty until the first enter(), which TearDown() checks. The connection below is declared
    // later and is therefore destroyed first.
    std::optional<standin::Driver> game;
    std::optional<connection> game_window;

protected:
    // May be called again within a test; the old game leaves its town before a new one takes its
    // place. The order of the steps counts: notices are cleared away before the requests and the
    // purse are set up, so that nothing the game does on arrival changes them.
    void enter(const char* size)
    {
        TearDown();
        game.emplace(standin::DriverOptions{.lang = "en", .date = "2016-12-20 12:00:00", .town = size});
        ASSERT_TRUE(standin::enterTown(*game));
        master_award.conditions.clear(); // none is celebrated in between
        for (const auto& mission : master_mission) {
            mission->sent_progress_value = 1; // the guide has explained everything
        }
        clear();
        wantEverything();
        // Recommends the very kind that the deed user_build_object2 builds. refuse() can then see
        // by the length of the list whether a refused building was taken for a built one.
        recommendObjects({searchShopDisplayID(selectHouse().object_id)});
        engine::settings().setInt("order_event_last_id", 1); // its orders have begun
        game_cont->order_mission_get();
        game->settle();
        // The purse is set by hand on both sides, as the game does not hear of a change made
        // directly at the server. Whoever alters an amount here has to alter it below as well, or
        // the first comparison of own() and booked() fails.
        for (const auto& [member, amount] : {std::pair{"money", 1'000'000},
                                             {"free_cristal", 500},
                                             {"citymedal", 50'000},
                                             {"cityhall_point", 100'000},
                                             {"stamina", 60},
                                             {"max_stamina", 100},
                                             {"max_storage", 300}}) {
            ASSERT_TRUE(game->server()->setPlayerNumber(member, amount));
        }
        mynetdata->coin = 1'000'000;
        mynetdata->cristal = 0;
        mynetdata->free_cristal = 500;
        game->server()->setPlayerNumber("cristal", 0);
        mynetdata->citymedal = 50'000;
        mynetdata->cityhall_point = 100'000;
        mynetdata->stamina = 60;
        mynetdata->max_stamina = 100;
        mynetdata->max_storage = 300;
    }
    // Called by enter() as well as by the test framework, also when there has been no game yet.
    void TearDown() override
    {
        if (game) {
            standin::leaveTown(*game);
        }
    }
    // Citizens' requests for each action, that never end.
    static void wantEverything()
    {
        // Goes round kCounted, so with twelve actions the first mission and the thirteenth want
        // the same. There have to be at least twelve missions for each action to be wanted.
        int action = 0;
        for (const auto& mission : master_mission) {
            mission->status = MISSION_RUNNING;
            mission->mission_type_id = 2;
            mission->mission_city_lv = mission->clear_action_key = 0;
            // Out of reach for the few deeds of a test, so no mission is completed and brings up a
            // reward or a notice in between.
            mission->clear_action_value = 1'000'000;
            mission->sent_progress_value = mission->progress_value = 0;
            mission->clear_action_id = kCounted[std::size_t(action++) % std::size(kCounted)];
            if (mission->clear_action_id == ACTION_BUILD) { // wants a certain building
                // The kind that the deed user_build_object2 builds; a house of another kind would
                // not count.
                mission->clear_action_key = selectHouse().object_id;
            }
        }
    }
    // The sum alone says little; refuse() compares it before and after, and any mission that moved
    // on shows in it.
    static int countedForRequests()
    {
        int sum = 0;
        for (const auto& mission : master_mission) {
            sum += mission->progress_value;
        }
        return sum;
    }
    // Until nothing is under way and no notice stands.
    void clear()
    {
        // The number of rounds is limited, so a notice that cannot be closed ends in a failed
        // comparison instead of a test that hangs. Waiting requests are settled in each round,
        // because an answer may open the next dialog.
        for (int i = 0; i < 40; ++i) {
            game->frames(12);
            game->settle();
            const bool busy = !picoobj.empty() || mynetdata->dialog_count > 0 || isShowOn(town()) ||
                              town().isChildLayer() || gamePremiumMenu::sharedGamePremiumMenu();
            if (!busy) {
                break;
            }
            // One tap for each round, on the first name that takes it. The order matters: a
            // question that is still open is answered with OK, and cancelled only if it has no
            // such button.
            for (const char* way : {"Button_dialog_ok", "Button_ok", "Button_close", "Button_decide",
                                    "Button_dialog_cancel", "Button_dialog_shortcut"}) {
                if (game->tap(way)) {
                    break;
                }
            }
            // What remains open after the tap, a list or the premium menu, is left by the back
            // key.
            if (town().isChildLayer() || gamePremiumMenu::sharedGamePremiumMenu()) {
                game->key("back");
            }
        }
        // Done even if the rounds ran out, so that the next deed starts without a selection or a
        // special mode.
        town().setModeGame();
        deselectAll();
    }

    // What the player sees.
    static State own()
    {
        // The names and the wording have to be the same as in booked(), as the comparison is one
        // of texts. A value added here needs its counterpart there.
        const MyNetData& net = *mynetdata;
        // Coins that are still pending are added, since the server has them in its sum already.
        // Crystals are one number on both sides, whether paid or free.
        State state{{"coins", std::to_string(net.coin + net.coin_pending)},
                    {"crystals", std::to_string(crystalAll())},
                    {"recycle points", std::to_string(net.citymedal)},
                    {"hall points", std::to_string(net.cityhall_point)},
                    {"stamina", std::to_string(net.stamina)},
                    {"storage", std::to_string(net.max_storage)},
                    {"storage level", std::to_string(net.storage_value)}};
        for (const auto& item : item_objects) {
            state["item " + std::to_string(item->item_id)] = std::to_string(item->volume);
        }
        for (const CityHall& hall : shown_town.cityhall_data) {
            state["hall " + std::to_string(hall.user_city_hall_id)] =
                "level " + std::to_string(hall.cityhall_lv) + " turned " +
                std::to_string(hall.cityhall_direction);
        }
        state["hall in use"] = std::to_string(shown_town.user_city_hall_id);
        describeUnlocked(state, unlock_build_id, unlock_product_id);
        for (const auto& order : net.user_order_mission->order_mission_data) {
            for (const auto& product : order->production_data) {
                state["order " + std::to_string(order->order_mission_id) + " product " +
                      std::to_string(product->production_id)] = std::to_string(product->production_quantity);
            }
        }
        // Objects without a positive number are left out: the server has no row that could be
        // matched with them.
        for (const auto& object : build_objects) {
            if (object->instance_id > 0) {
                describe(state, *object,
                         "at " + std::to_string(object->grid_x) + "," + std::to_string(object->grid_y) +
                             " turned " + std::to_string(object->direction));
            }
        }
        for (const Build_Object* part : eventFactories()) {
            state["building of the event " + std::to_string(part->event_factory_no)] =
                "product " + std::to_string(part->production_type);
        }
        for (const auto& object : strage_objects) {
            describe(state, *object, "stored");
        }
        return state;
    }
    // Written once for both sides, so that the wording cannot drift apart.
    static void describeUnlocked(State& state, const std::vector<int>& kinds,
                                 const std::vector<int>& products)
    {
        for (const int id : kinds) {
            state["kind " + std::to_string(id)] = "rebuilt";
        }
        for (const int id : products) {
            state["product " + std::to_string(id)] = "unlocked";
        }
    }
    // For a custom part the place is all that is compared, because booked() writes nothing else
    // for it. A production type of 0 is written as 1, so a building that has chosen no product
    // equals a row of the server that says 1.
    static void describe(State& state, const Build_Object& object, const std::string& place)
    {
        state["building " + std::to_string(object.instance_id)] =
            isCustomPart(object)
                ? place
                : std::to_string(object.object_id) + " level " + std::to_string(object.grade) + " colour " +
                      std::to_string(object.color) + " product " +
                      std::to_string(std::max(object.production_type, 1)) + " " + place;
    }
    // What the server has.
    State booked()
    {
        // One copy of the player serves for the whole description, so its values belong to the
        // same moment.
        const standin::Player player = game->server()->player();
        const auto text = [](auto number) { return std::to_string(number); };
        State state{{"coins", text(player.money)},
                    {"crystals", text(player.cristal + player.free_cristal)},
                    {"recycle points", text(player.citymedal)},
                    {"hall points", text(player.cityhall_point)},
                    {"stamina", text(player.stamina)},
                    {"storage", text(player.max_storage)},
                    {"storage level", text(player.storage_lv)}};
        // The game also lists items of which the player has none. Without this a line such as
        // "item 3: 0" would have no counterpart when the server keeps no row for item 3. Rows that
        // do exist overwrite the zero.
        for (const auto& item : item_objects) {
            state["item " + text(item->item_id)] = "0";
        }
        for (const standin::Item& item : player.item) {
            state["item " + text(item.item_id)] = text(item.volume);
        }
        for (const standin::CityHall& hall : player.cityhall) {
            state["hall " + text(hall.user_city_hall_id)] =
                "level " + text(hall.cityhall_lv) + " turned " + text(hall.cityhall_direction);
        }
        describeUnlocked(state, player.unlocked_buildings, player.unlocked_productions);
        for (const standin::Order& order : player.orders.order_mission_data) {
            for (const standin::Production& product : order.production_data) {
                state["order " + text(order.order_mission_id) + " product " + text(product.production_id)] =
                    text(product.production_quantity);
            }
        }
        for (const standin::FactorySlot& part : player.event.factory) {
            state["building of the event " + text(part.factory_id)] =
                "product " + text(part.event_production_type);
        }
        // Generic, because placed and stored buildings are rows of different types. The product is
        // passed separately: a stored building is described with 1, which own() arrives at for
        // types 0 and 1.
        const auto describe = [&](const auto& row, int product, const std::string& place) {
            state["building " + text(row.instance_id)] = text(row.object_id) + " level " + text(row.grade) +
                                                         " colour " + text(row.color) + " product " +
                                                         text(product) + " " + place;
        };
        const auto at = [&](const auto& row) {
            return "at " + text(row.x) + "," + text(row.y) + " turned " + text(row.direction);
        };
        for (const standin::City& city : player.cities) {
            // The game holds the buildings of the shown map alone, so those of the player's other
            // cities would all appear as differences.
            if (city.map_id == shown_town.map_id) {
                state["hall in use"] = text(city.user_cityhall_id);
                for (const standin::Building& row : city.buildings) {
                    describe(row, row.production_type, at(row));
                }
                for (const standin::CentralObject& row : city.central_object) {
                    state["building " + text(row.instance_id)] = at(row);
                }
            }
        }
        for (const standin::Stored& row : player.storage) {
            describe(row, 1, "stored");
        }
        // Custom parts have a storage of their own at the server, while the game keeps them in
        // strage_objects among the others; the short text is the one that describe() gives them.
        for (const standin::Stored& row : player.central_object_storage) {
            state["building " + text(row.instance_id)] = "stored";
        }
        return state;
    }
    static std::string listed(const State& state)
    {
        std::string text;
        for (const auto& [name, value] : state) {
            text += name + ": " + value + ", ";
        }
        return text;
    }
    static std::string difference(const State& a, const State& b)
    {
        // An empty text means that both are equal, which is what the tests compare with. At most
        // eight lines are written, then three dots.
        std::ostringstream out;
        int lines = 0;
        if (gameScene::isVisiting()) { // the buildings are a friend's
            return goods(a) == goods(b) ? "" : listed(goods(a)) + " | " + listed(goods(b));
        }
        // The first pass reports names of a that b lacks or values differently, the second only
        // names that a lacks, so a changed value is not told twice. With a = {coins: 5} and b =
        // {coins: 7, stamina: 1} the lines are "coins: 5 | 7" and "stamina: 1 | -". In the second
        // pass the value on the left is thus that of b.
        for (const auto& [one, other] : {std::pair(&a, &b), {&b, &a}}) {
            for (const auto& [name, value] : *one) {
                const auto match = other->find(name);
                if (match == other->end() || (one == &a && match->second != value)) {
                    if (++lines > 8) {
                        return out.str() + "...";
                    }
                    out << name << ": " << value << " | " << (match == other->end() ? "-" : match->second)
                        << "\n";
                }
            }
        }
        return out.str();
    }
    // The purse and the goods alone.
    static State goods(State state)
    {
        // The prefixes reach further than single buildings: "building" also covers those of the
        // event, and "hall " also covers "hall in use" and "hall points". What is unlocked stays
        // in.
        std::erase_if(state, [](const auto& entry) {
            return entry.first.starts_with("building") || entry.first.starts_with("hall ") ||
                   entry.first.starts_with("order ");
        });
        return state;
    }

    // Sets the stamina and the moment from which it recovers to the same on both sides. Otherwise
    // the time that the tests let pass could add a point on one side and not on the other. With 60
    // of 100 there is enough for the deeds and still something for stamina_recovery to fill up.
    void rest()
    {
        game->server()->setPlayerNumber("stamina", mynetdata->stamina = 60);
        game->server()->setPlayerNumber("stamina_at", game->nowMillis() / 1000);
        mynetdata->stamina_recovered_at = mynetdata->server_time = int(game->nowMillis() / 1000);
    }

    static bool isShown(const std::unique_ptr<effect_Object>& text) { return text->sprite->visible(); }

    // The fault has to be set before the deed, whose request may go out at once. After the answer,
    // the game must show one dialog and no more, be back where it was, and agree with the server.
    // The last two are separate checks: the game could return to its old state while the server
    // has booked the deed after all.
    void refuse(const Deed& deed)
    {
        rest();
        const int counted = countedForRequests();
        const std::size_t recommended = recommend_shop_list.size();
        const State before = own();
        game->server()->failNext(deed.api, {Fault::ErrorCode, 205});
        deed.act(*this);
        game->settle();
        EXPECT_TRUE(std::ranges::none_of(effect_Objects_c, isShown)) << "a text tells of what nobody has got";
        game->frames(100); // some tell their result late
        EXPECT_TRUE(game->tap("Button_dialog_ok")) << "the server's reason";
        game->frames(12);
        EXPECT_FALSE(game->tap("Button_dialog_ok")) << "something tells as done what was refused";
        clear();
        EXPECT_EQ(difference(own(), before), "") << "after a refusal | before it";
        EXPECT_EQ(difference(own(), booked()), "") << "refused: game | server";
        EXPECT_EQ(countedForRequests(), counted) << "what was refused counts for a citizen's request";
        EXPECT_EQ(recommend_shop_list.size(), recommended) << "as if it had been built";
        // Only the deed user_build_combine sets this mark here; a refusal has to take it off
        // again.
        EXPECT_TRUE(std::ranges::none_of(build_objects, &Build_Object::dock_mark)) << "one still sparkles";
    }
    // Nobody can read the first answer: the request is made again, and counts once.
    void grant(const Deed& deed)
    {
        rest();
        const State before = booked();
        game->server()->clearReceived();
        // The delay keeps the answer away while the game runs two frames, so what is read then is
        // the game's own reckoning and not yet the server's.
        game->delayAnswer(deed.api, 3);
        game->server()->failNext(deed.api, {Fault::Garbage});
        deed.act(*this);
        game->frames(2);
        // Buildings are left out, since a new one gets its number only with the answer and could
        // not be matched before.
        const State expected = goods(own());
        clear();
        // Where the price comes with the answer, the purse is bound to change at that moment, so
        // there is nothing to compare.
        if (!deed.paysLater) {
            EXPECT_EQ(difference(expected, goods(own())), "") << "before the answer | after it";
        }
        EXPECT_EQ(difference(own(), booked()), "") << "granted: game | server";
        // Agreement alone would also be reached by a deed that does nothing, hence this check on
        // the server's side.
        EXPECT_NE(difference(before, booked()), "") << "nothing has happened";
        EXPECT_EQ(game->server()->count(deed.api), deed.requests);
    }
};

// The order is that of the run, and a granted deed leaves its result behind: central_storage_out
// puts up a part that central_storage_in can then take away. Each function runs at least twice,
// for the refusal and for the grant, so it has to look up its building and set its modes anew each
// time.
const std::vector<PaidRequests::Deed> PaidRequests::kDeeds{
    {"user_build_object2",
     [](PaidRequests&) {
         mydata->scene_mode = SCENE_BUILD_PLACE;
         takeInHand(town(), newObject(selectHouse().object_id), middleCell());
         town().build_save(true);
     }},
    {"user_build_design2",
     [](PaidRequests&) {
         // The search starts from the house's own cell, and findFreeCell() writes the place it
         // finds back into the cell.
         Build_Object& house = selectHouse();
         Cell cell{house.grid_x, house.grid_y};
         findFreeCell(cell.x, cell.y, house.grid_w, house.grid_h, searchImageBuildCategory(house.object_id));
         moveObject(house, cell);
         mydata->scene_mode = SCENE_DESIGN_SELECTED;
         mydata->design_moved = true;
         town().build_save(true);
     }},
    {"user_build_combine",
     [](PaidRequests&) {
         Build_Object& house = selectHouse();
         house.dock_mark = 1;
         mydata->scene_mode = SCENE_DESIGN_SELECTED;
         // The lead is the very element of build_objects, not a copy of the house, hence the way
         // through its index.
         mydata->lead = build_objects[std::size_t(indexOf(house))];
         mynetdata->combine_value = 0;
         EXPECT_TRUE(combineBuildings(town()));
     }},
    {"user_build_upgrade", [](PaidRequests&) { confirm(selectHouse(), DIALOG_UPGRADE); }},
    {"user_build_rebuild",
     [](PaidRequests&) {
         // Only a building that cannot simply be upgraded will do, and one that has a level left
         // to reach.
         Build_Object& building = select(find([](const auto& object) {
             return needsRebuild(object) && object.grade < searchImageUpgradeMax(object.object_id);
         }));
         surround(building);
         building.icon_state = ICON_NONE; // else its coins are collected first
         confirm(building, DIALOG_REBUILD);
         // Removed within the deed, so the next one does not meet them on the building's cell.
         std::erase_if(build_objects, [](const auto& object) { return object->instance_id == kNeighbour; });
     }},
    {"user_build_repair",
     [](PaidRequests&) {
         Build_Object& house = selectHouse();
         // The damage is put on in the game, as nothing breaks by itself in the short time of a
         // test.
         house.setTexture_coinIcon(ICON_BROKEN, true);
         confirm(house, DIALOG_REPAIR);
     }},
    {"user_build_color", [](PaidRequests&) { confirm(selectHouse(), DIALOG_COLOR); }},
    {"user_build_sell",
     [](PaidRequests&) {
         selectDecoration();
         town().build_sell();
     }},
    {"user_build_rpoint",
     [](PaidRequests&) {
         selectDecoration();
         town().build_sell_point();
     }},
    {"storage_in",
     [](PaidRequests&) {
         selectDecoration();
         town().dasign_storage_action();
     }},
    {"storage_out", [](PaidRequests&) { takeOut([](const auto& object) { return !isCustomPart(object); }); }},
    {"central_storage_out", [](PaidRequests&) { takeOut(isCustomPart); }},
    {"central_storage_in",
     [](PaidRequests&) {
         // The same action as for storage_in; that the selected object is a custom part makes it
         // another request.
         select(find(isCustomPart));
         town().dasign_storage_action();
     }},
    {"storage_lvup",
     [](PaidRequests& test) {
         // The path before the slash says whose button is meant, as other windows may have a
         // Button_ok of their own.
         test.openPremium({"Button_extension", "Storage_extension/Button_ok"});
     }},
    {"exchange_object",
     [](PaidRequests& test) {
         test.openPremium({"Button_trade"});
         // The list names its cells by position, starting from zero: if the first offer for
         // recycle points is shopdata[3], the cell is "#3". The text is kept in a variable because
         // press() is given only a pointer to it.
         const auto offer =
             std::ranges::find(shopdata, "citymedal", [](const auto& row) { return row->shop_type; });
         const std::string cell = "#" + std::to_string(offer - shopdata.begin());
         test.press({cell.c_str(), "Button_dialog_decide"});
     }},
    {"exchange_item",
     [](PaidRequests& test) {
         test.openPremium({"Button_trade", "Button_itemTicket", "#1", "Button_dialog_decide"});
     }},
    {"cityhall_upgrade",
     [](PaidRequests&) {
         auto question = gameDialog::create(DIALOG_CITYHALL_UPGRADE, "", "");
         // For this dialog the number is the position in build_objects, not the kind as in
         // dialogAbout().
         question->buildObjectID(indexOf(*cityHall()));
         question->showOn(&town(), 103);
         question->button_dialog_ok_Action();
     }},
    {"cityhall_direction",
     [](PaidRequests& test) {
         dialogAbout(select(*cityHall()), DIALOG_CITYHALL);
         test.press({"Button_rotate"});
     }},
    {"cityhall_change",
     [](PaidRequests& test) {
         // The arrow goes on to another hall; the first OK chooses it and the second answers the
         // question that follows.
         dialogAbout(select(*cityHall()), DIALOG_CITYHALL);
         test.press({"Button_change", "Button_arraw_right", "Button_dialog_ok", "Button_dialog_ok"});
     },
     "full"},
    {"collect", [](PaidRequests&) { collect(selectHouse(), ICON_COIN); }},
    {"clean", [](PaidRequests&) { collect(selectHouse(), ICON_DIRTY); }},
    {"production_collect", [](PaidRequests&) { collect(selectFactory(), ICON_PRODUCT); }},
    {"production_exchange", [](PaidRequests&) { confirm(selectFactory(), DIALOG_PRODUCTION); }},
    {"unlock_site_complete",
     [](PaidRequests&) {
         constexpr int kFar = 11; // still closed
         // Puts the site where it would be after its last step, with the opening still to be asked
         // for, which checkAreaBuild() then does. Everything is set again on each run, because the
         // refusal may have reset some of it.
         MASTER_MISSION& site = *master_site_mission[kFar];
         site.step_count = site.step_num;
         mynetdata->area_step = kFar;
         mynetdata->area_point = site.site_unlock_id;
         mydata->site_complete_pending = true;
         town().checkAreaBuild();
     }},
    {"acceleration",
     [](PaidRequests& test) {
         dialogAbout(selectHouse(), DIALOG_SPEEDUP);
         test.press({"Button_use_left"});
     }},
    {"all_collect",
     [](PaidRequests& test) {
         // One ripe house is enough; without any there would be nothing to collect and no request.
         selectHouse().setTexture_coinIcon(ICON_COIN, true);
         test.openPremium({"Button_harvest", "Button_harvest_run"});
     }},
    {"drop_item",
     [](PaidRequests&) { game_cont->drop_item("item", 104, 1, addDrop(town(), 104, 0, 0, 1, 1)); }},
    {"stamina_recovery", [](PaidRequests&) { confirm(selectHouse(), DIALOG_STAMINA_SHORT); }},
    {"event_character", [](PaidRequests&) { confirm(*cityHall(), DIALOG_SCOUT); }},
    {"event_factory_upgrade",
     [](PaidRequests&) { confirm(*eventFactories().front(), DIALOG_FACTORY_UPGRADE); }},
    {"event_factory_savetime",
     [](PaidRequests& test) {
         // All parts lose their icons, not just the first, so that they count as being at work and
         // the dialog has time to save.
         std::ranges::for_each(eventFactories(), [](Build_Object* part) { clearIcon(*part); });
         dialogAbout(*eventFactories().front(), DIALOG_FACTORY_SPEEDUP);
         test.press({"Button_use_left"});
     }},
    {"event_factory_reset",
     [](PaidRequests&) {
         std::ranges::for_each(eventFactories(), [](Build_Object* part) { clearIcon(*part); });
         confirm(select(*eventFactories().front()), DIALOG_FACTORY_PRODUCTION);
     },
     "small", false, 4},
    {"event_collect", [](PaidRequests&) { collect(*eventFactories().front(), ICON_EVENT_PRODUCT); }},
    {"order/mission/force/clear",
     [](PaidRequests&) {
         // The dialog takes the order from its values, not from the building, which is only there
         // because dialogAbout() wants one.
         const auto question = dialogAbout(*cityHall(), DIALOG_ORDER_CRYSTALS);
         question->m_values = {mynetdata->user_order_mission->active_order_mission_id};
         question->button_dialog_ok_Action();
     }},
    {"storage_allin",
     [](PaidRequests& test) {
         test.openPremium({"Button_storage", "Button_dialog_storage"});
     }},
    {"clean_help",
     [](PaidRequests& test) {
         // Comes before the search for a house: during a visit build_objects holds the friend's
         // buildings, and cleaning one of those is clean_help instead of clean.
         test.visit();
         collect(selectHouse(), ICON_DIRTY);
     }},
    {"unlock_site_step_crystal",
     [](PaidRequests& test) {
         MASTER_MISSION& site = *master_site_mission.front();
         // Made directly instead of by dialogAbout(), as the question is about a site and no
         // building belongs to it.
         auto question = gameDialog::create(DIALOG_SITE_CRYSTALS, "", "");
         question->m_siteUnlockId = site.site_unlock_id;
         question->showOn(&town(), 103);
         test.press({"Button_dialog_ok"});
     },
     "small", true},
};

// The refusal comes first in each pair: as it leaves nothing behind, the grant starts from the
// same state. The agreement checked on entering is a precondition, for a difference that exists
// from the start would be blamed on each deed in turn.
TEST_F(PaidRequests, AgreeWithTheServerGrantedOrRefused)
{
    std::size_t done = 0;
    std::set<int> counted;
    for (const char* size : {"small", "full"}) {
        enter(size);
        ASSERT_EQ(difference(own(), booked()), "") << "game | server";
        for (const Deed& deed : kDeeds) {
            if (deed.town == std::string(size)) {
                SCOPED_TRACE(deed.api);
                refuse(deed);
                grant(deed);
                ++done;
            }
        }
        // Gathered before the next town is entered, because wantEverything() sets all progress
        // back to zero.
        for (const auto& mission : master_mission) {
            if (mission->progress_value > 0) {
                counted.insert(mission->clear_action_id);
            }
        }
    }
    // Fails if a deed names a town that is not in the loop above and was therefore never run.
    EXPECT_EQ(done, kDeeds.size());
    for (const int action : kCounted) {
        EXPECT_TRUE(counted.contains(action)) << "no request counts action " << action;
    }
}

// What is open shows what the player has, whoever has changed it.
TEST_F(PaidRequests, OpenListsFollowARefusal)
{
    // Both the refusal and its delay are set before the purchase. Until the answer the open menu
    // has to show the reduced purse and the offer for the next level, and afterwards the old 500
    // crystals and the first offer again, without being opened anew.
    enter("small");
    game->server()->failNext("storage_lvup", {Fault::ErrorCode, 205});
    game->delayAnswer("storage_lvup", 3);
    openPremium({"Button_extension"});
    const auto offer = [&] {
        return game->text("Storage_extension/Text_after").text + " for " +
               game->text("Storage_extension/Text_crystal").text;
    };
    const std::string first = offer();
    press({"Storage_extension/Button_ok", "Button_dialog_ok", "Button_extension"});
    EXPECT_NE(game->text("Text_crystal").text, "500");
    EXPECT_NE(offer(), first);
    game->settle();
    game->frames(2);
    EXPECT_EQ(game->text("Text_crystal").text, "500");
    EXPECT_EQ(offer(), first);
    clear();

    Build_Object& tree = selectDecoration();
    // Kind, colour and level in one number, with one digit each for the last two: kind 1234 in
    // colour 2 at level 3 gives 123423. Dividing by 100 gives the kind back.
    const int code = tree.object_id * 100 + tree.color * 10 + tree.grade;
    town().dasign_storage_action();
    clear();
    town().button_strage_Action();
    mydata->list_tab = searchImageBuildCategoryType(code / 100) == CATEGORY_DECORATION ? 2 : 1;
    town().set_listSize(1);
    const std::string stored = game->text("Text_storage_cout").text;
    game->server()->failNext("user_build_sell", {Fault::ErrorCode, 205});
    town().storage_sell(code, 1, 5);
    // The number falls with the sale itself, before any answer, and returns to the stored text
    // once the refusal is in.
    EXPECT_NE(game->text("Text_storage_cout").text, stored);
    game->settle();
    EXPECT_EQ(game->text("Text_storage_cout").text, stored);
}

TEST_F(PaidRequests, AnOpenQuestionFollowsThePurse)
{
    // Changes only the game's purse while the question stays open. Within two frames its text has
    // to end in the new amount, for instance " / 460", so it cannot have been written once and for
    // all.
    enter("small");
    const auto question = dialogAbout(selectHouse(), DIALOG_SPEEDUP);
    for (const int crystals : {500, 460}) {
        mynetdata->free_cristal = crystals;
        game->frames(2);
        const std::string price = game->text("Message_0").text;
        EXPECT_TRUE(price.ends_with(" / " + std::to_string(crystals))) << price;
    }
}

TEST_F(PaidRequests, ARefusedBackgroundCanBeChosenAgain)
{
    enter("small");
    const int before = shown_town.background_id;
    // The refused round comes first and the granted one starts from the same background. Had the
    // game kept the refused choice somewhere, the second call would not lead away from it as the
    // first did. The last check wants the old background after the refusal and another one after
    // the grant.
    for (const bool refused : {true, false}) {
        if (refused) {
            game->server()->failNext("bg_change", {Fault::ErrorCode, 1010});
        }
        town().changeBgAction();
        EXPECT_NE(shown_town.background_id, before);
        clear();
        EXPECT_EQ(shown_town.background_id == before, refused);
    }
}

// A refusal leaves the mark as it was.
TEST_F(PaidRequests, OnlyWhatIsGrantedMarksTheStorage)
{
    enter("small");
    constexpr int kFlight = 400; // frames, after which a drop has come in
    // The number is the tab that gets the mark: 1 for an exchanged building, 2 for items, whether
    // exchanged or dropped.
    for (const auto& [api, tab] : {std::pair("exchange_object", 1), {"exchange_item", 2}, {"drop_item", 2}}) {
        SCOPED_TRACE(api);
        engine::settings().setInt("new_strage", 0);
        town().storage_count_change(0);
        int marked = 0;
        // Four rounds: an early refusal, a late one, then a zero that stands for no fault at all,
        // and once more a late refusal. The first two must leave no mark; the last must leave the
        // one that the grant in the third round has set.
        for (const double seconds : {0.1, 10.0, 0.0, 10.0}) {
            if (seconds > 0) {
                game->delayAnswer(api, seconds);
                game->server()->failNext(api, {Fault::ErrorCode, 205});
            } else {
                marked = tab;
            }
            std::ranges::find(kDeeds, std::string(api), &Deed::api)->act(*this);
            game->frames(kFlight);
            clear();
            EXPECT_EQ(engine::settings().getInt("new_strage"), marked);
            EXPECT_EQ(town().widgets->Button_Strage->child("btn_new_shop")->visible(), marked > 0);
        }
    }
}

// The player is faster than the answer.
TEST_F(PaidRequests, WhatHasBeenSeenInTheStorageMarksItNoMore)
{
    // The drop is still unanswered when the player opens the storage and sees it. clear() then
    // waits for the answer, which must not set the mark afterwards.
    enter("small");
    game->delayAnswer("drop_item", 10);
    std::ranges::find(kDeeds, std::string("drop_item"), &Deed::api)->act(*this);
    press({"Button_Menu", "Button_Strage"});
    clear();
    EXPECT_EQ(engine::settings().getInt("new_strage"), 0);
}

// Nor does it swallow the next deed, which may be just like this one.
TEST_F(PaidRequests, AnEmptyAnswerLeavesNothingOut)
{
    enter("small");
    for (const char* api : {"cityhall_upgrade", "cityhall_direction", "order/mission/force/clear",
                            "unlock_site_step_crystal", "event_factory_upgrade", "drop_item"}) {
        SCOPED_TRACE(api);
        rest();
        // The fault is meant for the first of the two rounds; the second sends the same deed with
        // a normal answer. If the first were left unsettled, or the second taken for its repeat,
        // game and server would differ by one deed.
        game->server()->failNext(api, {Fault::EmptyBody});
        for (int i = 0; i < 2; ++i) {
            std::ranges::find(kDeeds, std::string(api), &Deed::api)->act(*this);
            clear();
        }
        EXPECT_EQ(difference(own(), booked()), "") << "game | server";
    }
}

// The answers keep apart which of the two was asked for.
TEST_F(PaidRequests, ACityHallIsTurnedWhileItRises)
{
    // Both requests are made before either is answered, and both concern the same hall. The answer
    // to one must neither undo nor swallow the other, so in the end the level is one higher and
    // the direction is 1.
    enter("small");
    const int before = cityHall()->grade;
    int hall = 0, level = 0;
    town().build_central_upgrade(&hall, &level, indexOf(*cityHall()));
    game_cont->cityhall_upgrade(hall, level, {});
    game_cont->cityhall_direction(hall, 1, {});
    clear();
    EXPECT_EQ(shown_town.cityHallInUse().cityhall_lv, before + 1);
    EXPECT_EQ(shown_town.cityHallInUse().cityhall_direction, 1);
}

// Its room would hide what is stored.
TEST_F(PaidRequests, ASmallerCityHallIsRefusedWhileTheStorageIsFull)
{
    enter("full");
    // Only the game is told of the small room and the extra stored building, and no fault is set
    // at the server. It is therefore the game itself that has to turn the change down.
    mynetdata->max_storage = 1;
    town().set_strageObject_init(90000, selectHouse().object_id, 1, 1, 0);
    const int before = shown_town.user_city_hall_id;
    dialogAbout(select(*cityHall()), DIALOG_CITYHALL);
    press({"Button_change", "Button_arraw_right", "Button_dialog_ok", "Button_dialog_ok"});
    EXPECT_EQ(mynetdata->dialog_count, 0) << "a notice, not the question";
    EXPECT_EQ(shown_town.user_city_hall_id, before);
}

// Whoever adds a request with a price adds a deed above.
TEST_F(PaidRequests, AreAllTried)
{
    // Reads the sources of the requests as text and compares them with the table, so a new request
    // with a price cannot be forgotten here.
    std::set<std::string> tried;
    for (const Deed& deed : kDeeds) {
        tried.insert(deed.api);
    }
    // What a stroke of the finger has gathered is sent with the price in it.
    const std::regex call(R"re((?:queue\w*\(\s*(?=[^;]*price)|send\([\w.>-]+, )"([\w/]+)")re",
                          std::regex::icase);
    int found = 0;
    for (const auto& file : std::filesystem::directory_iterator(BRICKHAVEN_SOURCE "/Classes/net")) {
        std::ifstream in(file.path());
        const std::string text(std::istreambuf_iterator<char>(in), {});
        if (file.path().filename().string().starts_with("requests_")) {
            for (std::sregex_iterator it(text.begin(), text.end(), call), end; it != end; ++it, ++found) {
                EXPECT_TRUE(tried.contains((*it)[1])) << (*it)[1];
            }
        }
    }
    // The loop has shown that each call found has a deed. The equal number shows the reverse, that
    // no deed is left whose request has gone from the sources; for this each request has to be
    // written in one place only.
    EXPECT_EQ(found, int(tried.size()));
}

// Meanwhile the player has the same building in hand, or a question about it open.
TEST_F(PaidRequests, NothingWorksOnABuildingThatARefusalTakesAway)
{
    enter("small");
    // Each function does something with the building that its request is about, while the answer
    // is on its way: a question about the house or the hall, the stored tree taken in hand, the
    // new house about to be moved. The last two rely on the newest object being at the back of its
    // list.
    constexpr std::pair<const char*, void (*)()> kMeanwhile[] = {
        {"user_build_upgrade", [] { dialogAbout(selectHouse(), DIALOG_UPGRADE); }},
        {"cityhall_upgrade",
         [] { gameDialog::create(DIALOG_CITYHALL_UPGRADE, "", "")->showOn(&town(), 103); }},
        {"storage_in",
         [] {
             const Build_Object& tree = *strage_objects.back();
             mydata->placing_code = StoredKind{tree.object_id, tree.color, tree.grade}.code();
             mydata->list_index = 0;
             mydata->scene_mode = SCENE_STORAGE_LIST;
             town().select_strageObject(0, 0);
         }},
        {"user_build_object2",
         [] {
             select(*build_objects.back());
             mydata->scene_mode = SCENE_DESIGN_SELECTED;
             mydata->lead = build_objects.back();
         }},
    };
    for (const auto& [api, act] : kMeanwhile) {
        SCOPED_TRACE(api);
        rest();
        const State before = own();
        // Long enough for the deed, the closing of its news and the second action to be over
        // before the refusal arrives.
        game->delayAnswer(api, 20);
        game->server()->failNext(api, {Fault::ErrorCode, 205});
        std::ranges::find(kDeeds, std::string(api), &Deed::api)->act(*this);
        game->frames(12);
        game->tap("Button_dialog_ok"); // the news of it
        game->frames(12);
        act();
        // Makes sure that something is really open or in hand now; otherwise the checks after the
        // refusal would pass for nothing.
        EXPECT_TRUE(selectedObject() || objectInHand() || gameDialog::openDialogs() > 0);
        game->settle();
        EXPECT_TRUE(game->tap("Button_dialog_ok")) << "the server's reason";
        game->frames(12);
        EXPECT_EQ(gameDialog::openDialogs(), 0);
        EXPECT_FALSE(selectedObject() || objectInHand());
        // The mode has to go with the building, or the next tap would be taken for the move of one
        // that is no longer there.
        EXPECT_NE(mydata->scene_mode, SCENE_DESIGN_SELECTED);
        clear();
        EXPECT_EQ(difference(own(), before), "") << "after a refusal | before it";
    }
}

TEST_F(PaidRequests, AQuestionThatIsSettledMeanwhileSellsNothing)
{
    enter("small");
    MASTER_MISSION& site = *master_site_mission.front();
    UserOrderMissionData& orders = *mynetdata->user_order_mission;
    // No step done and no stamina left, so that the questions below have something to offer when
    // they are opened.
    site.step_count = 0;
    mynetdata->stamina = 0;
    const struct
    {
        DialogKind kind;
        // Some of the functions capture local references, so a plain pointer as in Deed would not
        // do. The cases build on each other: the first leaves order 2 active, and the second
        // question is opened about that one.
        std::function<void()> settle;
    } cases[] = {
        {DIALOG_ORDER_CRYSTALS, [&] { orders.active_order_mission_id = 2; }},
        {DIALOG_ORDER_CRYSTALS,
         [&] {
             for (const auto& product : orders.order_mission_data[1]->production_data) {
                 product->production_quantity = 99;
             }
         }},
        {DIALOG_STAMINA_SHORT, [] { mynetdata->stamina = mynetdata->max_stamina; }},
        {DIALOG_SITE_WORK, [&] { site.step_count = site.step_num; }},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.kind);
        auto question = gameDialog::create(one.kind, "", "");
        // Holds the order that was active when the question was opened. In the first case another
        // one is active by the time of the OK, and the two no longer match.
        question->m_values = {orders.active_order_mission_id};
        question->m_siteUnlockId = site.site_unlock_id;
        question->showOn(&town(), 103);
        one.settle();
        // Read after the settling, so that only what the OK does can make a difference.
        const State before = own();
        question->button_dialog_ok_Action();
        EXPECT_TRUE(picoobj.empty() && !isShowOn(town()));
        EXPECT_EQ(difference(own(), before), "");
    }
}

// The server knows only of what it has answered.
TEST_F(PaidRequests, TheFirstAnswersLeaveWhatLaterDeedsHaveChanged)
{
    enter("small");
    rest();
    // The delayed request is made first and keeps the later ones waiting, so the seven deeds pile
    // up behind it and are answered one after another.
    game->delayAnswer("order/mission/get", 20);
    game_cont->order_mission_get();
    for (const char* api : {"cityhall_upgrade", "storage_lvup", "production_collect", "collect", "clean",
                            "cityhall_upgrade", "production_collect"}) {
        std::ranges::find(kDeeds, std::string(api), &Deed::api)->act(*this);
        while (game->tap("Button_dialog_ok")) { // its news
            game->frames(12);
        }
    }
    const State shown = own();
    ASSERT_GE(picoobj.size(), 7u);
    // Goes on frame by frame, to catch even a short relapse. After two upgrades of the hall the
    // game shows two levels more, while the answer to the first one tells of a single level;
    // taking that over would show here. A dialog ends the loop, and clear() deals with it.
    while (!picoobj.empty() && gameDialog::openDialogs() == 0) {
        game->frames(1);
        ASSERT_EQ(difference(own(), shown), "") << picoobj.size() << " requests before the last answer";
    }
    clear();
    EXPECT_EQ(difference(own(), booked()), "") << "game | server";
}

// The first one is refused after the second has been asked for, which stands on it.
TEST_F(PaidRequests, WhatFollowsARefusedOneGoesWithIt)
{
    enter("small");
    for (const char* api : {"user_build_upgrade", "storage_lvup", "cityhall_upgrade"}) {
        SCOPED_TRACE(api);
        const Deed& deed = *std::ranges::find(kDeeds, std::string(api), &Deed::api);
        rest();
        const State before = own();
        game->server()->clearReceived();
        game->delayAnswer(api, 20);
        game->server()->failNext(api, {Fault::ErrorCode, 205});
        deed.act(*this);
        // Only the news is closed, the answer is still far off. The second deed thus starts from
        // the level that the first one merely promises.
        press({"Button_dialog_ok"}); // the news of it
        deed.act(*this);
        EXPECT_NE(difference(own(), before), "");
        clear();
        EXPECT_EQ(difference(own(), before), "") << "after a refusal | before it";
        EXPECT_EQ(difference(own(), booked()), "") << "game | server";
        // Just one of the two was heard by the server: the second is dropped in the game instead
        // of being sent and refused as well.
        EXPECT_EQ(game->server()->count(deed.api), 1);
    }
}

// So it does when the player is asked whether to send the first one again, and gives it up.
TEST_F(PaidRequests, WhatFollowsOneThatIsGivenUpGoesWithIt)
{
    for (const char* api : {"user_build_upgrade", "storage_lvup", "cityhall_upgrade"}) {
        SCOPED_TRACE(api);
        // A new game for each round, because giving up ends the scene and leaves no town to go on
        // in.
        enter("small");
        const Deed& deed = *std::ranges::find(kDeeds, std::string(api), &Deed::api);
        // Taken from the server, as there is no scene whose state could be compared once the
        // player has given up.
        const State before = booked();
        game->server()->clearReceived();
        game->delayAnswer(api, 20);
        // Another code than in the test above: with this one the game asks the player, and the
        // cancel button below is the answer.
        game->server()->failNext(api, {Fault::ErrorCode, 5000});
        deed.act(*this);
        press({"Button_dialog_ok"}); // the news of it
        deed.act(*this);
        game->settle();
        press({"Button_dialog_cancel"});
        ASSERT_TRUE(game->until([] { return !gameScene::sharedGameScene(); }));
        EXPECT_EQ(difference(before, booked()), "") << "before | after it was given up";
        EXPECT_EQ(game->server()->count(api), 1);
    }
}

} // namespace
