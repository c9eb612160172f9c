/*
 * Refills the localized texts of records that are already loaded, leaving their ids and other
 * values as they are. gameScene::reloadMasterString goes through the master tables one by one and
 * finds the record for each row, by id in most cases and by position for two event lists. The
 * setTexts overloads know which columns belong to which record type, and the templates pick the
 * right one through the type of the list. Order missions are the exception: their list is thrown
 * away and built anew.
 */
#include "scene/record_texts.h"

#include "records/actions.h"
#include "records/award_records.h"
#include "records/catalogue.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/raid_records.h"
#include "records/text.h"
#include "scene/game_scene.h"

namespace {

// Actions whose names the table tells otherwise.
struct ActionName
{
    ActionId action_id;
    const char* key;
    const char* name;
};
// Pairs of actions may share a key, as ACTION_COLOR and ACTION_COLORS do. The search is by
// action_id, so each needs its own entry.
constexpr ActionName kActionNames[] = {
    {ACTION_UPGRADE, "ls01803", "アップグレード"}, {ACTION_UPGRADES, "ls01803", "アップグレード"},
    {ACTION_COLOR, "ls01802", "カラー変更"},       {ACTION_COLORS, "ls01802", "カラー変更"},
    {ACTION_EVENTS, "ls01800", "イベント"},        {ACTION_REQUESTS, "ls01801", "ミッション"},
    {ACTION_COMBINING, "ls01804", "合成"},
};

// Keeps the old text when the row it should come from is missing.
void setFromRow(std::string& text, const picojson::value* row, const char* column)
{
    if (row) {
        text = columnLocalText(*row, column);
    }
}

void setRaidTypeTexts(MASTER_RAID& raid, const picojson::value& type)
{
    raid.raid_name = columnLocalText(type, "raid_name");
    raid.raid_detail = columnLocalText(type, "raid_detail");
    raid.raid_start_message = columnLocalText(type, "raid_start_message");
    raid.raid_success_end_message = columnLocalText(type, "raid_success_end_message");
    raid.raid_failed_end_message = columnLocalText(type, "raid_failed_end_message");
    raid.raid_caption_01 = columnLocalText(type, "raid_caption_01");
    raid.raid_caption_02 = columnLocalText(type, "raid_caption_02");
    raid.raid_caption_03 = columnLocalText(type, "raid_caption_03");
    raid.raid_character_detail = columnLocalText(type, "raid_character_detail");
    raid.raid_sp_effect_message = columnLocalText(type, "raid_sp_effect_message");
}

// The lists hold owning pointers. What comes back is a plain pointer that the list still owns, or
// null when nothing matches.
template <class List, class Has> auto* firstOf(const List& list, Has has)
{
    const auto found =
        std::find_if(list.begin(), list.end(), [&](const auto& record) { return has(*record); });
    return found == list.end() ? nullptr : found->get();
}

// Renews the texts of the first record with the row's id.
template <class List, class Id> void renewTexts(const char* table, List& list, const char* column, Id id)
{
    for (const picojson::value& row : masterRows(table)) {
        const int wanted = columnInt(row, column);
        if (auto* record = firstOf(list, [&](const auto& r) { return r.*id == wanted; })) {
            setTexts(*record, row);
        }
    }
}

// For records that stand in the order of their rows.
template <class List> void renewInOrder(const char* table, List& list)
{
    const picojson::array& rows = masterRows(table);
    for (std::size_t i = 0; i < std::min(rows.size(), list.size()); ++i) {
        setTexts(*list[i], rows[i]);
    }
}

} // namespace

// The row is not read. It only takes part in renewTexts, where its id finds the action; the name
// comes from kActionNames, and an action that is not listed there keeps the one it has.
void setTexts(ACTION_DATA& action, const picojson::value&)
{
    for (const ActionName& known : kActionNames) {
        if (known.action_id == action.action_id) {
            action.action_name = localText(known.key, known.name);
        }
    }
}

void setTexts(MASTER_MISSION& mission, const picojson::value& row)
{
    mission.mission_name = columnLocalText(row, "mission_name");
    mission.mission_clear_condition_text = columnLocalText(row, "mission_clear_condition_text");
    mission.citizen_start_message = columnLocalText(row, "citizen_start_message");
    mission.citizen_end_message = columnLocalText(row, "citizen_end_message");
    // Needs mission_citizen_id to be set already. With no matching citizen the old name stays.
    for (const picojson::value& citizen : masterRows("master_citizen")) { // the last one counts
        if (columnInt(citizen, "citizen_id") == mission.mission_citizen_id) {
            mission.citizen_name = columnLocalText(citizen, "citizen_name");
        }
    }
}

