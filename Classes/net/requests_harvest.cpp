/*
 * Gathers what the player collects and queues it, along with cleaning, drops and exchanges.
 * collect and production_collect only append a record to one of two strokes in mynetdata;
 * send_collected then turns each stroke that isn't empty into one request and empties it. The all_
 * methods work on a list that the caller owns: the two Array methods fill it, and all_collect
 * sends it. The remaining methods queue one request per call with its price.
 */
#include "net/connection.h"

#include "net/requests.h"
#include "records/lessons.h"
#include "records/request_queues.h"
#include "records/session.h"

#include <utility>

// Collecting, cleaning and picking up. What one stroke of the finger collects leaves as one request.

namespace {

// list is the name under which the records travel, and more is one further member; by default it
// is absent and leaves no trace in the request.
void send(Stroke& stroke, const char* api, const char* list, const Member& more = kAbsent)
{
    // A stroke without records sends nothing, and its price, if it has one, stays in it.
    if (!stroke.records.empty()) {
        // Records and price are taken out together and the stroke starts anew, so a second call
        // right after this one sends nothing twice.
        const Stroke collected = std::exchange(stroke, {});
        queueGameRequest(api, {{"log_id", 0}, {list, picojson::value(collected.records)}, more},
                         collected.price);
    }
}

} // namespace

void connection::collect(int user_object_id, int coin, const std::string& drop_type, int reward_item_id,
                         int reward_item_volume, const std::string& clean_at, const std::string& repair_at,
                         const std::string& collection_at, int repair)
{
    // Only adds to the stroke. Nothing is queued until send_collected runs, so three calls before
    // it make one request with three records.
    all_collectArray(&mynetdata->collect_list.records, user_object_id, coin, drop_type, reward_item_id,
                     reward_item_volume, clean_at, repair_at, collection_at, repair);
}

void connection::production_collect(int user_object_id, int coin, const std::string& drop_type,
                                    int drop_item_id, int drop_item_volume, const std::string& clean_at,
                                    const std::string& repair_at, const std::string& production_at,
                                    int production_type, int production_id, int production_quantity,
                                    int friend_coop_production_quantity)
{
    // The item is named drop_item_id and drop_item_volume here, whereas the record of
    // all_productcollectArray says reward_item_id and reward_item_volume. The two forms can't be
    // swapped.
    mynetdata->production_collect_list.records.push_back(
        record({{"user_object_id", user_object_id},
                {"coin", coin},
                {"drop_item_id", drop_item_id},
                {"drop_item_volume", drop_item_volume},
                {"drop_type", drop_type},
                {"clean_at", clean_at},
                {"repair_at", repair_at},
                {"production_at", production_at},
                {"production_type", production_type},
                {"production_id", production_id},
                {"production_quantity", production_quantity},
                {"friend_coop_production_quantity", friend_coop_production_quantity}}));
}

void connection::send_collected()
{
    // The progress of the tutorial rides along only while the lesson waits for a coin, and only if
    // something was collected: with an empty collect_list no request leaves to carry it.
    send(mynetdata->collect_list, "collect", "collect_data",
         lesson().waits == FOR_COIN ? Member("tutorial_progress", lesson().next) : kAbsent);
    // Comes second, so when both strokes hold records, the request for production stands behind
    // the one for coins.
    send(mynetdata->production_collect_list, "production_collect", "production_data");
}

void connection::all_collectArray(std::vector<picojson::value>* records, int user_object_id, int coin,
                                  const std::string& drop_type, int reward_item_id, int reward_item_volume,
                                  const std::string& clean_at, const std::string& repair_at,
                                  const std::string& collection_at, int repair)
{
    // Shared by collect, which passes the stroke, and by callers that gather a list of their own
    // for all_collect. The pointer is used without a check and must not be null. Equal
    // user_object_ids aren't merged; each call adds one record.
    records->push_back(record({{"user_object_id", user_object_id},
                               {"coin", coin},
                               {"reward_item_id", reward_item_id},
                               {"reward_item_volume", reward_item_volume},
                               {"drop_type", drop_type},
                               {"clean_at", clean_at},
                               {"repair_at", repair_at},
                               {"collection_at", collection_at},
                               {"flg_repair", repair}}));
}

void connection::all_productcollectArray(std::vector<picojson::value>* records, int user_object_id, int coin,
                                         const std::string& drop_type, int reward_item_id,
                                         int reward_item_volume, const std::string& clean_at,
                                         const std::string& repair_at, const std::string& harvest_at,
                                         int production_type, int production_id, int production_quantity,
                                         int friend_coop_production_quantity)
{
    // harvest_at is written twice, as collection_at and as production_at. Beside the members of an
    // ordinary record come those of the production, but there is no flg_repair. The list has the
    // same type as that of all_collectArray, so both kinds of record can stand in it.
    records->push_back(record({{"user_object_id", user_object_id},
                               {"coin", coin},
                               {"reward_item_id", reward_item_id},
                               {"reward_item_volume", reward_item_volume},
                               {"drop_type", drop_type},
                               {"clean_at", clean_at},
                               {"repair_at", repair_at},
                               {"collection_at", harvest_at},
                               {"production_at", harvest_at},
                               {"production_type", production_type},
                               {"production_id", production_id},
                               {"production_quantity", production_quantity},
                               {"friend_coop_production_quantity", friend_coop_production_quantity}}));
}

void connection::all_collect(const std::vector<picojson::value>* records, const Price& price)
{
    // The records are copied and the caller's list isn't emptied, so the caller has to clear it
    // before gathering again. An empty list is queued as well, unlike an empty stroke.
    queueGameRequest("all_collect", {{"log_id", 0}, {"collect_data", picojson::value(*records)}}, price);
}

void connection::clean(int user_object_id, const Price& price)
{
    queueGameRequest("clean", {{"user_object_id", user_object_id}}, price);
}

void connection::clean_help(int map_id, int log_id, int clean_help_index, int next_clean_user_object_id,
                            const std::string& next_clean_at, const std::string& disp_user_id,
                            const std::string& drop_type, int reward_item_id, int reward_item_volume,
                            const Price& price)
{
    // Two objects of the same call must not be confused: clean_help_index belongs to this
    // cleaning, while the next_ members tell of the one that follows. Numbers and times alike
    // travel as text.
    queueGameRequest("clean_help",
                     {{"map_id", map_id},
                      {"log_id", log_id},
                      {"clean_help_index", clean_help_index},
                      {"next_clean_user_object_id", next_clean_user_object_id},
                      {"next_clean_at", next_clean_at},
                      {"disp_user_id", disp_user_id},
                      {"drop_type", drop_type},
                      {"reward_item_id", reward_item_id},
                      {"reward_item_volume", reward_item_volume}},
                     price);
}

void connection::drop_item(const std::string& item_type, int item_id, int item_volume, const Price& price)
{
    // item_type and item_id go out together, with the volume as a count in text; the price waits
    // beside the request.
    queueGameRequest("drop_item",
                     {{"item_type", item_type}, {"item_id", item_id}, {"item_volume", item_volume}}, price);
}

void connection::production_exchange(int log_id, int user_object_id, int production_type, const Price& price)
{
    queueGameRequest(
        "production_exchange",
        {{"log_id", log_id}, {"user_object_id", user_object_id}, {"production_type", production_type}},
        price);
}
