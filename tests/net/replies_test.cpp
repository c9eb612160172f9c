#include "replies_test.h"
#include "scene/shows.h"
#include "scene/town_widgets.h"

#include "engine/settings.h"
#include "missions/raids_and_orders.h"
#include "missions/request_progress.h"
#include "net/requests.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/city_records.h"
#include "records/event_records.h"
#include "records/kept_counts.h"
#include "records/limits.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "records/town.h"
#include "shop/gacha_confirm.h"
#include "standin/server/company.h"
#include "town/harvest.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace {

// Gives a reference into the reply itself, so that what is changed through it reaches the client.
// The path has to exist: operator[] would insert a null for an unknown name, and get() fails on
// that.
picojson::object& member(picojson::object& object, const char* name)
{
    return object[name].get<picojson::object>();
}

// The first row of a table in a reply: it names the columns in the order in which the rows below
// give their cells.
picojson::value header(std::initializer_list<const char*> names)
{
    return picojson::value(picojson::array(names.begin(), names.end()));
}

// Finds a building of the shown town by its id, or gives null. The object still belongs to
// build_objects, so the pointer must not be used after the town has been cleared or loaded anew.
const Build_Object* placed(int instance_id)
{
    const auto object = std::ranges::find_if(
        build_objects, [&](const auto& other) { return other->instance_id == instance_id; });
    return object == build_objects.end() ? nullptr : object->get();
}

// --- the player's town ------------------------------------------------------------------------------

TEST_F(ReplyTest, TheTownArrivesAsTheServerKeepsIt)
{
    const standin::Player& player = m_world.player;
    // Set on the server's side before loading, so that the switched-off push setting can only have
    // come to the client with the reply.
    m_world.player.option.flg_push = "0";
    loadTown();
    EXPECT_EQ(m_server.violations, std::vector<std::string>{});
    const standin::City& city = player.cities.front();
    EXPECT_EQ(build_objects.size(), city.buildings.size() + city.central_object.size() + 1); // and the hall
    EXPECT_EQ(strage_objects.size(), player.storage.size() + player.central_object_storage.size());
    EXPECT_EQ(mynetdata->coin, player.money);
    EXPECT_EQ(mynetdata->city_lv, player.city_lv);
    EXPECT_EQ(mynetdata->max_stamina, player.max_stamina);
    EXPECT_EQ(ownTown().disp_user_id, player.disp_user_id);
    EXPECT_EQ(searchItemVolume(101), m_world.itemVolume(101));
    EXPECT_EQ(area_check.size(), player.city_site.size());
    EXPECT_EQ(mynetdata->popup_check, 0);
    EXPECT_FALSE(mynetdata->flg_push);
    EXPECT_GT(category_limit[0][0], 0);
}

TEST_F(ReplyTest, ATownReplyThatBreaksOffIsTakenBack)
{
    // Each round removes one member from the reply, so that reading fails at a different place
    // with other parts of the town already taken in. Whatever was read before the break must be
    // gone again, or the second reply would add the same buildings, stored objects and sites once
    // more.
    const char* const broken[] = {"award", "city_site", "storage", "nickname"};
    for (const char* name : broken) {
        SCOPED_TRACE(name);
        m_change = [name](const std::string&, picojson::object& reply) {
            member(member(reply, "data"), "UserStatusData").erase(name);
        };
        game_cont->user_get();
        turn(3);
        EXPECT_EQ(mynetdata->game_state, CONNECT_ERROR);
        EXPECT_EQ(dialogs(*m_town).size(), 1u);
        // Must come before the queues are freed: the repeated request would otherwise get the same
        // damaged reply and fail again.
        m_change = nullptr;
        connection::freeQueues(); // the player's OK
        run();
        const std::size_t whole = build_objects.size(), stored = strage_objects.size();
        // The exact sum shows that nothing was read twice: the buildings, the central objects and
        // one city hall.
        EXPECT_EQ(whole, m_world.player.cities.front().buildings.size() +
                             m_world.player.cities.front().central_object.size() + 1);
        EXPECT_EQ(stored, m_world.player.storage.size() + m_world.player.central_object_storage.size());
        EXPECT_EQ(area_check.size(), m_world.player.city_site.size());
        m_town->clearGameData(false);
    }

    // The map that the player has chosen stays so over the second reply.
    shown_town.map_id = 1;
    // Both values are set before the request that breaks off and looked at only after the second
    // reply. A map choice lost while the first reply was taken back would therefore show here, and
    // so would a flag that is never reset.
    mynetdata->visit_reply_flag = true;
    m_change = [](const std::string&, picojson::object& reply) {
        member(member(reply, "data"), "UserStatusData").erase("award");
    };
    game_cont->user_get();
    turn(3);
    m_change = nullptr;
    connection::freeQueues();
    run();
    EXPECT_EQ(shown_town.map_id, 1);
    EXPECT_FALSE(mynetdata->visit_reply_flag);
}

// One damaged row must neither empty the town nor be taken for fewer citizens.
TEST_F(ReplyTest, ABuildingThatCannotBeReadIsLeftOut)
{
    // One cell to spoil: city is the index in city_all, where 0 is the town that is shown and 1
    // the copy added below, and column is the name looked up in the table's header.
    struct Damage
    {
        const char* name;
        std::size_t city;
        picojson::value cell;
        const char* column = "x";
    };
    const Damage damages[] = {{"no number", 0, picojson::value("?")},
                              {"outside the town", 0, picojson::value(1e6)},
                              {"on another map", 1, picojson::value("?"), "grade"}};
    for (const Damage& damage : damages) {
        SCOPED_TRACE(damage.name);
        m_change = [&damage](const std::string& api, picojson::object& reply) {
            if (api != "user_get") {
                return;
            }
            auto& cities = member(member(reply, "data"), "UserStatusData")["city_all"].get<picojson::array>();
            cities.push_back(cities.front()); // the same buildings on another map
            // The copy gets its own map, so its buildings do not count among the shown ones. The
            // reference to the rows is taken only after push_back, which may move the cities to
            // other memory.
            cities.back().get<picojson::object>()["map_id"] = picojson::value(1.0);
            auto& rows = cities[damage.city].get<picojson::object>()["bullding"].get<picojson::array>();
            const auto& names = rows[0].get<picojson::array>();
            // Row 0 holds the column names, so the position of the name there is the position of
            // the cell in the rows below. Row 2 is thus the second building, and only one of its
            // cells is changed.
            const auto x = std::ranges::find(names, picojson::value(damage.column)) - names.begin();
            rows[2].get<picojson::array>()[std::size_t(x)] = damage.cell;
        };
        loadTown();
        // With the damage in city 0 exactly one building is missing; with the damage on the other
        // map all of the shown town's buildings are there. Either way the town counts as not
        // whole, so that nobody takes the smaller number for the true one.
        EXPECT_EQ(build_objects.size(), m_world.player.cities.front().buildings.size() - (damage.city == 0) +
                                            m_world.player.cities.front().central_object.size() + 1);
        EXPECT_FALSE(shown_town.town_is_whole);
        m_town->clearGameData(false);
    }

    // Nor is a town without any buildings table an empty one.
    m_change = nullptr;
    // Loading an undamaged town first shows that the flag turns true again, so the false further
    // down comes from the missing table and not from the rounds above.
    loadTown();
    EXPECT_TRUE(shown_town.town_is_whole);
    m_town->clearGameData(false);
    m_change = [](const std::string&, picojson::object& reply) {
        auto& status = member(member(reply, "data"), "UserStatusData");
        // The key is spelled here as it is in the reply. With another spelling erase would remove
        // nothing, the town would stay whole and the check below would fail.
        status["city_all"].get<picojson::array>().front().get<picojson::object>().erase("bullding");
    };
    loadTown();
    EXPECT_FALSE(shown_town.town_is_whole);
}

