// Friends: lists, searches, requests, visits, "Good!", blocked players.
#include "standin/server/api.h"
#include "standin/server/company.h"

#include <algorithm>
#include <cctype>

namespace standin {

namespace {

constexpr int kErrorNotFound = 210, kErrorDone = 212, kErrorFull = 1204, kErrorAsked = 1219;
// good() counts up to this number and answers with what is left of it.
constexpr int kGoodsADay = 10;

struct EventItem
{
    std::string event_production_id, event_production_volume;

    STANDIN_FIELDS(event_production_id, event_production_volume)
};

// One player as every list shows him.
struct FriendRow
{
    std::string disp_user_id, nickname;
    int city_lv = 1;
    std::string login_at;
    int profile_avatar_id = 0;
    std::string profile_image;
    int friendship_point = 0, gold_count = 0, silver_count = 0, bronze_count = 0;
    // friendRow() leaves the three event medal counts, profile_avatar_id and the two order_mission
    // ids at their defaults.
    int event_bronze_count = 0, event_silver_count = 0, event_gold_count = 0, raid_mission = 0;
    std::string profile_comment, profile_comment_long, profile_color;
    int friend_count = 0, population = 0;
    std::string friend_request_status;
    int unlock_called = 0, friend_num_id = 0, award_rate = 0, order_mission_event_id = 0,
        order_mission_id = 0;
    int clean_help_flg = 0;
    std::vector<Item> item;
    std::vector<EventItem> event_item;

