/*
 * Spreads one server reply over the global records that the scene works with: the player's figures
 * first, then his buildings, his storage, and what he has reached. userGetReply drives this, and
 * its order matters, since later steps use ids and levels that earlier ones have stored. Counts
 * that the phone has and the server has not yet heard of win over lower ones in the reply. If a
 * reply breaks off midway, the list sizes noted in unfinished let the next one start from the same
 * point. storageReply uses the storage step alone.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "records/catalogue.h"
#include "town/reply_town.h"

#include "engine/platform.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "net/envelope.h"
#include "records/award_records.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/event_records.h"
#include "records/kept_counts.h"
#include "records/lessons.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "scene/town_widgets.h"
#include "scene/tutorial.h"
#include "town/harvest.h"

#include <algorithm>

// "user_get": the player's whole state and his town.

namespace {
constexpr int kGoodsADay = 10;
constexpr int kDirtSpread = 3600; // frames; not all buildings get dirty at once
constexpr int kTimerLimit = 1 << 30;

// --- the player ---

void readPlayer(const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    shown_town.nickname = status.text("nickname");
    shown_town.profile_comment = status.text("profile_comment");
    shown_town.disp_user_id = status.text("disp_user_id");
    net.coin = status.longNumber("money");
    net.citymedal = status.number("citymedal");
    net.cristal = status.number("cristal");
    net.free_cristal = status.number("free_cristal");
    net.stamina = status.number("stamina");
    net.max_stamina = status.number("max_stamina");
    shown_town.friend_count = status.number("friend_count");
    net.user_color_id = status.number("user_color_id");
    net.tutorial_num = status.number("tutorial_progress");
    net.max_storage = status.number("max_storage");
    net.storage_value = status.number("storage_lv");
    net.cityhall_point = status.number("cityhall_point");
    net.recovery_stamina_second = status.number("recovery_stamina_second");
    // Stamina and its time are stored together, so recovery is counted from this reply;
    // applyStatus may replace the figures with those of "user_stamina".
    net.stamina_recovered_at = net.server_time;
    net.city_lv = std::max(status.number("user_city_lv"), 0);
    shown_town.unlock_called = status.real("unlock_called") != 0;
    // The server tells how many are used up, the record holds how many are left: a poke_count of 3
    // gives 7.
    net.poke_count = toInt(kGoodsADay - status.real("poke_count"));
    net.poke_counted_at = net.server_time;
    net.user_raid_id = std::to_string(status.number("user_raid_id"));
    // Zero first, so that a step that breaks off does not leave the flag of an earlier reply.
    net.judge_flg = 0;
    guardedStep([&] { net.judge_flg = status.number("judge_flg"); });

    // What was still on its way to the counters is in these figures.
    net.coin_pending = 0;
    // The sprites hang in the scene on their own account, so they are taken out before the list
    // that leads to them is emptied.
    for (const auto& drop : item_effect_objects) {
        drop->sprite->removeFromParent();
    }
    item_effect_objects.clear();
}

void readUnlocks(const ReplyObject& status)
{
    for (const int product : status.numbersAmong("unlocked_productions")) {
        unlock_product_id.push_back(product);
    }
    for (const int building : status.numbersAmong("unlocked_buildings")) {
        unlock_build_id.push_back(building);
    }
}

void readOptions(const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    const ReplyObject option = status.object("option");
    net.flg_bbs_write_friend_only = stoiEX(option.text("flg_bbs_write_friend_only")) != 0;
    net.flg_free_search = stoiEX(option.text("flg_free_search")) != 0;
    net.flg_push = stoiEX(option.text("flg_push")) != 0;
    net.default_map_id = status.number("map_id");
    // A copy of what the server holds, taken after the fields above are read. optionsRefused puts
    // it back when a change of the options is turned down.
    net.agreed_options = {net.flg_push, net.flg_bbs_write_friend_only, net.flg_free_search,
                          net.default_map_id};
}

void readMap(const ReplyObject& status)
{
    const int map = status.number("map_id");
    // While the flag is set the town keeps the map it already shows. userGetReply clears it as its
    // last step.
    if (!mynetdata->visit_reply_flag) {
        shown_town.map_id = map;
    }
}

void readSavedState()
{
    MyNetData& net = *mynetdata;
    engine::Settings& settings = engine::settings();
    shown_town.population = std::max(settings.getInt("population"), 0);
    net.repo_id = settings.getDouble("repo_id");
    net.ev_repo_id = settings.getDouble("ev_repo_id");
    net.bbs_id = settings.getDouble("bbs_id");
    // Needs readPlayer to have run, as the id saved here is the one it has just taken from the
    // reply.
    settings.setString("disp_user_id", shown_town.disp_user_id);
    settings.flush();
}

void showBadges(gameScene& town)
{
    // The badges come from the phone's own settings, not from the reply, so they outlast a
    // restart.
    const engine::Settings& settings = engine::settings();
    town.land_count_change(settings.getInt("new_land"));
    town.storage_count_change(settings.getInt("new_strage"));
    town.mission_count_change(settings.getInt("new_mission"));
    town.friend_count_change(settings.getInt("new_friend"));
    town.message_count_change(settings.getInt("new_message"));
    town.present_count_change(settings.getInt("new_present"));
}

void applyStatus(gameScene& town, const ReplyObject& reply, const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    // Must come before readPlayer, which writes into shown_town: on a visit the name and figures
    // of the player would otherwise land in the town of somebody else.
    if (town.isVisit()) {
        town.clearGameData(false);
        comeHome();
        town.gameinit(LOADING_HOME, kLoadAll);
    }
    readPlayer(status);
    readUnlocks(status);
    readMap(status);
    // Moves the start on from its waiting state alone, so a later "user_get" does not begin the
    // bonus again.
    if (tutorialDone() && net.popup_check == START_WAITING) {
        net.popup_check = START_BONUS;
    }
    readFrameColor(status);
    guardedStep([&] {
        // This object lies beside UserStatusData, not in it. All its members but the second figure
        // are read before anything is assigned, so a break at the first two leaves the stamina
        // from readPlayer standing.
        const ReplyObject stamina = reply.object("user_stamina");
        const std::string& since = stamina.text("consume_stamina_at");
        net.stamina = stamina.number("user_stamina");
        net.recovery_stamina_second = stamina.number("recovery_stamina_second");
        recoverStamina(since);
    });
    readOptions(status);
    readSavedState();
    showBadges(town);
    if (town.widgets->xxchild_Text_userLevel) {
        town.widgets->xxchild_Text_userLevel->setText(shown_town.nickname);
    }
    net.cristal_changed = 0;
}

// --- his town ---

// What the lists held before a reply that broke off; its request comes again and would double them.
struct
{
    int session = 0; // of the reply; 0 = the last one got through
    std::size_t placed = 0, stored = 0, sites = 0;
} unfinished;

void takeBackUnfinished(gameScene& town)
{
    // The sizes belong to the session they were noted in and say nothing about the lists of
    // another one.
    if (unfinished.session == mynetdata->session) {
        // With 40 buildings noted and 55 in the list, the last 15 go. They leave through the town,
        // which also takes them off the screen; each call shortens the list, which ends the loop.
        while (build_objects.size() > unfinished.placed) {
            town.takeObjectOut(*build_objects.back());
        }
        // The smaller size is used because resize would otherwise fill a list that has become
        // shorter with empty entries.
        strage_objects.resize(std::min(strage_objects.size(), unfinished.stored));
        area_check.resize(std::min(area_check.size(), unfinished.sites));
    }
    unfinished.session = 0;
}

void startTimers(Build_Object& object, const ReplyObject& row)
{
    const bool factory = searchImageBuildCategoryType(object.object_id) == CATEGORY_FACTORY;
    const picojson::value& due_at = row.value(factory ? "product_time" : "collection_time");
    // A missing date or kOpenEnd means that nothing has an end yet; the time is then counted from
    // when the building was put up.
    const bool due = due_at.is<std::string>() && due_at.get<std::string>() != kOpenEnd;
    const std::string& built_at = row.text("buiid_at");
    double seconds = 0;
    if (due) {
        // production_type counts from 1, the slots from 0: type 2 is slot 1. The caller has to set
        // it before this runs.
        const int slot = factory ? object.production_type - 1 : 0;
        const int takes = searchImageCreatetime(object.object_id, object.grade, slot) / kFramesPerSecond;
        // Turns the time of the end into time already worked. If the work takes 300 seconds and
        // sub_time gives -100, 200 are done; at +50 it is 350. An end further off than the whole
        // work gives 0.
        seconds = std::max(takes + std::trunc(ServerTime::sub_time(due_at.get<std::string>())), 0.0);
    } else {
        seconds = std::trunc(ServerTime::sub_time(built_at));
    }
    // Clamped while still a double, because casting a value that does not fit into an int is
    // undefined. The limit of 1 << 30 fits with room to spare.
    object.work_frames = static_cast<int>(
        std::clamp<double>(object.work_frames + seconds * kFramesPerSecond, -kTimerLimit, kTimerLimit));

    object.dirt_frames = engine::random31() % kDirtSpread;
    object.dirt_interval = framesOf(searchImageCleanCheckTime(object.object_id, object.grade));
    object.clean_count = std::clamp(row.number("clean_count"), 0, kMostCleanings);
}

void showState(Build_Object& object, const ReplyObject& row)
{
    const bool playing = mydata->scene_mode == SCENE_PLAY;
    if (row.value("clean_at").is<std::string>()) {
        object.setTexture_coinIcon(ICON_DIRTY, playing);
    }
    // Comes after the dirt, so a building that is both dirty and broken is given the broken icon
    // last.
    if (row.number("flg_repair") != 0) {
        object.setTexture_coinIcon(ICON_BROKEN, playing);
    }
}

void placeTown(gameScene& town, const ReplyObject& status)
{
    const std::optional<ReplyObject> city = readCities(status);
    // Leaves town_is_whole false, as userGetReply set it.
    if (!city) {
        return;
    }
    const bool placed = placeBuildings(town, *city, [](Build_Object& object, const ReplyObject& row) {
        // Set ahead of startTimers, which picks the slot of a factory by it.
        object.production_type = row.number("production_type");
        if (tutorialDone()) {
            startTimers(object, row);
            showState(object, row);
        }
    });
    readSatisfactionCaps();
    // The call stands left of && on purpose: the other way round, a building that failed to be
    // placed would skip the satisfaction of the other maps.
    shown_town.town_is_whole = addSatisfactionOfOtherMaps(status) && placed;
    town.changeBG(shown_town.background_id);
    readCityHalls(status, *city);
    placeCityHall(town);
}

void readEventObjects()
{
    // Filled from the master data at each "user_get", so the old rows have to go or they would
    // double.
    master_event_sp_object.clear();
    for (const picojson::value& row : masterRows("master_event_sp_object")) {
        EVENT_DATA& object = master_event_sp_object.emplace_back();
        object.event_id = columnInt(row, "event_id");
        object.sp_object_id = columnInt(row, "sp_object_id");
        object.sp_event_character_rate = columnInt(row, "sp_character_rate");
    }
}

// The server has yet to hear what has become of it.
bool isOnItsWay(int instance_id, int object_id)
{
    return std::ranges::any_of(picoobj, [=](const QueuedRequest& request) {
        return std::ranges::any_of(request.price.changes, [=](const Before& before) {
            // Looks for a queued request whose building lay in the storage before it. The server
            // still lists such a building as stored. Both ids must match, so the same instance_id
            // with another object_id is a different thing.
            return before->stored && before->data.instance_id == instance_id &&
                   before->data.object_id == object_id;
        });
    });
}

// What lies there already stays, what has just been taken out stays away.
void readStorage(gameScene& town, const ReplyObject& status)
{
    // Adds what is new and removes nothing. A pair of ids that is already in strage_objects is
    // skipped, so this can run over a filled storage without doubling it.
    const auto store = [&](const ReplyObject& row, int object_id, int grade, int color) {
        const int id = row.number("instance_id");
        if (!isOnItsWay(id, object_id) && std::ranges::none_of(strage_objects, [=](const auto& stored) {
                return stored->instance_id == id && stored->object_id == object_id;
            })) {
            town.set_strageObject_init(id, object_id, grade, color, row.number("direction"));
        }
    };
    readEach(status.objects("storage"), "stored buildings", [&](const ReplyObject& row) {
        store(row, row.number("object_id"), readGrade(row), readColor(row));
    });
    // Decorations come with an id of another kind, which is translated before the comparison
    // above; grade and colour are fixed at 1.
    readEach(status.objects("central_object_storage"), "stored decorations",
             [&](const ReplyObject& row) { store(row, searchImageCastumID(row.number("object_id")), 1, 1); });
}

void readRecommended(const ReplyObject& status)
{
    const std::vector<int> displayed = status.numbersAmong("display_list");
    // An empty list keeps the recommendations that are there.
    if (!displayed.empty()) {
        recommend_shop_list.clear();
        recommendObjects(displayed);
    }
}

// --- what he has reached ---

void readMissions(gameScene& town, const ReplyObject& status)
{
    mynetdata->mission_count = 0;
    readEach(status.objects("mission"), "requests", [](const ReplyObject& row) {
        const int id = row.number("mission_id");
        const int progress = std::max(row.number("progress_value"), 0);
        const bool cleared = row.number("flg_clear") > 0;
        const int started = row.number("mission_at");
        for (const auto& mission : master_mission) {
            // A request that has reached its goal keeps its state here: the answer to its own last
            // report settles it, and progressRefused can open it again.
            if (mission->mission_id != id || mission->status == MISSION_REACHED) {
                continue;
            }
            if (cleared) {
                mission->status = MISSION_CLEARED;
                ++mynetdata->mission_count;
            } else {
                // What the server has yet to hear of stays counted.
                const int counted = mission->status == MISSION_RUNNING ? mission->progress_value
                                                                       : keptCount(Counter::Request, id);
                mission->status = MISSION_RUNNING;
                mission->sent_progress_value = progress;
                // Never falls behind what the phone has counted: with 7 here and 5 from the
                // server, progress is 7 while sent_progress_value is 5. If the request was not
                // running yet, the count kept on the phone stands in for the 7.
                mission->progress_value = std::max(counted, progress);
                mission->mission_at = started;
            }
        }
    });
    // Has to follow the rows: those still marked as offered are the ones that the reply did not
    // name.
    for (const auto& mission : master_mission) {
        if (mission->status == MISSION_OFFERED) {
            mission->status = MISSION_AVAILABLE;
        }
    }
    town.checkFreeMissionList();
}

void readPanels(const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    net.active_raid_id = status.number("active_raid_id");
    net.raid_board_0 = status.number("raid_board_0");
    // Falls back on its present value when the reply does not carry it.
    net.raid_board_1 = status.number("raid_board_1", net.raid_board_1);
    net.countPanels();
}

void readRaid(const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    net.raid_end = status.text("raid_end");
    shown_town.raid_end_date = status.text("raid_end_date");
    net.raid_failed_id = status.number("raid_failed_id");
    net.raid_current_point = status.number("current_point");
    net.raid_cleared = status.number("raid_cleared");
    net.raid_id = status.number("raid_id");
    net.raid_reward_flg = status.number("raid_reward_flg");
    // Relies on active_raid_id, which readPanels has to read first; -1 stands for no raid map.
    shown_town.raid_map = net.active_raid_id > 0 ? status.number("raid_map") : -1;
    net.hit_raid_rarity = status.number("hit_raid_rarity", net.hit_raid_rarity);
}

void readRunningRaid(const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    for (const auto& raid : master_raid) {
        // Leaves at most the raid named by active_raid_id running, so this too needs readPanels
        // before it.
        if (raid->raid_id == net.active_raid_id) {
            raid->raid_status = RAID_RUNNING;
            raid->raid_called = status.number("raid_called");
            raid->raid_step = status.number("raid_step");
            raid->raid_point = status.number("raid_point");
            raid->raid_point_rare = status.number("raid_point_rare", raid->raid_point_rare);
        } else if (raid->raid_status == RAID_RUNNING) { // it ended while the player was elsewhere
            raid->raid_status = RAID_OVER;
        }
    }
    readDate(status.text("next_raid_step_at"), shown_town.raid_time);
    readDate(status.text("next_raid_step_at"), net.raid_next_time);
}

void readBuildHistory(const ReplyObject& status)
{
    build_counts.clear();
    readEach(status.objects("build_history"), "counts of buildings", [](const ReplyObject& row) {
        build_counts.push_back(std::make_unique<MISSION_LV>(
            MISSION_LV{row.number("user_id"), row.number("object_id"), row.number("build_count")}));
    });
}

void readItems(const ReplyObject& status)
{
    // Joins two sources: the reply gives the volumes, the master data the items. An item the reply
    // does not name is listed with 0, and a volume without a master row is dropped. If an id comes
    // twice, the later row counts.
    std::map<int, int> held;
    readEach(status.objects("item"), "items", [&](const ReplyObject& row) {
        held.insert_or_assign(row.number("item_id"), row.number("volume"));
    });
    item_objects.clear();
    for (const picojson::value& row : masterRows("master_item")) {
        auto item = std::make_unique<Item_Object>();
        item->item_id = columnInt(row, "item_id");
        item->item_type_id = stoiEX(columnText(row, "item_type_id"));
        item->item_name = columnText(row, "item_name");
        item->item_name_en = columnText(row, "item_name_en");
        item->item_detail = columnText(row, "item_detail");
        item->item_detail_en = columnText(row, "item_detail_en");
        const auto volume = held.find(item->item_id);
        item->volume = volume == held.end() ? 0 : volume->second;
        item_objects.push_back(std::move(item));
    }
}

void readAwards(const ReplyObject& status)
{
    std::map<int, int> steps;
    const std::vector<ReplyObject> rows = status.objects("award");
    std::vector<int> named;
    readEach(rows, "awards", [&](const ReplyObject& row) {
        // The id is noted before the step is read. A row that breaks off at its step is thus in
        // named but not in steps, which marks that award as unread below.
        named.push_back(row.number("award_id"));
        steps.try_emplace(named.back(), row.number("award_step"));
    });
    const bool nameless = named.size() < rows.size(); // that row may be about any of those without one
    // Yields the old value and sets the new one in a single step, so ranks are worked out at the
    // first reading and left alone by later ones.
    const bool ranks_known = std::exchange(master_award.ranks_known, true);
    for (const auto& award : master_award.awards) {
        const auto step = steps.find(award->award_id);
        award->unread = step == steps.end() && (nameless || std::ranges::count(named, award->award_id) > 0);
        if (award->unread) { // it counts on, for a later start to report
            award->award_step = std::max(award->award_step, keptCount(Counter::Award, award->award_id));
        }
        if (step == steps.end()) {
            continue;
        }
        // With 6 counted here and 4 from the server, award_step stays 6 and agreed_step becomes 4.
        award->award_step = std::max(award->award_step, step->second);
        award->agreed_step = step->second;
        // Each condition that is met overwrites the rank, so the last one in the list decides.
        // With 10, 50 and 100 in rising order and a step of 60, the rank of 50 remains.
        for (const auto& condition : master_award.conditions) {
            if (!ranks_known && condition->award_id == award->award_id &&
                condition->award_condition_times <= award->award_step) {
                award->award_rank = stoiEX(condition->award_condition_rank);
            }
        }
    }
    for (const auto& award : master_award.awards) {
        game_cont->award_best(award->award_id, keptCount(Counter::Award, award->award_id));
    }
}

void readEventFactory(const ReplyObject& status)
{
    MyNetData& net = *mynetdata;
    const std::vector<ReplyObject> events = status.object("event_factory").objects("EventFactoryData");
    readEach(events, "event factories", [&](const ReplyObject& event) {
        if (event.number("event_id") != net.event_id) {
            return;
        }
        shown_town.event_level = net.factory_level = event.number("lv");
        const std::vector<ReplyObject> factories = event.objects("factory");
        // Bounded by both sides: factories beyond the slots of factory_info_a are ignored, and
        // slots that the reply does not fill stay as they are.
        for (std::size_t slot = 0; slot < std::min(factories.size(), net.factory_info_a.size()); ++slot) {
            readFactorySlot(slot, factories[slot]);
        }
    });
}

void dropBoughtExtensions()
{
    // Uses the level that readPlayer has stored: at level 3 the extensions up to 3 go and 4 is the
    // lowest left.
    std::erase_if(storage_lv,
                  [](const auto& extension) { return extension->storage_lv <= mynetdata->storage_value; });
}

// The order counts: the sites are read before their conditions are built and marked, and
// readPanels comes ahead of the two raid steps, which go by its active_raid_id.
void applyProgress(gameScene& town, const ReplyObject& reply, const ReplyObject& status)
{
    readOpenSites(status);
    guardedStep([&] { readSiteSteps(status, true); });
    showOwner(town, status);
    buildSiteConditions();
    markSites();
    readMissions(town, status);
    readPanels(status);
    readRaid(status);
    readBuildHistory(status);
    readRunningRaid(status);
    connection::parseUserOrderMissionData(reply);
    readDate(status.text("last_levelup_at"), mynetdata->last_levelup_time);
    readItems(status);
    readAwards(status);
    readEventFactory(status);
    dropBoughtExtensions();
}

} // namespace

void userGetReply(GameReply& reply)
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return;
    }
    // Before anything is read, so that the sizes noted below do not include the remains of a reply
    // that broke off.
    takeBackUnfinished(*town);
    const ReplyObject status = reply.data().object("UserStatusData");
    applyStatus(*town, reply.reply, status);

    // Noted after applyStatus, which may have come home from a visit and set up the town anew, and
    // before the first building is placed.
    unfinished = {mynetdata->session, build_objects.size(), strage_objects.size(), area_check.size()};
    shown_town.town_is_whole = false; // until its last building has been read
    // If the town breaks off here, town_is_whole remains false.
    guardedStep([&] { placeTown(*town, status); });
    mynetdata->now_event_id = engine::settings().getInt("now_event_id");
    readEventObjects();
    readStorage(*town, status);
    readRecommended(status);
    applyProgress(*town, reply.reply, status);

    // Waits until the buildings stand, since it goes over the roads of the whole town at once.
    town->setAllRoadGraphics();
    resumeLessons(*town);
    town->setGridAreaSiteCheck();
    // Reached when the steps above have run through; a break before this leaves the session set,
    // and the next reply cuts the lists back.
    unfinished.session = 0;
    mynetdata->visit_reply_flag = false; // only now: a reply that broke off comes again for the same map
}

void storageReply(MenuReply& reply)
{
    gameScene* town = gameScene::sharedGameScene();
    // Left out on a visit, when the town on screen is not the one this storage belongs to.
    if (town && !town->isVisit()) {
        readStorage(*town, reply.data().object("UserStatusData"));
        refreshStorage(*town);
    }
}