TEST_F(ReplyTest, ABuildingsCountsAreKeptToWhatItCanHave)
{
    auto& buildings = m_world.player.cities.front().buildings;
    auto& house = *std::ranges::find_if(buildings, [](const auto& one) { return hasColors(one.object_id); });
    // One value far above and one below what is allowed. The largest int must come out as the
    // highest number of cleanings, the highest grade of this house and colour 5; -7 must come out
    // as 0 cleanings, grade 1 and colour 1.
    for (const int count : {std::numeric_limits<int>::max(), -7}) {
        house.clean_count = house.grade = house.color = count;
        // The same house also lies in the storage, as its only object, because stored objects are
        // read from another list and need the same limits. With the central storage emptied, at(0)
        // below is sure to be this one.
        m_world.player.storage = {{9001, house.object_id, count, count}};
        m_world.player.central_object_storage.clear();
        m_town->clearGameData(false);
        loadTown();
        const Build_Object *standing = placed(house.instance_id), *stored = strage_objects.at(0).get();
        EXPECT_EQ(standing->clean_count, count > 0 ? kMostCleanings : 0);
        for (const Build_Object* object : {standing, stored}) {
            EXPECT_EQ(object->grade, count > 0 ? searchImageUpgradeMax(house.object_id) : 1);
            EXPECT_EQ(object->color, count > 0 ? 5 : 1);
        }
    }
}

// Every cell of a list's last row: of tables with a header, and of lists of objects.
void eachCell(picojson::value& value, const std::string& way,
              const std::function<void(picojson::value&, const std::string&)>& use)
{
    // An object is searched member by member, and the way grows by each name, so a failure can
    // tell where the damaged cell was. The callback gets a member itself only when its name begins
    // with a digit; such an object is a list with numbers for keys, so the number is left out of
    // the way.
    if (value.is<picojson::object>()) {
        for (auto& [name, member] : value.get<picojson::object>()) {
            if (std::isdigit(static_cast<unsigned char>(name.front()))) { // a list all the same
                use(member, way);
            }
            eachCell(member, way + "/" + name, use);
        }
    } else if (value.is<picojson::array>() && !value.get<picojson::array>().empty()) {
        // Only the last row is used, as the rows of one list are read alike. In a table this also
        // leaves the header alone as long as a row follows it. The row as a whole is offered
        // first, then its cells; lists within the cells are searched only where the row is an
        // object.
        picojson::value& row = value.get<picojson::array>().back();
        use(row, way);
        if (row.is<picojson::object>()) {
            for (auto& [name, cell] : row.get<picojson::object>()) {
                use(cell, way + "/" + name);
                eachCell(cell, way + "/" + name, use);
            }
        } else if (row.is<picojson::array>()) {
            for (picojson::value& cell : row.get<picojson::array>()) {
                use(cell, way);
            }
        }
    }
}

// Nor may any other one stop the start, whichever cell of it is damaged.
TEST_F(ReplyTest, NoDamagedRowStopsTheStart)
{
    // Gives lists that might be empty a row of default values, because an empty list has no cell
    // to damage and its reading would go untested.
    standin::Player& player = m_world.player;
    player.mission.emplace_back();
    player.storage.emplace_back();
    player.central_object_storage.emplace_back();
    player.build_history.emplace_back();
    player.site_steps.emplace_back();
    player.orders.order_mission_data.emplace_back().production_data.emplace_back();
    player.orders.friend_coop_data.emplace_back();
    m_world.present("coin", 0, 1, 1);
    loadTown();
    connection& c = *game_cont;
    c.event_init();
    run();
    // The name has to be that of the api which the call asks, since m_change damages only replies
    // with this name. With a wrong one no cells are counted, and the check after the loop fails.
    const std::pair<std::string, std::function<void()>> requests[] = {
        {"user_get", [&] { c.user_get(); }},
        {"notification_get", [&] { c.notification_get_check(); }},
        {"event_factory_info", [&] { c.event_factory_info(mynetdata->event_id); }},
        {"order/mission/get", [&] { c.order_mission_get(); }},
        {"admin_present_list", [&] { c.admin_present_list(); }},
        {"present_list", [&] { c.present_box(); }}};
    for (const auto& [request, ask] : requests) {
        std::size_t cells = 0, wanted = 0; // each in its turn
        std::string name;
        m_change = [&](const std::string& api, picojson::object& reply) {
            if (api != request) {
                return;
            }
            // The cells are gathered first and one is overwritten afterwards. Overwriting during
            // the search would change the very lists being searched. The first reply also sets the
            // number of cells, which decides how many rounds the loop makes: with 40 cells the
            // request is sent 40 times, each time with another cell replaced by a plain true.
            std::vector<std::pair<picojson::value*, std::string>> all;
            eachCell(reply.at("data"), api,
                     [&](picojson::value& cell, const std::string& way) { all.emplace_back(&cell, way); });
            cells = all.size();
            if (wanted < cells) {
                name = all[wanted].second;
                *all[wanted].first = picojson::value(true);
            }
        };
        do {
            // Only this request fills the town from the start. The others are read into the town
            // that is already there.
            if (request == "user_get") {
                m_town->clearGameData(false);
            }
            ask();
            turn(3);
            EXPECT_NE(mynetdata->game_state, CONNECT_ERROR) << name;
            // Damage anywhere else must leave the town standing with its many buildings. Damage
            // within city_all may cost buildings, even all of them, as long as the start does not
            // end in an error.
            EXPECT_TRUE(build_objects.size() > 100 || name.find("/city_all") != std::string::npos) << name;
            connection::clearQueues();
            dialogs(*m_town);
        } while (++wanted < cells);
        // Without this a request that was never answered, or whose reply held no lists, would pass
        // after a single round.
        EXPECT_GT(cells, 3u) << request;
    }
}

