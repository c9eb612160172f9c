/*
 * Fills the global record lists from the rows of the master tables. readGoals and readMarket are
 * the ways in; both go through readTable, which empties a list, makes one record per row and
 * leaves the columns to the overload of read for that record type. Some overloads also join in
 * rows of other tables or work out members from columns just read, so the order within them
 * counts. Every reading makes new records, so pointers to the old ones are invalid afterwards. The
 * running event is looked for only once the events are in.
 */
#include "town/master_records.h"

#include "records/award_records.h"
#include "records/catalogue_lookups.h"
#include "records/combine_records.h"
#include "records/event_records.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/raid_records.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/record_texts.h"
#include "town/reply_town.h"

#include <algorithm>
#include <numeric>

namespace {

// Each order of the materials becomes a recipe, so this limit keeps one row to at most 4! = 24 of
// them.
constexpr int kMostMaterials = 4; // of a recipe

// Columns of a row into members that bear their names.
class Columns
{
public:
    // Only a reference to the row is kept, so a Columns must not outlive its row. Most are
    // temporaries that last for one call.
    explicit Columns(const picojson::value& row) : row(row) {}
    // Takes pairs of a column name and a member and handles one pair per round. The member's type
    // picks the overload of take, so only int and std::string members compile. A misspelt name or
    // a pair that does not belong together still compiles, as the names are mere strings.
    template <class T, class... More> void operator()(const char* name, T& value, More&&... more) const
    {
        take(name, value);
        // After the last pair nothing is left to pass on. A plain if would still have to compile a
        // call without arguments, which does not exist.
        if constexpr (sizeof...(more) > 0) {
            (*this)(more...);
        }
    }
    // Open to the read functions, because setTexts and the columns that need special treatment
    // work on the raw row.
    const picojson::value& row;

private:
    void take(const char* name, int& value) const { value = columnInt(row, name); }
    void take(const char* name, std::string& value) const { value = columnText(row, name); }
};

void read(const Columns& row, ACTION_DATA& action)
{
    row("action_id", action.action_id, "action_type", action.action_type, "action_name", action.action_name,
        "unlock_level", action.unlock_level, "cityhall_point", action.cityhall_point);
    // This column is fetched as text and converted here, unlike the numbers above.
    action.consume_stamina = stoiEX(columnText(row.row, "consume_stamina"));
    setTexts(action, row.row);
}

// Brings three tables together in one record. The mission's own columns come first, because
// mission_id is the key to its rewards and its start condition.
void read(const Columns& row, MASTER_MISSION& mission)
{
    row("mission_id", mission.mission_id, "mission_rarity", mission.mission_rarity, "mission_city_lv",
        mission.mission_city_lv, "mission_citizen_id", mission.mission_citizen_id, "mission_type_id",
        mission.mission_type_id, "occur_provability", mission.occur_provability, "recur_probability",
        mission.recur_probability, "clear_action_id", mission.clear_action_id, "clear_action_key",
        mission.clear_action_key, "clear_action_value", mission.clear_action_value, "cleared_mission_id",
        mission.cleared_mission_id, "fixed_mission", mission.fixed_mission);
    setTexts(mission, row.row);
    // Goes through all rewards without stopping, so of several rows for one mission the last one
    // stays. The whole table is walked for each mission.
    for (const picojson::value& reward : masterRows("master_mission_reward")) {
        if (columnInt(reward, "mission_id") == mission.mission_id) {
            Columns{reward}("mission_reward_type", mission.mission_reward_type, "mission_reward_item_id",
                            mission.mission_reward_item_id, "mission_reward_volume",
                            mission.mission_reward_volume);
        }
    }
    // A mission without a row here keeps the initial values of its start condition.
    if (const picojson::value* start =
            findMasterRow("master_mission_start_condition", "mission_id", mission.mission_id)) {
        Columns{*start}("start_condition_type", mission.start_condition_type, "start_condition_method",
                        mission.start_condition_method, "start_condition_value",
                        mission.start_condition_value);
    }
}

// The raid's own columns come first, as both joins below go by raid_type_id.
void read(const Columns& row, MASTER_RAID& raid)
{
    row("raid_id", raid.raid_id, "raid_type_id", raid.raid_type_id, "raid_generator_id",
        raid.raid_generator_id, "clear_reward_type", raid.clear_reward_type, "clear_reward_id",
        raid.clear_reward_id, "clear_reward_volume", raid.clear_reward_volume, "open_panel_count",
        raid.open_panel_count, "flg_rare", raid.flg_rare, "raid_stamina_self", raid.raid_stamina_self,
        "raid_stamina_help", raid.raid_stamina_help, "clear_condition_count", raid.clear_condition_count,
        "clear_condition_count_rare", raid.clear_condition_count_rare, "unlock_level", raid.unlock_level,
        "clear_cityhall_point", raid.clear_cityhall_point);
    // The initial value of the member goes in as the fallback for a row without this column.
    raid.unlock_level_limit = columnInt(row.row, "unlock_level_limit", raid.unlock_level_limit);
    // The character that explains belongs to the type of raid and not to the single raid, so all
    // raids of a type get the same one.
    for (const picojson::value& type : masterRows("master_raid_type")) {
        if (columnInt(type, "raid_type_id") == raid.raid_type_id) {
            raid.raid_explain_character_id = columnInt(type, "raid_explain_character_id");
        }
    }
    for (const picojson::value& object : masterRows("master_raid_object")) {
        // Objects of other types and those flagged as deleted leave the slots as they are.
        if (columnInt(object, "raid_type_id") != raid.raid_type_id || columnInt(object, "flg_deleted") != 0) {
            continue;
        }
        // Slot 0 is for the common object and slot 1 for the rare one: a flg_rare of 1 fills
        // raid_object[1] and raid_character[1]. Both arrays share the index, and a second row of
        // the same rarity overwrites the first.
        const std::size_t slot = columnInt(object, "flg_rare") != 0 ? 1 : 0;
        RaidCharacter& character = raid.raid_character[slot];
        Columns{object}("raid_object_id", raid.raid_object[slot].raid_object_id, "raid_character_id",
                        character.raid_character_id, "raid_character_rate", character.raid_character_rate,
                        "raid_character_probability", character.raid_character_probability,
                        "others_raid_character_probability", character.others_raid_character_probability,
                        "friend_raid_character_probability", character.friend_raid_character_probability);
    }
    setTexts(raid, row.row);
}

void read(const Columns& row, MASTER_NG_WORD& entry)
{
    row("id", entry.id, "word", entry.word);
}

void read(const Columns& row, STORAGE_LV& level)
{
    row("storage_lv", level.storage_lv, "max_storage", level.max_storage, "consume_cristal",
        level.consume_cristal, "add_storage_volume", level.add_storage_volume);
}

void read(const Columns& row, EVENT_DATA& event)
{
    row("event_id", event.event_id, "event_start_at", event.event_start_at, "event_end_at",
        event.event_end_at, "sp_object_id", event.sp_object_id, "clear_reward_object_id",
        event.clear_reward_object_id, "event_character_probability", event.event_character_probability,
        "event_character_probability_friend", event.event_character_probability_friend, "sp_event_point_rate",
        event.sp_event_point_rate, "sp_count_rate", event.sp_count_rate, "sp_event_character_rate",
        event.sp_event_character_rate, "event_character_id", event.event_character_id,
        "event_friend_character_id", event.event_friend_character_id);
    // Worked out from the two texts just read, so these lines have to stay below the columns.
    // findRunningEvent compares these times and not the texts.
    event.event_start_time = gameScene::change_timestr(event.event_start_at);
    event.event_end_time = gameScene::change_timestr(event.event_end_at);
    setTexts(event, row.row);
}

void read(const Columns& row, M_EVENT_CHARACTER& character)
{
    row("event_id", character.event_id, "event_character_id", character.event_character_id,
        "event_character_effect", character.event_character_effect);
}

void read(const Columns& row, M_EVENT_COLOR_PROBABILITY& color)
{
    row("event_id", color.event_id, "user_color_id", color.user_color_id, "event_production_id",
        color.event_production_id, "probability", color.probability);
}

void read(const Columns& row, M_EVENT_FACTORY_GRADE& grade)
{
    row("event_id", grade.event_id, "object_id", grade.object_id, "object_lv", grade.object_lv,
        "unlock_hour_count", grade.unlock_hour_count, "condition_count", grade.condition_count,
        "condition_crystal_volume", grade.condition_crystal_volume, "min_volume", grade.min_volume,
        "max_volume", grade.max_volume, "min_time", grade.min_time, "max_time", grade.max_time, "drop_rate",
        grade.drop_rate, "drop_type", grade.drop_type, "drop_key", grade.drop_key, "drop_volume",
        grade.drop_volume);
}

void read(const Columns& row, M_EVENT_MANUAL& page)
{
    row("event_id", page.event_id, "page_index", page.page_index, "resource_name", page.resource_name);
    setTexts(page, row.row);
}

void read(const Columns& row, M_EVENT_OBJECT_GRADE& grade)
{
    row("event_id", grade.event_id, "event_object_lv", grade.event_object_lv, "event_object_id",
        grade.event_object_id, "event_production_id", grade.event_production_id, "event_production_volume",
        grade.event_production_volume);
}

void read(const Columns& row, M_EVENT_PRODUCTIN& product)
{
    row("event_production_id", product.event_production_id, "event_id", product.event_id, "color_id",
        product.color_id, "create_at", product.create_at, "update_at", product.update_at);
    setTexts(product, row.row);
}

void read(const Columns& row, M_EVENT_RANKING_BONUS& bonus)
{
    row("event_id", bonus.event_id, "event_ranking_bonus_no", bonus.event_ranking_bonus_no,
        "event_ranking_bonus_rank_start", bonus.event_ranking_bonus_rank_start,
        "event_ranking_bonus_rank_end", bonus.event_ranking_bonus_rank_end, "event_ranking_bonus_type",
        bonus.event_ranking_bonus_type, "event_ranking_bonus_id", bonus.event_ranking_bonus_id,
        "event_ranking_bonus_volume", bonus.event_ranking_bonus_volume);
}

void read(const Columns& row, M_EVENT_LAYOUT& place)
{
    row("layout_type", place.layout_type, "layout_index", place.layout_index, "map_id", place.map_id, "x",
        place.x, "y", place.y);
}

void read(const Columns& row, M_EVENT_EVENT_POINT_REWARD& reward)
{
    row("event_id", reward.event_id, "achieve_step", reward.achieve_step, "achieve_point",
        reward.achieve_point, "reward_type", reward.reward_type, "reward_key", reward.reward_key,
        "reward_volume", reward.reward_volume);
}

void read(const Columns& row, StMasterFriend& limit)
{
    row("city_lv", limit.city_lv, "max_friend_num", limit.max_friend_num);
}

void read(const Columns& row, StMasterAward& award)
{
    row("award_id", award.award_id, "condition_action_type", award.condition_action_type);
    setTexts(award, row.row);
}

void read(const Columns& row, StMasterAwardCondition& condition)
{
    row("award_id", condition.award_id, "award_condition_rank", condition.award_condition_rank,
        "award_condition_id", condition.award_condition_id, "award_condition_times",
        condition.award_condition_times);
    setTexts(condition, row.row);
}

void read(const Columns& row, StMasterAwardConditionName& name)
{
    row("award_condition_id", name.award_condition_id, "award_condition_name", name.award_condition_name);
}

void read(const Columns& row, StMasterAwardReward& reward)
{
    row("award_id", reward.award_id, "award_condition_rank", reward.award_condition_rank, "award_reward_num",
        reward.award_reward_num, "award_reward_type", reward.award_reward_type, "award_reward_key",
        reward.award_reward_key, "award_reward_volume", reward.award_reward_volume);
}

void read(const Columns& row, ShopData& offer)
{
    row("object_shop_display_id", offer.object_shop_display_id, "object_id", offer.object_id, "shop_type",
        offer.shop_type, "flg_special_tab", offer.flg_special_tab, "object_price", offer.object_price,
        "object_lvlimit", offer.object_lvlimit, "flg_object_display", offer.flg_object_display,
        "object_purchaselimit", offer.object_purchaselimit, "sell_start_at", offer.sell_start_at,
        "sell_end_at", offer.sell_end_at);
    // The rarity is not a column of the shop table but is looked up by object id, which therefore
    // has to be read first.
    offer.rarity = searchImageRare(offer.object_id);
    // Reading an offer reaches beyond its own record, since the price is handed on for the object.
    // It needs both the id and the price from above.
    searchImageInBuildCost(offer.object_id, offer.object_price);
}

void read(const Columns& row, M_REWARD& reward)
{
    row("reward_id", reward.reward_id, "type", reward.type, "key", reward.key, "volume", reward.volume);
}

// A table can be read this way if there is an overload of read for its record type; the type of
// the list picks it. An empty table leaves an empty list.
template <class Record> void readTable(const char* table, OwnedList<Record>& records)
{
    records.clear();
    const picojson::array& rows = masterRows(table);
    records.reserve(rows.size());
    for (const picojson::value& row : rows) {
        // The record is already in the list while it is being filled. The list owns it through a
        // unique_ptr, so its address stays the same when the list grows or is sorted.
        read(Columns(row), *records.emplace_back(std::make_unique<Record>()));
    }
}

void readDefinitions()
{
    // The pairs hold references to members of mynetdata, so assigning to value below writes
    // straight into them. A further definition needs no more than another line here.
    const std::pair<const char*, int&> values[] = {
        {"RAID_START_LEVEL", mynetdata->raid_start_level},
        {"STAMINA_RECOVERY_HELP", mynetdata->stamina_recovery_help},
        {"EVENT_POINT_COLLECT", mynetdata->event_point_collect},
    };
    for (const picojson::value& row : masterRows("master_definition")) {
        for (const auto& [name, value] : values) {
            // A definition that the table does not have leaves its member as it was. If a name
            // occurs twice, the later row counts.
            if (columnText(row, "definition_name") == name) {
                value = columnInt(row, "definition_value");
            }
        }
    }
}

// Selected buildings are compared in order, so each order of the materials is a recipe of its own.
void readRecipes()
{
    master_combine_data.clear();
    for (const picojson::value& row : masterRows("master_object_combine")) {
        // Stands in for the ids of a row that is not an object. It is not an array either, so the
        // count becomes 0 and the row is passed over.
        const picojson::value none;
        const picojson::value& ids = row.is<picojson::object>() ? row.get("object_ids") : none;
        const int count = ids.is<picojson::array>() ? static_cast<int>(ids.get<picojson::array>().size()) : 0;
        // One material alone makes no combination, and rows with more than four are left out
        // altogether instead of being cut short.
        if (count < 2 || count > kMostMaterials) {
            continue;
        }
        // The places are permuted and not the ids. next_permutation reaches all orders only from
        // an ascending start, which iota provides whatever order the ids come in. Three ids give 0
        // 1 2, then 0 2 1 and so on to 2 1 0, six recipes in all; if two ids are equal, some of
        // the six are alike.
        std::vector<int> order(static_cast<std::size_t>(count));
        std::iota(order.begin(), order.end(), 0);
        do {
            auto recipe = std::make_unique<MASTERCOMBINE_DATA>();
            for (int place : order) {
                const picojson::value& id = ids.get(static_cast<std::size_t>(place));
                // An id that is not a number becomes 0 but keeps its place, so the recipe has as
                // many materials as the row.
                recipe->object_ids.push_back(id.is<double>() ? toInt(id.get<double>()) : 0);
            }
            // The result, the combine id and the grade are the same in every order; only
            // object_ids differs between the recipes of a row.
            Columns{row}("result_object_id", recipe->result_object_id, "object_combine_id",
                         recipe->object_combine_id, "object_grade", recipe->object_grade);
            master_combine_data.push_back(std::move(recipe));
        } while (std::next_permutation(order.begin(), order.end()));
    }
}

void findRunningEvent()
{
    // The loop does not stop at the first hit, so if several events run at once, the last in the
    // table counts. If none runs, event_id keeps the value it had.
    for (const auto& event : event_data) {
        if (gameScene::check_difftime(event->event_start_time, event->event_end_time) >= 0) {
            mynetdata->event_id = event->event_id;
        }
    }
}

} // namespace