    STANDIN_FIELDS(disp_user_id, nickname, city_lv, login_at, profile_avatar_id, profile_image,
                   friendship_point, gold_count, silver_count, bronze_count, event_bronze_count,
                   event_silver_count, event_gold_count, raid_mission, profile_comment, profile_comment_long,
                   profile_color, friend_count, population, friend_request_status, unlock_called,
                   friend_num_id, award_rate, order_mission_event_id, order_mission_id, clean_help_flg, item,
                   event_item)
};

// Joins what the neighbour is (name, level, medals) with what the player's relation to him says
// (points, request status, help given).
FriendRow friendRow(World& world, const Neighbour& other)
{
    const Relation& relation = world.relation(other.disp_user_id);
    FriendRow row;
    row.disp_user_id = other.disp_user_id;
    row.nickname = other.nickname;
    row.city_lv = other.city_lv;
    row.login_at = world.date(world.now() - other.hours_away * 3600);
    row.profile_image = "1";
    row.friendship_point = relation.friendship_point;
    row.gold_count = other.gold;
    row.silver_count = other.silver;
    row.bronze_count = other.bronze;
    // Once the player has helped, the row shows 0, as if there were no raid. visit() differs: it
    // keeps the raid and reports the help beside it.
    row.raid_mission = raidHelped(world, other) ? 0 : friendRaid(world, other);
    row.profile_comment = other.comment;
    row.profile_comment_long = other.longComment;
    row.profile_color = other.color;
    row.friend_count = other.friend_count;
    row.population = populationOf(world, other);
    row.friend_request_status = relation.status;
    row.unlock_called = other.asksForHelp && relation.site_helped == 0 ? 1 : 0;
    // atoi reads leading digits, so an id that does not begin with a number gives 0.
    row.friend_num_id = std::atoi(other.disp_user_id.c_str());
    row.award_rate = other.award_rate;
    // Open to friends whose clean_at has come; helpCleaning() sets that time anew after each help.
    row.clean_help_flg = relation.status == "Agree" && world.now() >= relation.clean_at ? 1 : 0;
    // The amounts follow from the level alone, so they are the same at each request. Level 10
    // gives 4, 2, 6, 5 and 4 for the colours 1 to 5.
    for (int colour = 1; colour <= 5; ++colour) {
        row.item.push_back({colour, 2 + other.city_lv % (colour + 3)});
    }
    // One entry for each product of the player's event, with the neighbour's level as its volume;
    // without products the list stays empty.
    for (const EventProduct& product : world.player.event.products) {
        row.event_item.push_back({std::to_string(product.id), std::to_string(other.city_lv)});
    }
    return row;
}

// The common filter behind the lists and searches. Blocked players drop out before the test is
// asked, so a test need not look at the flag. The rows keep the order of world.neighbours.
template <class Test> std::vector<FriendRow> rows(World& world, Test test)
{
    std::vector<FriendRow> found;
    for (const Neighbour& other : world.neighbours) {
        const Relation& relation = world.relation(other.disp_user_id);
        if (!relation.blocked && test(other, relation)) {
            found.push_back(friendRow(world, other));
        }
    }
    return found;
}

// Requests of both directions share RequestList; friend_request_status in each row tells them
// apart.
void list(Call& call)
{
    call.data["FriendList"] =
        toTable(rows(call.world, [](auto&, auto& relation) { return relation.status == "Agree"; }));
    call.data["RequestList"] = toTable(rows(call.world, [](auto&, auto& relation) {
        return relation.status == "Receive" || relation.status == "Request";
    }));
}

// Looks the neighbour up directly and not through rows(), so a blocked player can still be shown
// here. The answer is a single row, not a list.
void detail(Call& call)
{
    if (const Neighbour* other = call.world.neighbour(call.text("disp_user_id"))) {
        call.data["FriendList"] = toJson(friendRow(call.world, *other));
    } else {
        call.error = kErrorNotFound;
    }
}

// The id must match in full. An unknown or blocked one gives an empty list and no error, unlike
// detail().
void searchId(Call& call)
{
    std::string id = call.text("disp_user_id");
    call.data["FriendData"] =
        toJson(rows(call.world, [&](auto& other, auto&) { return other.disp_user_id == id; }));
}

// The phone may have begun the name with a capital.
void searchName(Call& call)
{
    const std::string name = call.text("user_name");
    // The bytes come in as unsigned char because tolower is undefined for negative values other
    // than EOF, which bytes beyond ASCII can be as plain char.
    const auto alike = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    call.data["SearchList"] = toJson(rows(call.world, [&](auto& other, auto&) {
        // The name may stand anywhere in the nickname: "ann" finds "Hannah". An empty one finds
        // nobody.
        return !name.empty() && !std::ranges::search(other.nickname, name, alike).empty();
    }));
}

void searchCondition(Call& call)
{
    constexpr int kNear = 5;
    std::string level = call.text("level_type"), language = call.text("lang");
    // "near" takes the player's own level, otherwise the text is read as a number. Text that is no
    // number becomes 0, which switches the level test off. Level 12 finds neighbours from 7 to 17.
    int near = level == "near" ? call.player.city_lv : std::atoi(level.c_str());
    call.data["SearchList"] = toJson(rows(call.world, [&](auto& other, auto& relation) {
        // "*" takes every language, and a search for "ja" also accepts neighbours marked "jp".
        bool rightLanguage =
            language == "*" || language == other.lang || (language == "ja" && other.lang == "jp");
        // An empty status means no tie yet, so friends and open requests do not turn up among the
        // suggestions.
        return relation.status.empty() && rightLanguage &&
               (near == 0 || std::abs(other.city_lv - near) <= kNear);
    }));
}

void befriend(Call& call)
{
    // The checks run from the neighbour's existence over the present tie to the room for friends.
    // The first that fails sets the error, and the relation's status is left alone.
    Relation& relation = call.world.relation(call.text("disp_user_id"));
    if (!call.world.neighbour(relation.disp_user_id)) {
        call.error = kErrorNotFound;
    } else if (!relation.status.empty()) { // friends already, or one has asked the other
        call.error = kErrorAsked;
    } else if (!call.world.hasRoomForFriend()) {
        call.error = kErrorFull;
    } else {
        // "Request" marks the player as the one who asked: list() shows it among the requests and
        // withdraw() looks for it. befriend() refuses to ask again until the status is empty.
        relation.status = "Request";
        relation.asked_at = call.world.now();
        call.world.notify("friend", relation.disp_user_id);
    }
}

void accept(Call& call)
{
    // Room is checked here as well as in befriend(), as the list may have filled up since the
    // request came. Without room the request is not settled and can be accepted later.
    if (call.world.hasRoomForFriend()) {
        settleRequest(call.world, call.text("disp_user_id"), "Agree");
    } else {
        call.error = kErrorFull;
    }
}

// Serves refusing, deleting and, through withdraw(), taking back a request. All three settle on
// the empty status, the one befriend() needs for a new request.
void part(Call& call)
{
    settleRequest(call.world, call.text("disp_user_id"), "");
}

void withdraw(Call& call)
{
    // The status must still be "Request". Without this test, taking back a request that was
    // accepted in the meantime would end the friendship.
    if (call.world.relation(call.text("disp_user_id")).status == "Request") {
        part(call);
    } else { // the other one has answered meanwhile
        call.error = kErrorDone;
    }
}

void good(Call& call)
{
    Player& player = call.player;
    // The count is reset by the first call on a new day, so no timer is needed at midnight.
    if (player.good_day != call.world.day()) {
        player.good_day = call.world.day();
        player.good_used = 0;
    }
    // The cap keeps the remainder from going below 0: the third call of a day answers 7, the tenth
    // and later ones 0.
    player.good_used = std::min(kGoodsADay, player.good_used + 1);
    ++call.world.relation(call.text("disp_user_id")).friendship_point;
    call.data["good_quantity"] = toJson(kGoodsADay - player.good_used);
}

// The one building that a friend may clean there.
Array cleanHelp(const World& world, const Neighbour& other, const Relation& relation)
{
    // A building named by the last helpCleaning() has precedence. With 0, the loop takes the first
    // one that is neither road nor decoration and then leaves target alone; if there is none, 0 is
    // sent.
    int target = relation.clean_object;
    // front() needs a town with at least one city.
    for (const Building& building : world.townOf(other).front().buildings) {
        const ObjectInfo* info = world.master.object(building.object_id);
        if (target == 0 && info && !info->isRoad() && !info->isDecoration()) {
            target = building.instance_id;
        }
    }
    return {object({{"clean_help_index", toJson(1)},
                    {"user_object_id", toJson(target)},
                    {"claen_help_at", toJson(relation.clean_at)}})};
}

void visit(Call& call)
{
    World& world = call.world;
    const Neighbour* found = world.neighbour(call.text("disp_user_id"));
    if (!found) {
        call.error = kErrorNotFound;
        return;
    }
    const Neighbour& other = *found;
    const Relation& relation = world.relation(other.disp_user_id);
    // raid_mission in the status below stays set after the player has helped; raid_help_count and
    // raid_help_point then turn from 0 to 1.
    const bool raid = friendRaid(world, other) != 0;
    const int helped = raidHelped(world, other) ? 1 : 0;
    Object status{
        {"map_id", toJson(0)},
        {"raid_map", toJson(0)},
        {"nickname", Json(other.nickname)},
        {"profile_comment", Json(other.comment)},
        {"profile_comment_long", Json(other.longComment)},
        {"disp_user_id", Json(other.disp_user_id)},
        {"friend_count", toJson(other.friend_count)},
        {"flg_bbs_write_friend_only", toJson(other.friendsOnly ? 1 : 0)},
        {"user_population", toJson(populationOf(world, other))},
        {"user_city_lv", toJson(other.city_lv)},
        {"raid_end_date", Json(raid ? world.date(friendRaidEnd(world)) : "")},
        {"unlock_called", toJson(other.asksForHelp && relation.site_helped == 0 ? 1 : 0)},
        {"profile_color", Json(other.color)},
        {"profile_image", Json("1")},
        {"award_rate", toJson(other.award_rate)},
        {"flg_cooperated", toJson(relation.site_helped)},
        {"CleanHelpData", Json(cleanHelp(world, other, relation))},
        {"cityhall", Json(Array{toJson(other.hall)})},
        {"raid_mission", toJson(friendRaid(world, other))},
        {"raid_help_count", toJson(helped)},
        {"raid_help_point", toJson(helped)},
        {"friend_request_status", Json(relation.status)},
        {"next_raid_step_at", Json("")},
    };
    Array cities, sites;
    // Both arrays get one entry for each city, in the same order: the site by its map_id, the city
    // with its buildings.
    for (const City& city : world.townOf(other)) {
        sites.push_back(toJson(Site{city.map_id}));
        cities.push_back(object({{"map_id", toJson(city.map_id)},
                                 {"background_id", toJson(city.background_id)},
                                 {"user_cityhall_id", toJson(city.user_cityhall_id)},
                                 {"bullding", toTable(city.buildings)},
                                 {"central_object", toJson(city.central_object)}}));
    }
    status["city_all"] = Json(cities);
    status["city_site"] = Json(sites);
    // The key site_unlock_step is present just for neighbours who ask for help.
    if (other.asksForHelp) {
        status["site_unlock_step"] = object(
            {{"CitySiteUnlockStepData", Json(Array{toJson(SiteStep{1, friendSiteSteps(relation), ""})})}});
    }
    // Stays empty without a running event, but the key is sent all the same. The level grows by
    // one for every five city levels: 23 gives 1 + 23 / 5 = 5.
    Array factory;
    if (call.player.event.event_id != 0) {
        factory.push_back(object(
            {{"event_id", toJson(call.player.event.event_id)}, {"lv", toJson(1 + other.city_lv / 5)}}));
    }
    status["event_factory"] = object({{"EventFactoryData", Json(factory)}});
    // status is moved from here, so further fields have to be added above.
    call.data["FriendStatusData"] = Json(std::move(status));
    call.data["FriendOrderMissionData"] = friendOrders(world, relation);
}

void blocked(Call& call)
{
    Array list;
    // Goes through the player's relations, not through rows(), which would leave out the very
    // players wanted here. A relation whose neighbour is not found is passed over.
    for (const Relation& relation : call.player.relations) {
        const Neighbour* other = call.world.neighbour(relation.disp_user_id);
        if (relation.blocked && other) {
            list.push_back(object({{"disp_user_id", Json(other->disp_user_id)},
                                   {"user_name", Json(other->nickname)},
                                   {"city_lv", toJson(other->city_lv)}}));
        }
    }
    call.data["NgList"] = object({{"ToList", Json(list)}, {"FromList", Json(Array{})}});
}

// Sets the flag alone. Status and friendship points stay, so nglist_del brings the player back
// into the lists as he was.
void block(Call& call)
{
    if (call.world.neighbour(call.text("disp_user_id"))) {
        call.world.relation(call.text("disp_user_id")).blocked = true;
    } else {
        call.error = kErrorNotFound;
    }
}

// Each entry joins a call's name, its parameters and its handler. The question mark stands for a
// parameter that may be absent, such as map_id, which visit() does not read.
constexpr Api kApis[] = {
    {"friend_list", "", list},
    {"friend_detail", "disp_user_id", detail},
    {"friend_search_id", "disp_user_id", searchId},
    {"friend_search_name", "user_name", searchName},
    {"friend_search_condition", "level_type lang", searchCondition},
    {"friend_offer", "disp_user_id", befriend},
    {"friend_reply", "disp_user_id", accept},
    {"friend_cancel", "disp_user_id", withdraw},
    {"friend_refuse", "disp_user_id", part},
    {"friend_del", "disp_user_id", part},
    {"friend_good", "log_id disp_user_id", good},
    {"friend_get", "disp_user_id map_id?", visit},
    {"nglist", "", blocked},
    {"nglist_set", "disp_user_id", block},
    {"nglist_del", "disp_user_id",
     [](Call& call) { call.world.relation(call.text("disp_user_id")).blocked = false; }},
    {"event_friend_list", "event_id",
     [](Call& call) {
         // The same choice as FriendList in list(); event_id is not used for it.
         call.data["FriendList"] =
             toTable(rows(call.world, [](auto&, auto& relation) { return relation.status == "Agree"; }));
     }},
};

} // namespace

// The span refers to the constant table, which lives as long as the program.
std::span<const Api> friendApis()
{
    return kApis;
}

} // namespace standin