TEST_F(ReplyTest, BuildingsGoOnWhereTheyWere)
{
    standin::Building& building = m_world.player.cities.front().buildings.front();
    building.object_id = 10; // a house
    const int period = searchImageCreatetime(building.object_id, 1, 0);
    ASSERT_GT(period, 0);
    const std::string built = m_world.date(m_now - 10);
    // The building was finished ten seconds ago, and 300 frames stand for these ten seconds, so 30
    // make one second. Due in ten seconds therefore means period - 300. A due time of period
    // seconds ahead is 30 times as long as the work itself and gives 0. From the year 1700 on
    // there would be some 300 thousand million frames, more than an int holds, so the count stops
    // at 1 << 30. If the building is both dirty and broken, the icon shows broken.
    struct
    {
        const char* what;
        std::optional<std::string> due;
        std::optional<std::string> dirty;
        int broken;
        int frames, icon;
    } const cases[] = {
        {"no due time counts from the building", {}, {}, 0, 300, ICON_NONE},
        {"the open end is none", kOpenEnd, {}, 0, 300, ICON_NONE},
        {"due in ten seconds", m_world.date(m_now + 10), {}, 0, period - 300, ICON_NONE},
        {"due after more than it takes", m_world.date(m_now + period), {}, 0, 0, ICON_NONE},
        {"due for ages", "1700-01-01 00:00:00", built, 0, 1 << 30, ICON_DIRTY},
        {"dirty and broken", {}, built, 1, 300, ICON_BROKEN},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        building.buiid_at = built;
        building.collection_time = c.due;
        building.clean_at = c.dirty;
        building.flg_repair = c.broken;
        loadTown();
        const Build_Object* object = placed(building.instance_id);
        ASSERT_TRUE(object);
        EXPECT_EQ(object->work_frames, c.frames);
        EXPECT_EQ(object->icon_state, c.icon);
        m_town->clearGameData(false);
    }
}

TEST_F(ReplyTest, NewObjectsGetTheirIds)
{
    loadTown();
    const std::size_t before = build_objects.size();
    // Placed on the client alone, with kIdBuilt in place of an id. The request after it names the
    // same two places in the same order.
    for (int i = 0; i < 2; ++i) {
        m_town->set_buildObject_init(kIdBuilt, 71, 50 + i, 50, 0, 1, 1);
    }
    game_cont->user_build_object(0, 0, 0, 1, 0, {{50, 50, 0}, {51, 50, 0}}, true, 1, 71, {});
    run();
    const auto& buildings = m_world.player.cities.front().buildings;
    // The ids are handed out in the order of placing: the first object gets the id of the server's
    // last building but one, the second that of its last.
    EXPECT_EQ(build_objects[before]->instance_id, buildings[buildings.size() - 2].instance_id);
    EXPECT_EQ(build_objects[before + 1]->instance_id, buildings.back().instance_id);

    m_town->set_buildObject_init(kIdCombined, 26, 54, 50, 0, 1, 1);
    // These are the ids just learned from the server. The combination could not name its materials
    // while they still had placeholders.
    const std::vector<int> materials{build_objects[before]->instance_id,
                                     build_objects[before + 1]->instance_id};
    queueGameRequest("user_build_combine", {{"object_combine_id", 1},
                                            {"map_id", 0},
                                            {"object_direction", 0},
                                            {"object_x", 54},
                                            {"object_y", 50},
                                            {"user_object_ids", numbers(materials)}});
    run();
    EXPECT_EQ(build_objects.back()->instance_id, m_world.player.cities.front().buildings.back().instance_id);
    // Back at 0 once the combined building has its id.
    EXPECT_EQ(mynetdata->new_user_object_id, 0);

    // The objects expected from the exchange are noted before the request. The answer puts them
    // into the storage in the order of their slots and empties the first slot, so that a later
    // answer does not store it again.
    mydata->pending_storage_objects[0] = 13;
    mydata->pending_storage_objects[1] = 14;
    game_cont->exchange_object(71, 3, {});
    run();
    ASSERT_GE(strage_objects.size(), 2u);
    EXPECT_EQ(strage_objects[strage_objects.size() - 2]->object_id, 13);
    EXPECT_EQ(strage_objects.back()->object_id, 14);
    EXPECT_EQ(mydata->pending_storage_objects[0], 0);
}

// The town is read again right behind a deed that a citizen has asked for.
TEST_F(ReplyTest, WhatIsDoneBeforeTheTownIsReadAgainCounts)
{
    loadTown();
    MASTER_MISSION& request = *master_mission.front();
    // Makes the first request a running one that the player's level allows. A target of ten leaves
    // room for the two actions counted below, so it is not completed halfway.
    request.mission_type_id = 2;
    request.mission_city_lv = 0;
    request.clear_action_value = 10;
    request.status = MISSION_RUNNING;
    startMission(request);
    run();
    const int before = request.progress_value;
    // The action is queued together with its deed, and the town is read again without waiting for
    // anything in between. The progress must survive a reply that overwrites the player's records.
    game_cont->cityhall_direction(shown_town.user_city_hall_id, 1,
                                  {.actions = {{{request.clear_action_id, request.clear_action_key}, 1}}});
    loadTown();
    EXPECT_EQ(request.progress_value, before + 1);
    // Now the progress is reported before the town is read. The server's number already includes
    // the action, so adding the waiting one to it again would give before + 2.
    m_town->checkSendMissionAction(true);
    loadTown();
    EXPECT_EQ(request.progress_value, before + 1) << "as the server has it";

    // Also when its award is the last to be answered: the player may leave as soon as nothing waits.
    game_cont->cityhall_direction(shown_town.user_city_hall_id, 0,
                                  {.awards = {{AWARD_BUILT, 1}},
                                   .actions = {{{request.clear_action_id, request.clear_action_key}, 1}}});
    run();
    // Looks at what was sent, not only at what was counted: by the time run() has nothing left to
    // do, the second action must have reached the server too.
    EXPECT_EQ(request.sent_progress_value, before + 2);
}