void readGoals()
{
    readTable("master_action", action_data);
    readTable("master_mission", master_mission);
    // Taken right after the table is read, so it counts the rows of master_mission and nothing
    // else.
    mynetdata->mission_list_index = static_cast<int>(master_mission.size());
    // Stable, so that missions which based does not tell apart stay in the order of the table.
    std::stable_sort(master_mission.begin(), master_mission.end(), MASTER_MISSION::based);
    readTable("master_raid", master_raid);
    readDefinitions();
    readOrderMissions();
    readTable("master_ng_word", master_ng_word);
    readTable("master_storage_lv", storage_lv);
}

void readMarket()
{
    readTable("master_event", event_data);
    // Needs event_data with its times worked out, so it has to come after the table of events.
    findRunningEvent();
    readTable("master_event_character", mevent_character);
    readTable("master_event_color_probability", mevent_color_probability);
    readTable("master_event_factory_grade", mevent_factory_grade);
    readTable("master_event_manual", mevent_manual);
    readTable("master_event_object_grade", mevent_object_grade);
    readTable("master_event_production", mevent_production);
    readTable("master_event_ranking_bonus", mevent_ranking_bonus);
    readTable("master_event_layout", mevent_layout);
    readTable("master_event_point_reward", mevent_reward);
    readTable("master_max_friend", master_friend);
    readTable("master_award", master_award.awards);
    // The awards have just been replaced, so ranks found for the old ones no longer hold.
    master_award.ranks_known = false;
    readTable("master_award_condition", master_award.conditions);
    readTable("master_award_condition_name", master_award.condition_names);
    readTable("master_award_reward", master_award.rewards);
    readTable("master_object_shop", shopdata);
    readSatisfactionCaps();
    readRecipes();
    // This table may be absent, and then the list from an earlier reading stays. The other lists
    // are emptied in any case.
    if (master_data.contains("master_reward")) {
        readTable("master_reward", master_reward);
    }
}
