// Registration, login, the player's whole state, profile and options.
#include "standin/server/api.h"
#include "standin/server/company.h"

#include "standin/server/wire.h"
#include <algorithm>

namespace standin {

namespace {

// login answers 11 for an id that migrate has left behind and 102 for one it can't match; migrate
// and changePassword answer 103.
constexpr int kErrorMoved = 11, kErrorNoUser = 102, kErrorWrongCode = 103;
constexpr const char* kNoPassword = ""; // until the player sets one nobody can take his town over
constexpr int kRecoveryCrystals = 10;
// Item ids, taken from the player's stock by usePotion.
constexpr int kFullPotion = 104, kHalfPotion = 105;
constexpr int kBonusDays = 25;

// Fills only the reply; neither value is stored in the player here. private_user_id must be set by
// then, as the session id begins with it.
void openSession(Call& call, Object& into)
{
    into["session_id"] = Json(call.player.private_user_id + "-" + randomHex(8));
    into["session_key"] = Json(randomHex(16));
}

// New secrets for the account; only their hashes are kept.
void issueAccount(Player& player, const std::string& loginId, const std::string& secret,
                  const std::string& password)
{
    player.login_id = loginId;
    // One salt serves both hashes, so a new salt means that both have to be made again. That is
    // why the caller must hand over the password in plain form, even when it stays the same.
    player.salt = randomHex(8);
    player.application_hash = hashSecret(secret, player.salt);
    player.password_hash = hashSecret(password, player.salt);
}

// Gives the login bonus that is due and returns what the game is to be told of it: one entry on
// the first login of a day, an empty list on later ones. Before the tutorial has reached 20, no
// bonus is given and the month isn't looked at.
Json loginResult(Call& call)
{
    settleEvent(call.world);
    Array results;
    Player& player = call.player;
    int64_t today = call.world.day();
    if (player.tutorial_progress >= 20 && player.bonus_day != today) {
        // A calendar a month: it starts anew with the month and pauses when it is full.
        std::string month = call.world.date(call.world.now()).substr(0, 7);
        // The month is kept as "2016-12", so the same month of another year counts as new. Friend
        // points go back to zero together with the calendar.
        if (month != player.bonus_month) {
            if (!player.bonus_month.empty()) { // not at the first login: a town may begin with friend points
                for (Relation& relation : player.relations) {
                    relation.friendship_point = 0;
                }
            }
            player.bonus_month = month;
            player.bonus_count = 0;
        }
        // Noted before the check for a full calendar, so a full one also counts as seen for today.
        player.bonus_day = today;
        if (player.bonus_count >= kBonusDays) {
            return Json(results);
        }
        // Raised before the lookup, because the days in the table start at 1. A first login in
        // December after a full November sets the count to 0, then 1, and looks for month 12, day
        // 1.
        ++player.bonus_count;
        // Skips the year and the dash: "2016-12" is read from its sixth character on, which gives
        // 12.
        Row bonus = call.world.master.find("master_login_bonus", "month", std::atoi(month.c_str() + 5),
                                           "day_count", player.bonus_count);
        call.world.present(bonus.text("bonus_type"), bonus.number("bonus_id"), bonus.number("bonus_volume"),
                           kReasonLoginBonus);
        results.push_back(
            object({{"result_values", object({{"login_bonus_count", Json(double(player.bonus_count))}})}}));
    }
    return Json(results);
}

// Makes a new town and hands out the ids and the secret that login will ask for. The reply is the
// one time the secret goes out in plain form, since the player keeps just its hash.
void registerPlayer(Call& call)
{
    call.world.newPlayer();
    Player& player = call.player;
    // A missing is_japanese counts as Japanese, since only the word "false" makes it English.
    const bool english = call.text("is_japanese") == "false";
    if (english) { // the name sent is but a number
        player.nickname = "Mayor";
    }
    // A town that already has friends keeps them and gets no first friend on top.
    if (call.world.friendCount() == 0) {
        meetFirstFriend(call.world, english ? "en" : "jp");
    }
    std::string secret = randomHex(16);
    issueAccount(player, randomHex(16), secret, kNoPassword);
    player.private_user_id = randomHex(5);
    call.data["RegisterData"] = object({{"uuid", Json(player.login_id)},
                                        {"password", Json(kNoPassword)},
                                        {"application_id", Json(secret)},
                                        {"private_user_id", Json(player.private_user_id)}});
}

// Checks the id and the secret that registerPlayer or migrate gave out, then opens a session.
// Boards, old entries and the bonus are dealt with only once the login is accepted, so a refused
// one leaves them as they are.
void login(Call& call)
{
    Player& player = call.player;
    std::string id = call.text("uuid"), secret = call.text("application_id");
    if (player.login_id.empty() && !id.empty()) {
        // The town file is gone, the account is not: the player starts anew under it.
        call.world.newPlayer();
        // Takes over the id and secret as sent, so the check below passes for them and the game
        // can go on using what it has stored.
        issueAccount(player, id, secret, kNoPassword);
        player.private_user_id = randomHex(5);
    }
    if (id.empty() || id != player.login_id || hashSecret(secret, player.salt) != player.application_hash) {
        // migrate notes each id it replaces. The device that was left behind is thus told that the
        // account has moved, not that it is unknown.
        const bool moved = std::ranges::find(player.moved_ids, id) != player.moved_ids.end();
        call.error = moved ? kErrorMoved : kErrorNoUser;
        return;
    }
    dealBoards(call.world);
    clearOld(call.world); // while the game is on, nobody would tell it what comes back
    Object session;
    openSession(call, session);
    call.data["SessionData"] = Json(session);
    call.data["android_app_url"] = Json("");
    call.data["OperationResult"] = loginResult(call);
}

// Moves the account to another device, which proves itself by private_user_id and password. It
// gets a new login id and secret, and the old device's login then fails with kErrorMoved.
void migrate(Call& call)
{
    Player& player = call.player;
    std::string password = call.text("password");
    if (player.private_user_id.empty() || password == kNoPassword ||
        call.text("private_user_id") != player.private_user_id ||
        hashSecret(password, player.salt) != player.password_hash) {
        call.error = kErrorWrongCode;
        return;
    }
    std::string secret = randomHex(16);
    // Must come before issueAccount, which overwrites login_id.
    player.moved_ids.push_back(player.login_id);
    // The same password goes in again, to be hashed with the new salt; it stays valid for the next
    // move.
    issueAccount(player, randomHex(16), secret, password);
    call.data["MigrationData"] = object({{"uuid", Json(player.login_id)},
                                         {"password", Json(password)},
                                         {"application_id", Json(secret)},
                                         {"private_user_id", Json(player.private_user_id)}});
    Object session;
    openSession(call, session);
    call.data["SessionData"] = Json(session);
    call.data["OperationResult"] = loginResult(call);
}

void changePassword(Call& call)
{
    // The first time, old_pass has to match kNoPassword, since that is what registerPlayer hashed.
    if (hashSecret(call.text("old_pass"), call.player.salt) != call.player.password_hash) {
        call.error = kErrorWrongCode;
        return;
    }
    // Keeps the old salt: application_hash was made with it too, and a new one would shut the
    // device out at its next login.
    call.player.password_hash = hashSecret(call.text("new_pass"), call.player.salt);
}

Json cities(const Player& player)
{
    Array all;
    for (const City& city : player.cities) {
        all.push_back(object({{"map_id", toJson(city.map_id)},
                              {"background_id", toJson(city.background_id)},
                              {"user_cityhall_id", toJson(city.user_cityhall_id)},
                              {"bullding", toTable(city.buildings)},
                              {"central_object", toJson(city.central_object)}}));
    }
    return Json(all);
}

// The ten that came last into the player's reach.
Array recommended(const Call& call)
{
    std::vector<const ObjectInfo*> offers;
    for (const auto& [id, info] : call.world.master.objects()) {
        // The reply is made of shop ids, so objects without one are left out. With a city level of
        // 12, one that needs 15 is left out as well and one that needs 12 comes first.
        if (info.shopId != 0 && info.cityLevel <= call.player.city_lv) {
            offers.push_back(&info);
        }
    }
    // Highest level first; objects of the same level keep the order they have in the master data.
    std::ranges::stable_sort(offers, std::greater(), &ObjectInfo::cityLevel);
    // The min keeps resize from adding null pointers when there are fewer than ten.
    offers.resize(std::min<std::size_t>(offers.size(), 10));
    Array ids;
    for (const ObjectInfo* offer : offers) {
        ids.push_back(toJson(offer->shopId));
    }
    return ids;
}

// Writes the raid's fields straight into the player's status. Some values go out under two names,
// such as the end of the raid and the points, so a change to one has to reach the other.
void raidStatus(const World& world, const Raid& raid, Object& status)
{
    // A time of zero or less means that none is set and goes out as an empty text.
    auto dateOrEmpty = [&](int64_t time) { return Json(time > 0 ? world.date(time) : ""); };
    // The player's raid id counts only while a raid is set; without one, 0 hides what an earlier
    // raid may have left.
    status["user_raid_id"] = toJson(raid.raid_id != 0 ? raid.user_raid_id : 0);
    status["active_raid_id"] = toJson(raid.raid_id);
    status["raid_end"] = dateOrEmpty(raid.end_at);
    status["raid_end_date"] = dateOrEmpty(raid.end_at);
    status["raid_failed_id"] = toJson(raid.failed_id);
    status["current_point"] = toJson(raid.point);
    status["raid_cleared"] = status["raid_id"] = status["raid_reward_flg"] = toJson(0); // rewarded at once
    status["raid_map"] = toJson(raid.map_id);
    status["hit_raid_rarity"] = toJson(raid.next_rarity);
    status["raid_called"] = toJson(raid.called);
    status["raid_step"] = toJson(raid.step);
    status["raid_point"] = toJson(raid.point);
    status["raid_point_rare"] = toJson(raid.point_rare);
    status["next_raid_step_at"] = dateOrEmpty(raid.next_step_at);
}

Json eventFactory(const Player& player)
{
    Array data;
    if (player.event.event_id != 0) {
        // Without an event the list stays empty, but EventFactoryData itself is still sent.
        data.push_back(object({{"event_id", toJson(player.event.event_id)},
                               {"lv", toJson(player.event.factory_lv)},
                               {"factory", toJson(player.event.factory)}}));
    }
    return object({{"EventFactoryData", Json(data)}});
}

// Sends the player's whole state in one reply, most of it copied field by field under the name the
// game knows.
void userGet(Call& call)
{
    World& world = call.world;
    Player& player = call.player;
    // Both come before anything is copied, so that the reply carries what they change.
    world.settleStamina();
    settleRaid(world);
    Object status;
    auto copy = [&](const char* name, const auto& value) { status[name] = toJson(value); };
    copy("nickname", player.nickname);
    copy("profile_comment", player.profile_comment);
    copy("disp_user_id", player.disp_user_id);
    copy("money", player.money);
    copy("citymedal", player.citymedal);
    copy("cristal", player.cristal);
    copy("free_cristal", player.free_cristal);
    copy("stamina", player.stamina);
    copy("max_stamina", player.max_stamina);
    copy("recovery_stamina_second", world.staminaPeriod());
    copy("friend_count", world.friendCount());
    copy("user_color_id", player.user_color_id);
    copy("tutorial_progress", player.tutorial_progress);
    copy("max_storage", player.max_storage);
    copy("storage_lv", player.storage_lv);
    copy("cityhall_point", player.cityhall_point);
    copy("user_city_lv", player.city_lv);
    copy("user_population", player.population);
    copy("unlock_called", player.unlock_called);
    // good_used belongs to the day in good_day. On any other day 0 is sent, and the old count
    // needs no clearing here.
    copy("poke_count", player.good_day == world.day() ? player.good_used : 0);
    copy("judge_flg", 0);
    copy("unlocked_productions", player.unlocked_productions);
    copy("unlocked_buildings", player.unlocked_buildings);
    copy("map_id", player.map_id);
    copy("profile_color", player.profile_color);
    copy("profile_image", player.profile_image);
    copy("option", player.option);
    copy("cityhall", player.cityhall);
    copy("storage", player.storage);
    copy("central_object_storage", player.central_object_storage);
    copy("city_site", player.city_site);
    copy("mission", player.mission);
    copy("build_history", player.build_history);
    copy("last_levelup_at", player.last_levelup_at);
    copy("item", player.item);
    copy("award", player.award);
    status["city_all"] = cities(player);
    status["display_list"] = Json(recommended(call));
    // Left out of the reply altogether when there are no steps.
    if (!player.site_steps.empty()) {
        status["site_unlock_step"] = object({{"CitySiteUnlockStepData", toJson(player.site_steps)}});
    }
    raidStatus(world, player.raid, status);
    // A board that isn't there is sent as 0; with one panel, only raid_board_1 is.
    status["raid_board_0"] = toJson(player.panels.empty() ? 0 : player.panels.front().board_id);
    status["raid_board_1"] = toJson(player.panels.size() < 2 ? 0 : player.panels[1].board_id);
    status["event_factory"] = eventFactory(player);
    call.data["UserStatusData"] = Json(std::move(status));
    call.data["UserOrderMissionData"] = toJson(player.orders);
    call.data["UserPanelData"] = toJson(player.panels);
}

// The short form of userGet for stamina alone.
void userResume(Call& call)
{
    World& world = call.world;
    world.settleStamina();
    int period = world.staminaPeriod();
    // Read after settleStamina, so it fits the stamina sent beside it. With a period of 180
    // seconds and 50 gone since stamina_at, 130 are left.
    auto next = period - (world.now() - call.player.stamina_at);
    call.data["UserResumeData"] =
        object({{"ResumeStamina", object({{"user_stamina", toJson(call.player.stamina)},
                                          {"consume_stamina_at", Json(world.date(call.player.stamina_at))},
                                          {"recovery_stamina_second", toJson(period)},
                                          {"recovery_stamina_second_next", toJson(next)}})}});
}

void refillForCrystals(Call& call)
{
    call.world.pay("cristal", kRecoveryCrystals);
    call.world.settleStamina();
    // The larger of the two, so a refill never lowers stamina that is above the maximum: 70 of 50
    // stays 70.
    call.player.stamina = std::max(call.player.stamina, call.player.max_stamina);
}

void usePotion(Call& call)
{
    World& world = call.world;
    // Any other word than FULL uses up the half potion.
    bool full = call.text("recovery_type") == "FULL";
    world.addItem(full ? kFullPotion : kHalfPotion, -1);
    world.settleStamina();
    // Half is rounded up: with a maximum of 25 it gives 13.
    int gain = full ? call.player.max_stamina : (call.player.max_stamina + 1) / 2;
    call.player.stamina = std::min(call.player.max_stamina, call.player.stamina + gain);
}

// Keeps the furthest step reached and gives the rewards when the last one is first reached.
void tutorialProgress(Call& call)
{
    constexpr int kFinished = 20;
    Player& player = call.player;
    int progress = call.number("progress");
    // True only on the way across the limit: going from 19 to 20 pays, reporting 20 again doesn't.
    // loginResult starts its bonuses at the same number, so the two must change together.
    if (progress >= kFinished && player.tutorial_progress < kFinished) {
        for (const Row& row : call.world.master.table("master_tutorial_reward")) {
            call.world.present(row.text("reward_type"), row.number("reward_item_key"),
                               row.number("reward_volume"), kReasonTutorial);
        }
    }
    // Never goes back. A late report of 5 after 20 leaves 20, without which the rewards could be
    // earned again.
    player.tutorial_progress = std::max(player.tutorial_progress, progress);
}

// Lists the tables with version and number of parts, not their contents.
void masterTables(Call& call)
{
    Array tables;
    for (const Master::File& file : call.world.master.files()) {
        tables.push_back(object({{"table_name", Json(file.name)},
                                 {"version", toJson(file.version)},
                                 {"split_count", toJson(file.parts)}}));
    }
    call.data["Master"] = Json(tables);
}

// bgm, se and lang are named in the call's parameters too, but only the values below are stored.
void setOption(Call& call)
{
    Option& option = call.player.option;
    option.flg_bbs_write_friend_only = call.text("bbs_friend");
    option.flg_free_search = call.text("free_search");
    option.flg_push = call.text("push");
    // The same map_id that userGet sends back.
    call.player.map_id = call.number("default_map");
}

void setPicture(Call& call)
{
    call.player.picture = call.text("profile_image");
    // The current time serves as the picture's name, so the name changes as new pictures come in
    // later. userGet sends this name and not the picture itself.
    call.player.profile_image = std::to_string(call.world.now());
}

// Each row gives a call's name, its parameters parted by spaces, and its handler. register, login
// and login_migration, which a game uses before it has a session, carry Api::None. A parameter may
// be listed without being read: birthday is one.
constexpr Api kApis[] = {
    {"get_request_data", "", ignore, Api::None},
    {"register", "name birthday user_os profile_avatar_id password is_japanese country", registerPlayer,
     Api::None},
    {"login", "uuid application_id", login, Api::None},
    {"login_migration", "private_user_id password platform", migrate, Api::None},
    {"change_pass", "old_pass new_pass", changePassword},
    {"get_master", "", masterTables},
    {"user_get", "map_id", userGet},
    {"user_resume", "", userResume},
    {"stamina_recovery", "", refillForCrystals},
    {"item_use_stamina", "recovery_type", usePotion},
    {"tutorial_prize", "progress", tutorialProgress},
    {"user_option", "bgm se lang bbs_friend free_search push default_map", setOption},
    {"profile_name", "name", [](Call& call) { call.player.nickname = call.text("name"); }},
    {"profile_comment", "comment", [](Call& call) { call.player.profile_comment = call.text("comment"); }},
    {"profile_color", "color", [](Call& call) { call.player.profile_color = call.text("color"); }},
    {"profile_image", "profile_image prfile_avatar_id", setPicture},
};

} // namespace

// The table lives as long as the program, so the span may be kept.
std::span<const Api> accountApis()
{
    return kApis;
}

} // namespace standin