TEST_F(ReplyTest, ANewLevelIsAnnouncedOnce)
{
    loadTown();
    const int level = mynetdata->city_lv;
    // Lets the server report a level and returns how many requests this caused. The level is
    // captured by value because m_change stays set after the call. The calls build on each other:
    // each one leaves the reported level as the player's own, and the next is compared with it.
    const auto report = [&](int reached) {
        m_change = [reached](const std::string& api, picojson::object& reply) {
            if (api == "satisfaction_update") {
                member(reply, "data")["city_lv"] = picojson::value(double(reached));
            }
        };
        m_server.received.clear();
        lvup_object_list.clear();
        game_cont->satisfaction_update(1, "", "", 0);
        mynetdata->satisfaction_dirty = true;
        run();
        EXPECT_FALSE(mynetdata->satisfaction_dirty);
        EXPECT_EQ(mynetdata->city_lv, reached);
        return m_server.received.size();
    };
    // The same level again: one request, its answer, and no announcement.
    EXPECT_EQ(report(level), 1u);
    EXPECT_TRUE(lvup_object_list.empty());

    subcategory_level_overflow[0][0] = 1; // had no room under the old limit
    EXPECT_EQ(report(level + 1), 3u);     // asks for notifications and stamina
    EXPECT_EQ(subcategory_level_overflow[0][0], 0);
    EXPECT_EQ(mynetdata->satisfaction_total, -1) << "the town is counted again";
    ASSERT_FALSE(lvup_object_list.empty());
    EXPECT_EQ(lvup_object_list.front()->entry_kind, LEVELUP_POPULATION);
    // rfind with position 0 compares only the beginning, so the text after it, with the new
    // figures, is left open.
    EXPECT_EQ(lvup_object_list.front()->name.rfind("あなたの町は人口『", 0), 0u);
    const picojson::value* row = findMasterRow("master_city_lv", "city_lv", level + 1);
    // The new limit comes from the row of the level reached, not from the reply.
    EXPECT_EQ(mynetdata->max_stamina, columnInt(*row, "max_stamina"));

    // With this set, a higher level is taken over silently: no announcement and no further
    // requests, so one request instead of three.
    mynetdata->login_bonus_received = true; // an account taken over
    EXPECT_EQ(report(level + 2), 1u);
    EXPECT_TRUE(lvup_object_list.empty());
    // For a level without a row in the table the number is still taken over, as report() checks,
    // but nothing else is asked.
    EXPECT_EQ(report(200), 1u); // no such level
}

TEST_F(ReplyTest, NotificationsLightTheRightBadges)
{
    loadTown();
    engine::Button* friends = m_town->widgets->Button_Friend = m_town->add(engine::make<engine::Button>());
    engine::Button* events = m_town->widgets->Button_Event = m_town->add(engine::make<engine::Button>());
    for (engine::Button* button : {friends, events}) {
        // The badge is a child of the button, found by this name. Without it there would be
        // nothing to show or hide.
        button->add(engine::make<engine::Sprite>(), 0, "btn_new_shop");
    }
    // Notices up to these ids count as seen, 10 for friends and 20 for the event. A gift with id
    // 11 lights the badge and one with id 10 does not. A friend notice at place 1 with id 25 lies
    // above both marks and lights both badges, while mission_clear and bbs at the same place light
    // only the event's.
    mynetdata->repo_id = 10;
    mynetdata->ev_repo_id = 20;
    struct
    {
        const char* code;
        int id, place;
        const char* from;
        bool friend_badge, event_badge;
    } const cases[] = {
        {"friend", 15, 0, "", true, false}, {"friend", 25, 1, "1", true, true},
        {"gift", 11, 0, "1", true, false},  {"gift", 10, 0, "1", false, false},
        {"help", 30, 0, "", false, false},  {"mission_clear", 25, 1, "1", false, true},
        {"bbs", 25, 1, "1", false, true},   {"friend_accept", 99, 0, "1", false, false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.code) + " " + std::to_string(c.id));
        // Both badges are put out before each case, or the light of the case before would still be
        // seen.
        m_town->friend_count_change(0);
        m_town->event_count_change(0);
        m_change = [&](const std::string&, picojson::object& reply) {
            // A table of one notice: the cells stand in the order of the header, so a column added
            // above needs its cell here at the same place.
            member(reply, "data")["NotificationData"] = picojson::value(picojson::array{
                header({"notice_code", "noification_id", "notice_place", "disp_user_id", "user_name",
                        "external_id", "notification_at", "notification_date"}),
                picojson::value(picojson::array{picojson::value(c.code), picojson::value(double(c.id)),
                                                picojson::value(double(c.place)), picojson::value(c.from),
                                                picojson::value("name"), picojson::value(0.0),
                                                picojson::value(0.0), picojson::value("")})});
        };
        game_cont->notification_get_check();
        run();
        EXPECT_EQ(friends->child("btn_new_shop")->visible(), c.friend_badge);
        EXPECT_EQ(events->child("btn_new_shop")->visible(), c.event_badge);
        // The id is kept for notices that light no badge as well, and it follows the latest reply
        // even when that id is lower, as with 15 after 25 the other way round.
        EXPECT_EQ(engine::settings().getInt("last_notification_id"), c.id);
    }
    EXPECT_EQ(mynetdata->friend_accept, 99);
}

// --- what a reply pays or gives is what the server has booked -----------------------------------------