// The raid's own row is not read either. Its texts belong to the raid type, so raids with the same
// raid_type_id get the same ones, and raid_type_id must be filled in before this is called.
void setTexts(MASTER_RAID& raid, const picojson::value&)
{
    for (const picojson::value& type : masterRows("master_raid_type")) {
        if (columnInt(type, "raid_type_id") == raid.raid_type_id) {
            setRaidTypeTexts(raid, type);
        }
    }
    // Characters and objects are named by other tables, each looked up by the id that the raid
    // holds.
    for (RaidCharacter& character : raid.raid_character) {
        setFromRow(character.citizen_name,
                   findMasterRow("master_citizen", "citizen_id", character.raid_character_id),
                   "citizen_name");
    }
    for (RaidObject& object : raid.raid_object) {
        setFromRow(object.object_name, findMasterRow("master_object", "object_id", object.raid_object_id),
                   "object_name");
    }
}

void setTexts(EVENT_DATA& event, const picojson::value& row)
{
    event.event_name = columnLocalText(row, "event_name");
    event.event_detail = columnLocalText(row, "event_detail");
    event.event_reward_message = columnLocalText(row, "event_reward_message");
}

void setTexts(M_EVENT_MANUAL& page, const picojson::value& row)
{
    page.detail_text = columnLocalText(row, "detail_text");
}

void setTexts(M_EVENT_PRODUCTIN& product, const picojson::value& row)
{
    const std::string name = columnLocalText(row, "event_production_name");
    // Falls back to the plain column when the localized text is empty, so the product is not left
    // without a name.
    product.event_production_name = name.empty() ? columnText(row, "event_production_name") : name;
}

void setTexts(StMasterAward& award, const picojson::value& row)
{
    award.award_name = columnLocalText(row, "award_name");
    award.award_detail = columnLocalText(row, "award_detail");
}

void setTexts(StMasterAwardCondition& condition, const picojson::value& row)
{
    condition.award_condition_text = columnLocalText(row, "award_condition_text");
}

void readOrderMissions()
{
    // Checked before the list is cleared, so a missing table leaves the old orders in place. A
    // table that is there but empty does empty the list.
    if (!master_data.contains("master_order_mission")) {
        return;
    }
    // Destroys the old records; pointers to them must not be kept across this call.
    master_order_mission.clear();
    for (const picojson::value& row : masterRows("master_order_mission")) {
        auto order = std::make_unique<MASTER_ORDER_MISSION>();
        order->order_mission_id = columnInt(row, "order_mission_id");
        order->order_mission_name = columnLocalText(row, "order_mission_name");
        order->clear_reward_id = columnInt(row, "clear_reward_id");
        master_order_mission.push_back(std::move(order));
    }
}

// Run this after the master tables have been replaced and the records loaded. Apart from the order
// missions it adds and removes nothing, so pointers to the other records stay good.
void gameScene::reloadMasterString()
{
    renewTexts("master_action", action_data, "action_id", &ACTION_DATA::action_id);
    renewTexts("master_mission", master_mission, "mission_id", &MASTER_MISSION::mission_id);
    renewTexts("master_raid", master_raid, "raid_id", &MASTER_RAID::raid_id);
    readOrderMissions();
    renewTexts("master_event", event_data, "event_id", &EVENT_DATA::event_id);
    renewTexts("master_award", master_award.awards, "award_id", &StMasterAward::award_id);

    // Sites are found by site_unlock_id, not mission_id, and take just the two citizen messages
    // from this table. Their other texts stay, which is why setTexts for a mission is not used
    // here.
    for (const picojson::value& row : masterRows("master_site_unlock_condition")) {
        const int id = columnInt(row, "site_unlock_id");
        if (auto* site =
                firstOf(master_site_mission, [&](const auto& s) { return s.site_unlock_id == id; })) {
            site->citizen_start_message = columnLocalText(row, "citizen_start_message");
            site->citizen_end_message = columnLocalText(row, "citizen_end_message");
        }
    }
    // These two lists are matched by position, so they must still be in the order of their tables.
    renewInOrder("master_event_manual", mevent_manual);
    renewInOrder("master_event_production", mevent_production);
    for (const picojson::value& row : masterRows("master_award_condition")) {
        const int id = columnInt(row, "award_id"), rank = stoiEX(columnText(row, "award_condition_rank"));
        // An award can have a condition for each rank, so the id alone would always find the first
        // of them. Both ranks go through stoiEX and are compared as numbers, not as text.
        if (auto* condition = firstOf(master_award.conditions, [&](const auto& c) {
                return c.award_id == id && stoiEX(c.award_condition_rank) == rank;
            })) {
            setTexts(*condition, row);
        }
    }
    // Only the name is renewed; the rest of the product's data is left alone.
    for (const picojson::value& row : masterRows("master_production")) {
        const int id = columnInt(row, "production_id");
        if (auto* product =
                firstOf(productionImagedata, [&](const auto& p) { return p.production_id == id; })) {
            product->production_name = columnLocalText(row, "production_name");
        }
    }
}