TEST_F(ReplyTest, TheBooksAgreeWithTheServers)
{
    // Everything the steps spend is put on the server's side before loading, so both books start
    // out equal. Both spellings of the crystal type occur among the presents, as each has to be
    // booked as crystals.
    m_world.player.free_cristal = 500;
    m_world.player.raid = {};
    for (const char* type : {"coin", "crystal", "cristal", "citymedal", "item"}) {
        m_world.present(type, 102, 7, -1);
    }
    for (int piece = 1; piece <= 5; ++piece) {
        m_world.addItem(piece, 5);
    }
    loadTown();
    Window* window = m_layer->add(engine::make<Window>());
    connection& town = *game_cont;
    mynetdata->gasha_id = 1;
    mynetdata->raid_panel_cost = 5;
    // The order counts: a purchase is finished with the charge_log_id that the step before it has
    // brought. The lambda reads that id only when its step runs, after run() has settled the
    // earlier one.
    struct
    {
        const char* what;
        std::function<void()> act;
    } const steps[] = {
        {"exchange crystals", [&] { town.exchange_cristal(3); }},
        {"draw once", [&] { window->net.exec_gasha(1, 1, 1); }},
        {"draw eleven", [&] { window->net.exec_gasha(1, 11, 1); }},
        {"draw by ticket", [&] { window->net.exec_gasha(1, 1, 2); }},
        {"use a potion", [&] { town.item_use_stamina("FULL"); }},
        {"use a small one", [&] { town.item_use_stamina("HALF"); }},
        {"open a panel", [&] { town.raid_panel_open("1", "1", "0"); }},
        {"buy crystals", [&] { town.cristal_prebuy(10); }},
        {"bought", [&] { town.cristal_buy("data", "signature", mynetdata->charge_log_id); }},
        {"presents",
         [&] {
             town.present_box();
             run();
             // Takes the list over, so the presents stay alive here whatever happens to
             // present_list.
             const auto listed = std::exchange(present_list, {});
             for (const auto& present : listed) { // the box may be opened anew meanwhile
                 // The present is put back alone, since present_unseal gets 0 as its place in the
                 // list. The list is emptied again before the answer comes, so the booking cannot
                 // depend on finding the present there.
                 present_list.push_back(std::make_unique<PRESENT_LIST>(*present));
                 town.present_unseal(0, present->present_id);
                 present_list.clear();
                 run();
             }
         }},
    };
    // Compared after every step and not just at the end, so that a wrong booking is reported with
    // the step that made it and two errors cannot cancel out.
    for (const auto& step : steps) {
        SCOPED_TRACE(step.what);
        step.act();
        run();
        const standin::Player& player = m_world.player;
        EXPECT_EQ(crystalAll(), player.cristal + player.free_cristal);
        EXPECT_EQ(mynetdata->coin, player.money);
        EXPECT_EQ(mynetdata->citymedal, player.citymedal);
        for (const int item : {1, 2, 3, 4, 5, 101, 102, 104, 105}) {
            EXPECT_EQ(searchItemVolume(item), m_world.itemVolume(item)) << item;
        }
        EXPECT_EQ(strage_objects.size(), player.storage.size() + player.central_object_storage.size());
        EXPECT_EQ(m_server.violations, std::vector<std::string>{});
    }
    // No purchase is left open: the flag that marks one is back at 0 after the buying steps.
    EXPECT_EQ(engine::settings().getInt("kakin_charge_log_flag"), 0);
}

// The building in it comes with the answer.
TEST_F(ReplyTest, APresentWithoutAnAnswerIsAskedForAgain)
{
    constexpr int kHouse = 1;
    // One present holds a building and the other coins. The building shows whether its id arrives
    // with the repeated answer, the coins whether they are booked once only.
    m_world.present("object", kHouse, 1, -1);
    m_world.present("coin", 0, 500, -1);
    loadTown();
    game_cont->present_box();
    run();
    // As above, one present at a time lies in the list at place 0. Here the list is emptied only
    // after the repeated request has been answered.
    for (const auto& present : std::exchange(present_list, {})) {
        present_list.push_back(std::make_unique<PRESENT_LIST>(*present));
        game_cont->present_unseal(0, present->present_id);
        runAskingAgain();
        present_list.clear();
    }
    EXPECT_EQ(strage_objects.back()->object_id, kHouse);
    // The id must be the server's: without it the stored building could not be named in later
    // requests.
    EXPECT_EQ(strage_objects.back()->instance_id, m_world.player.storage.back().instance_id);
    EXPECT_EQ(mynetdata->coin, m_world.player.money);
}

TEST_F(ReplyTest, ADrawCountsAlsoWhenItsWindowIsClosed)
{
    loadTown();
    mynetdata->gasha_id = 1;
    const int crystals = crystalAll();
    gachaConfPopup* other = m_layer->add(engine::make<gachaConfPopup>(GACHA_CRYSTALS, 1));
    // This window waits for a draw of its own, and the result of the closed window's draw must not
    // be handed to it.
    other->pop_end = [](const std::vector<StGachaInfo>&) { ADD_FAILURE() << "not its draw"; };
    Window* window = m_layer->add(engine::make<Window>());
    emptyNextAnswer(); // the next one tells the same
    // The request is sent, its window is closed, and only then does anything run. The first answer
    // is empty, so the draw is asked for again, and its 5 crystals must still be gone just once.
    window->net.exec_gasha(1, 1, 1);
    window->removeFromParent();
    run();
    EXPECT_EQ(crystalAll(), crystals - 5);
    EXPECT_EQ(mynetdata->menu_state, CONNECT_IDLE);
}

// --- raids, events, sites -----------------------------------------------------------------------------

TEST_F(ReplyTest, ARaidRunsItsCourse)
{
    loadTown();
    MASTER_RAID& raid = *master_raid.front();
    game_cont->raid_start(raid.raid_id, 0);
    runAskingAgain();
    // The start is answered only at the second attempt, but the raid runs with the id under which
    // the server has booked it.
    EXPECT_EQ(raid.raid_status, RAID_RUNNING);
    EXPECT_EQ(mynetdata->active_raid_id, raid.raid_id);
    EXPECT_EQ(mynetdata->user_raid_id, std::to_string(m_world.player.raid.user_raid_id));
    EXPECT_EQ(mydata->scene_mode, SCENE_RAID_START);
    endShow();

    mydata->raid_call_index = 0;
    mydata->raid_entry_point = 100;
    // A number where a date is expected breaks the reading after the request has already been
    // carried out. If points were added while reading, the repeated request would add them a
    // second time.
    m_change = [](const std::string&, picojson::object& reply) {
        member(reply, "data")["next_raid_step_at"] = picojson::value(3.0); // broken
    };
    game_cont->raid("100", "0");
    turn(3);
    EXPECT_EQ(raid.raid_point, 0); // nothing counts before the whole reply is read
    // The reply has to be whole again before the queues are freed and the same request goes out
    // anew.
    m_change = nullptr;
    dialogs(*m_town);
    connection::freeQueues();
    run();
    // The 100 points reported are enough to end the raid, and the points then stand at exactly
    // what it asks for.
    EXPECT_EQ(raid.raid_point, raid.clear_condition_count);
    EXPECT_EQ(mydata->scene_mode, SCENE_RAID_LEAVE);

    // A later report is answered with the failure. The raid's time is set to 0, so nothing runs on
    // after the dialog.
    m_change = [](const std::string&, picojson::object& reply) {
        member(reply, "data")["raid_failed"] = picojson::value(1.0);
    };
    game_cont->raid("1", "0");
    run();
    EXPECT_TRUE(gameMissionDialog::sharedGameMissionDialog()) << "it tells of the failure";
    EXPECT_EQ(shown_town.raid_time, 0);
}

// The game asks for it at each start: the player gets into his town all the same.
TEST_F(ReplyTest, AnEventWithoutAnAnswerIsAskedForOnceMoreOnly)
{
    loadTown();
    m_http->respond = [this](const engine::HttpRequest& request) {
        const auto answer = serve(request);
        return answer ? standin::ScriptedHttp::text("") : answer;
    };
    game_cont->event_init();
    turn(3);
    EXPECT_EQ(mynetdata->game_state, CONNECT_ERROR);
    connection::freeQueues(); // OK
    // The second empty answer must let the game go on: the client may not keep asking until an
    // answer comes.
    run();
}

TEST_F(ReplyTest, AScoutedCharacterFliesToTheEventBuilding)
{
    loadTown();
    game_cont->event_init();
    runAskingAgain();
    // The state comes from the answer to event_init, so the row is looked up only after that has
    // been read.
    const auto event = std::ranges::find_if(event_data, [](const auto& row) { return row->event_id == 1; });
    ASSERT_NE(event, event_data.end());
    EXPECT_EQ((*event)->event_state, 99);
    game_cont->event_factory_info(1);
    runAskingAgain();
    EXPECT_GT(mynetdata->factory_info_a[3], 0);

    // The scouted character flies to the building whose object id is the event's, so the two
    // numbers must agree.
    mynetdata->event_object = 999;
    Build_Object& building = m_town->set_buildObject_init(-1, 999, 40, 40, 0, 1, 1);
    // dx and dy lead from the person to the building. The expected speeds follow from whole steps
    // of ten: a way of 25 gives two, so 12.5 is held to 10 and -5 becomes -2.5; a way of 90 gives
    // nine, so -30 / 9 and 10. For 3 and 4 no full step comes out, and the way is covered in one
    // move.
    struct
    {
        int dx, dy;
        double vx, vy;
        int direction;
    } const cases[] = {{25, -5, 10, -2.5, 2}, {-30, 90, -30.0 / 9, 10, 0}, {3, 4, 3, 4, 1}};
    for (const auto& c : cases) {
        // The person of the case before is already flying, so each case starts with a new one that
        // waits for the answer.
        people_objects.clear();
        auto person = people_objects.emplace_back(std::make_shared<People_Object>(0, 0, PEOPLE_WALKER, 29));
        person->state = PEOPLE_EVENT_REPLY;
        person->screen_x = building.screen_x - c.dx;
        person->screen_y = building.screen_y - c.dy;
        game_cont->event_character(1, "", {});
        runAskingAgain();
        EXPECT_EQ(person->state, PEOPLE_EVENT_FLY);
        EXPECT_DOUBLE_EQ(person->velocity_x, c.vx);
        EXPECT_DOUBLE_EQ(person->velocity_y, c.vy);
        EXPECT_EQ(person->direction, c.direction);
    }
    // After three scouts, each asked for again, the points and the count still agree with the
    // server's: no repeat was counted twice.
    EXPECT_EQ(mynetdata->event_point, m_world.player.event.event_point);
    EXPECT_EQ(mynetdata->scout_count, m_world.player.event.scout_count);
}

TEST_F(ReplyTest, AFactoryThatHasRisenMeanwhileIsAskedWhatItMakes)
{
    loadTown();
    game_cont->event_init();
    game_cont->event_factory_info(1);
    run();
    standin::Event& event = m_world.player.event;
    // Changes only the server's side after the client has read the factory. The count's answer
    // then shows a higher level than the client knows, and it has to ask for the production again.
    // Without that the old volume, 5 too low, would remain.
    event.factory_lv = mynetdata->factory_level + 1;
    event.factory.front().event_production_volume += 5;
    game_cont->event_count();
    run();
    EXPECT_EQ(mynetdata->factory_info_b[0], event.factory.front().event_production_volume);
}

// A trade may bring what the step needs; nothing was collected then, and still products are used up.
TEST_F(ReplyTest, AStepOfTheEventsBuildingUsesItsProducts)
{
    loadTown();
    game_cont->event_init();
    run();
    standin::Event& event = m_world.player.event;
    // Both sides start with 100 of each product, listed in the server's order, because the
    // comparison below goes by position.
    event_products.clear();
    for (standin::EventProduct& product : event.products) {
        product.volume = 100;
        event_products.push_back(std::make_unique<EVENT_PRODUCTS>(EVENT_PRODUCTS{product.id, 100}));
    }
    const int level = event.level;
    game_cont->event_collect(event.event_id, 1, 0, 0, 0, 0, {});
    run();
    ASSERT_EQ(event.level, level + 1);
    EXPECT_EQ(ownTown().event_level, event.level);
    for (std::size_t i = 0; i < event.products.size(); ++i) {
        // First that the server has really used some up, then that the client arrives at the same
        // remainder. Equal numbers alone would also fit if neither had taken anything.
        EXPECT_LT(event.products[i].volume, 100);
        EXPECT_EQ(event_products[i]->volume, event.products[i].volume);
    }
}

TEST_F(ReplyTest, SitesOpenStepByStep)
{
    loadTown();
    mynetdata->area_step = 0;
    MASTER_MISSION& site = *master_site_mission.front();
    // Before the first step, so that the answers lead through 0, 1 and so on up to step_num.
    site.step_count = -1;
    for (int step = 0; step <= site.step_num; ++step) {
        // The effect is shown for the opening of the site and for its completion, and the steps
        // between pass without one. The scene is set back each time, or the effect of step 0 would
        // still stand at step 1.
        const bool effect = step == 0 || step == site.step_num;
        mydata->scene_mode = SCENE_PLAY;
        mydata->site_complete_pending = step == site.step_num;
        game_cont->unlock_site_step(site.site_unlock_id);
        run();
        EXPECT_EQ(site.step_count, step);
        EXPECT_EQ(mydata->scene_mode, effect ? SCENE_SITE_EFFECT : SCENE_PLAY);
    }
    site.step_count = 1;
    mydata->site_complete_pending = false;
    // With this error the server says that nothing is left to give. The client takes the site as
    // complete and jumps from step 1 to the last one instead of treating the request as failed.
    m_change = [](const std::string&, picojson::object& reply) { // friends have sent the rest
        reply["result"] = picojson::value("false");
        reply["error"] = picojson::value(2171.0);
    };
    game_cont->unlock_site_step(site.site_unlock_id);
    run();
    EXPECT_EQ(site.step_count, site.step_num);
    m_change = nullptr;
    mynetdata->area_step = 4711; // no such site: nothing happens, the request is done
    game_cont->unlock_site_step(site.site_unlock_id);
    run();
}

// --- friends ------------------------------------------------------------------------------------------

TEST_F(ReplyTest, ADamagedAwardCostsItselfAlone)
{
    loadTown();
    // Adds a row whose id is no number behind the good ones. It may be dropped, but it must not
    // turn the reply into an error that the player has to confirm.
    m_change = [](const std::string&, picojson::object& reply) {
        member(member(reply, "data"), "UserStatusData")["award"].get<picojson::array>().push_back(
            picojson::value(picojson::object{{"award_id", picojson::value("x")}}));
    };
    m_layer->add(engine::make<Window>())->net.award_get(); // what the Awards window asks
    run();
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(ReplyTest, NoLowerCountIsReportedForADamagedAward)
{
    // The server has 50 cleanings, while the client below counts 20, then 30 and one more. All of
    // these are lower, so reporting one while the server's number is unreadable would understate
    // what the player has reached.
    m_world.player.award = {{AWARD_CLEANED, 50}, {AWARD_POPULATION, 10}};
    // Either the count of the first award is unreadable or its id. In the second case the row
    // cannot even be matched to its award, and the report still has to wait.
    for (const char* damaged : {"award_step", "award_id"}) {
        SCOPED_TRACE(damaged);
        m_change = [damaged](const std::string& api, picojson::object& reply) {
            // Checked for every reply, also those during loading, where the kept count could be
            // reported too.
            EXPECT_NE(api, "award_clear");
            if (api != "user_get") {
                return;
            }
            auto& rows = member(member(reply, "data"), "UserStatusData")["award"].get<picojson::array>();
            rows.front().get<picojson::object>()[damaged] = picojson::value("?");
        };
        keepCount(Counter::Award, AWARD_CLEANED, 20);
        m_town->clearGameData(false);
        loadTown();
        // The client goes on counting for itself, so the progress is not lost, but it queues
        // nothing.
        game_cont->award_best(AWARD_CLEANED, 30);
        game_cont->award_add(AWARD_CLEANED, 1);
        ASSERT_EQ(queued(), "");
        EXPECT_GT(keptCount(Counter::Award, AWARD_CLEANED), 20);
        game_cont->award_add(AWARD_POPULATION, 1);
        EXPECT_EQ(queued(), "award_clear") << "the others go on";
        // Drops the report of the other award, which would otherwise be sent in the next round and
        // fail the check in m_change.
        connection::json_clear();
    }
}

TEST_F(ReplyTest, WhatWasReceivedIsStoredThoughADeedWaits)
{
    constexpr int kHouse = 1;
    const auto give = [this](int instance_id) { m_world.player.storage.push_back({instance_id, kHouse}); };
    const auto stored = [](int instance_id) {
        return std::ranges::count(strage_objects, instance_id,
                                  [](const auto& one) { return one->instance_id; });
    };
    give(9001);
    loadTown();
    // Known to the server alone: the client can learn of this object only from the answer to the
    // request that follows.
    give(9002);
    connection().award_get();
    m_town->storage_sell(StoredKind{kHouse, 1, 1}.code(), 1, 0); // the answer still lists it
    mydata->scene_mode = SCENE_PLAY;
    run();
    // The two halves belong together. Ignoring the answer because a sale waits would lose 9002,
    // and taking it over as it stands would bring back 9001, which has just been sold.
    EXPECT_EQ(stored(9001), 0);
    EXPECT_EQ(stored(9002), 1);
}

TEST_F(ReplyTest, AVisitKeepsTheOwnTown)
{
    loadTown();
    // Counted before the visit, as build_objects holds the neighbour's buildings afterwards and
    // the player's own are kept in ownTown().
    const std::size_t own = build_objects.size();
    const standin::Neighbour& owner = m_world.neighbours.front();
    visit(owner);
    EXPECT_EQ(ownTown().objects.size(), own);
    EXPECT_EQ(build_objects.size(), owner.cities.front().buildings.size() + 1);
    EXPECT_EQ(shown_town.nickname, owner.nickname);
    EXPECT_EQ(ownTown().nickname, m_world.player.nickname);
    // The level exists twice during a visit: the shown town has the owner's, while mynetdata keeps
    // the player's, which his requests and limits go by.
    EXPECT_EQ(shown_town.city_lv, owner.city_lv);
    EXPECT_EQ(shown_town.population, standin::populationOf(m_world, owner));
    EXPECT_EQ(mynetdata->city_lv, m_world.player.city_lv);
    EXPECT_EQ(mynetdata->visit_friend.friend_request_status, "Agree");
    EXPECT_TRUE(mynetdata->friend_get);
}

// The player's own affairs go on while he is away.
TEST_F(ReplyTest, AnswersAboutTheOwnTownLeaveTheVisitedOneAlone)
{
    loadTown();
    game_cont->raid_start(master_raid.front()->raid_id, 0);
    run();
    visit(m_world.neighbours.front());
    // Copies the values of the shown town that the answers below could overwrite, so that the
    // state before and after can be compared in one go.
    const auto friends = [] {
        const CityHall hall = shown_town.cityHallInUse();
        return std::tuple(shown_town.friend_count, shown_town.event_level, shown_town.raid_map,
                          shown_town.raid_end_date, hall.cityhall_lv, hall.cityhall_direction);
    };
    const auto before = friends();
    // If both towns had the same number of friends, an answer written into the wrong one would go
    // unnoticed.
    ASSERT_NE(shown_town.friend_count, ownTown().friend_count);

    mynetdata->raid_view_kind = RAID_VIEW_CALL;
    game_cont->raid_count("");
    game_cont->event_count();
    game_cont->cityhall_direction(ownTown().user_city_hall_id, 1, {});
    run();
    EXPECT_EQ(friends(), before);
    // The answers are not simply dropped: each one has to arrive in the own town while another is
    // shown.
    EXPECT_EQ(ownTown().friend_count, m_world.friendCount());
    EXPECT_EQ(ownTown().event_level, m_world.player.event.level);
    EXPECT_EQ(ownTown().cityHallInUse().cityhall_direction, 1);
}

// In the windows that open over a friend's town the player also deals with others.
TEST_F(ReplyTest, TheVisitBarKnowsOnlyTheVisitedOne)
{
    loadTown();
    const standin::Neighbour &visited = m_world.neighbours[0], &other = m_world.neighbours[4];
    visit(visited);
    // A reference, so each check sees the present state. It starts as Agree, since the first
    // neighbour is a friend, and only dealings with that neighbour may change it.
    const std::string& relation = mynetdata->visit_friend.friend_request_status;
    Window* window = m_layer->add(engine::make<Window>());
    window->net.friend_reply(other.disp_user_id);
    run();
    window->net.friend_del(other.disp_user_id);
    run();
    EXPECT_EQ(relation, "Agree");
    window->net.friend_del(visited.disp_user_id);
    run();
    EXPECT_EQ(relation, "");
    // An offer to the visited neighbour makes it Request. Accepting somebody else afterwards must
    // not turn this into Agree.
    window->net.friend_offer(visited.disp_user_id);
    run();
    window->net.friend_reply(other.disp_user_id);
    run();
    EXPECT_EQ(relation, "Request");

    window->net.friend_cancel(visited.disp_user_id);
    run();
    window->net.friend_offer(visited.disp_user_id);
    // The window that asked is gone when the answer comes, but the bar belongs to the town and has
    // to be told all the same.
    window->removeFromParent(); // before the answer
    run();
    EXPECT_EQ(relation, "Request");
}

TEST_F(ReplyTest, WhatOthersWriteFitsTheirFields)
{
    loadTown();
    for (const standin::Neighbour& other : m_world.neighbours) {
        EXPECT_FALSE(checkStringLimit(other.nickname.c_str(), kLongestName)) << other.nickname;
        EXPECT_FALSE(checkStringLimit(other.longComment.c_str(), kLongestProfile)) << other.longComment;
    }
    standin::Neighbour& other = m_world.neighbours.front();
    // The line break becomes a blank, as the name stands on one line, and the rest is cut: four
    // characters, the blank and two more are left. The cut falls between characters, not within
    // the bytes of one.
    other.nickname = "いちばん\n長い名前";
    other.longComment = std::string(1000, 'x');
    visit(other);
    EXPECT_EQ(shown_town.nickname, "いちばん 長い");
    EXPECT_EQ(shown_town.profile_comment.size(), std::size_t(kLongestProfile));
}

TEST_F(ReplyTest, TheEventGoesOnAtAFriendsWhoTakesNoPart)
{
    loadTown();
    m_change = [](const std::string& api, picojson::object& reply) {
        if (api == "friend_get") {
            picojson::object& status = member(member(reply, "data"), "FriendStatusData");
            // An empty table tells that this friend takes no part. Only the friend's reply is
            // changed, so the player's own event stays as loaded.
            member(status, "event_factory")["EventFactoryData"] = picojson::value(picojson::array());
        }
    };
    visit(m_world.neighbours.front());
    EXPECT_FALSE(shown_town.in_event);
    EXPECT_GT(mynetdata->event_id, 0) << "what the player trades and gives there is of this event";
}

TEST_F(ReplyTest, FriendsAreCounted)
{
    loadTown();
    Window* window = m_layer->add(engine::make<Window>());
    const int friends = m_world.friendCount();
    EXPECT_EQ(ownTown().friend_count, friends);
    // Accepting adds one at once, without the list being asked for. The list then has to give the
    // same number and not count the new friend again.
    window->net.friend_reply(m_world.neighbours[4].disp_user_id);
    run();
    EXPECT_EQ(ownTown().friend_count, friends + 1);
    window->net.friend_list();
    run();
    EXPECT_EQ(ownTown().friend_count, m_world.friendCount());
    game_cont->friend_good(0, m_world.neighbours[0].disp_user_id);
    run();
    EXPECT_EQ(mynetdata->poke_count, 9);
}

// --- account ------------------------------------------------------------------------------------------

TEST_F(ReplyTest, AnAccountMovesHereOnlyWhole)
{
    loadTown();
    // The password is set through the game itself, and the move further down reads it back from
    // the settings.
    game_cont->change_pass("", "secret"); // without one nobody can move
    run();
    const std::string login = engine::settings().getString("login_id");
    // Tries the move with a reply spoilt by damage. m_change only refers to damage, which lives no
    // longer than this call, so the turns are taken in here as well.
    const auto move = [&](const std::function<void(picojson::object & data)>& damage) {
        m_change = [&](const std::string&, picojson::object& reply) { damage(member(reply, "data")); };
        game_cont->login_migration(engine::settings().getString("private_user_id"),
                                   engine::settings().getString("password"));
        turn(3);
    };
    const picojson::value none, empty("");
    for (const auto& [name, value] :
         {std::pair{"session_key", none}, {"uuid", empty}, {"application_id", empty}}) {
        move([&, name = name, value = value](picojson::object& data) {
            // The value is written into both parts of the reply, so that the client cannot make up
            // for it from the other one.
            member(data, "MigrationData")[name] = member(data, "SessionData")[name] = value;
        });
        // Nothing of the new account may be kept if one value is null or empty: with the login id
        // replaced already, the player could reach neither account.
        EXPECT_EQ(engine::settings().getString("login_id"), login) << name;
        EXPECT_EQ(mynetdata->game_state, CONNECT_ERROR) << name;
        connection::clearQueues();
    }
    move([](picojson::object&) {});
    EXPECT_EQ(engine::settings().getString("login_id"), m_world.player.login_id);
    // The server gives out a new login id on a move. Without this difference the checks for the
    // old one above could not fail.
    EXPECT_NE(m_world.player.login_id, login);
    // This is what keeps the levels of the account taken over from being announced as new.
    EXPECT_TRUE(mynetdata->login_bonus_received);
}

TEST_F(ReplyTest, StaminaComesBackWhileTheGameRests)
{
    loadTown();
    // One point comes back per full period: 1000 seconds hold three of 300, so 10 becomes 13.
    // 20000 seconds hold 66, but 50 is the most. A time 600 seconds ahead counts two periods
    // backwards and gives 8. With a period of 0 nothing may be divided, and the 10 stay.
    struct
    {
        int held, period, seconds_ago, stamina;
    } const cases[] = {{10, 300, 1000, 13}, {10, 300, 20000, 50}, {10, 300, -600, 8}, {10, 0, 1000, 10}};
    for (const auto& c : cases) {
        mynetdata->max_stamina = 50;
        m_change = [&](const std::string&, picojson::object& reply) {
            picojson::object& stamina =
                member(member(member(reply, "data"), "UserResumeData"), "ResumeStamina");
            stamina["user_stamina"] = picojson::value(double(c.held));
            stamina["recovery_stamina_second"] = picojson::value(double(c.period));
            stamina["consume_stamina_at"] = picojson::value(m_world.date(m_now - c.seconds_ago));
        };
        game_cont->user_resume();
        run();
        EXPECT_EQ(mynetdata->stamina, c.stamina) << c.seconds_ago;
    }
}

} // namespace
