/*
 * Turns town, storage, event and site actions into named requests for the server. Each method
 * packs its arguments into JSON members and hands them with the request name to queueGameRequest;
 * nothing here waits for a reply or changes a record. A Price travels beside the members as its
 * own argument, and methods without one leave that argument to its default. Values go out as the
 * caller gives them, without a range check. Two methods also read shared state when called:
 * strage_allin takes the map from shown_town, and event_count picks a town by the last tap.
 */
#include "net/connection.h"

#include "net/requests.h"
#include "records/session.h"
#include "records/town.h"

// Buildings, city hall, storage, events and sites.

void connection::strage_in(int user_object_id, const Price& price)
{
    // The quoted name belongs to the request and is spelled differently from the method, so
    // renaming one must not touch the other.
    queueGameRequest("storage_in", {{"user_object_id", user_object_id}}, price);
}

void connection::strage_out(int user_object_id, int map_id, int grade, int design_id, int direction, int x,
                            int y, bool energy, const Price& price)
{
    // Several keys differ from the parameter names: grade, design, direction and position gain
    // "object_", and energy becomes "flg_energy".
    queueGameRequest("storage_out",
                     {{"user_object_id", user_object_id},
                      {"map_id", map_id},
                      {"object_grade", grade},
                      {"object_design_id", design_id},
                      {"object_direction", direction},
                      {"object_x", x},
                      {"object_y", y},
                      {"flg_energy", energy}},
                     price);
}

void connection::storage_lvup(int storage_lv, const Price& price)
{
    queueGameRequest("storage_lvup", {{"storage_lv", storage_lv}}, price);
}

void connection::strage_allin(const std::vector<int>& user_object_ids, const Price& price)
{
    // The map is no parameter but is read from shown_town at this moment, so call this while the
    // town that holds these objects is still the shown one. An empty id list is not filtered out;
    // the request is queued all the same.
    queueGameRequest("storage_allin",
                     {{"map_id", shown_town.map_id}, {"user_object_ids", numbers(user_object_ids)}}, price);
}

void connection::user_build_upgrade(int user_object_id, int grade, const Price& price)
{
    queueGameRequest("user_build_upgrade", {{"user_object_id", user_object_id}, {"object_grade", grade}},
                     price);
}

void connection::user_build_rebuild(int user_object_id, int grade, const Price& price)
{
    // Carries the same members as user_build_upgrade; the request name alone tells the two apart.
    queueGameRequest("user_build_rebuild", {{"user_object_id", user_object_id}, {"object_grade", grade}},
                     price);
}

void connection::user_build_repair(int user_object_id, const Price& price)
{
    queueGameRequest("user_build_repair", {{"user_object_id", user_object_id}}, price);
}

void connection::user_build_setclean(int user_object_id, const std::string& clean_at)
{
    // The time goes out as the text it came in, neither parsed nor checked here. No price goes
    // along.
    queueGameRequest("user_build_setclean", {{"user_object_id", user_object_id}, {"clean_at", clean_at}});
}

void connection::user_build_color(int user_object_id, int color, const Price& price)
{
    queueGameRequest("user_build_color", {{"user_object_id", user_object_id}, {"color", color}}, price);
}

void connection::user_build_sell(const std::vector<int>& user_object_ids, const Price& price)
{
    // One request and one Price cover the whole list, so the caller works out the price for the
    // objects together, not one by one.
    queueGameRequest("user_build_sell", {{"user_object_ids", numbers(user_object_ids)}}, price);
}

void connection::user_build_rpoint(const std::vector<int>& user_object_ids, const Price& price)
{
    // Same members as user_build_sell, a list under "user_object_ids"; again the name makes the
    // difference.
    queueGameRequest("user_build_rpoint", {{"user_object_ids", numbers(user_object_ids)}}, price);
}

void connection::cityhall_upgrade(int user_cityhall_id, int cityhall_lv, const Price& price)
{
    // The city hall is addressed by its own id under "user_cityhall_id", not by a user_object_id
    // as the buildings above are.
    queueGameRequest("cityhall_upgrade",
                     {{"user_cityhall_id", user_cityhall_id}, {"cityhall_lv", cityhall_lv}}, price);
}

void connection::cityhall_change(int user_cityhall_id, int map_id, const Price& price)
{
    queueGameRequest("cityhall_change", {{"user_cityhall_id", user_cityhall_id}, {"map_id", map_id}}, price);
}

void connection::cityhall_direction(int user_cityhall_id, int direction, const Price& price)
{
    // The key is plain "direction" here, while strage_out and central_storage_out use
    // "object_direction".
    queueGameRequest("cityhall_direction", {{"user_cityhall_id", user_cityhall_id}, {"direction", direction}},
                     price);
}

void connection::central_storage_out(int map_id, int user_central_object_id, int x, int y, int direction,
                                     const Price& price)
{
    // Mixed key style: the position goes as bare "x" and "y", unlike the "object_x" and "object_y"
    // of strage_out, but the direction keeps its "object_" prefix.
    queueGameRequest("central_storage_out",
                     {{"map_id", map_id},
                      {"user_central_object_id", user_central_object_id},
                      {"x", x},
                      {"y", y},
                      {"object_direction", direction}},
                     price);
}

void connection::central_storage_in(int user_central_object_id, const Price& price)
{
    queueGameRequest("central_storage_in", {{"user_central_object_id", user_central_object_id}}, price);
}

void connection::bg_change(int log_id, int map_id, int background_id)
{
    queueGameRequest("bg_change", {{"log_id", log_id}, {"map_id", map_id}, {"background_id", background_id}});
}

void connection::acceleration(int user_object_id, int action_type, int cristals, const Price& price)
{
    // The crystal amount is sent as a member while the Price goes separately. Nothing here
    // compares the two, so the caller keeps them in step.
    queueGameRequest("acceleration",
                     {{"user_object_id", user_object_id},
                      {"acceleration_action_type", action_type},
                      {"consume_cristal_volume", cristals}},
                     price);
}

void connection::satisfaction_update(int satisfaction, const std::string& main, const std::string& sub,
                                     int overflow)
{
    // The caller has worked out the four values beforehand; main and sub are passed on as text
    // without being looked into.
    queueGameRequest(
        "satisfaction_update",
        {{"satisfaction", satisfaction}, {"main", main}, {"sub", sub}, {"satisfaction_overflow", overflow}});
}

// --- events ---

void connection::event_init()
{
    queueGameRequest("event_init");
}

void connection::event_count()
{
    // Read when the request is built, so event_tap_state has to be set before this call.
    const int state = mynetdata->event_tap_state;
    // These two tap states concern the player's own town; in the other states the town on screen
    // counts.
    const bool own = state == EVENT_TAP_CHARACTER || state == EVENT_TAP_WINDOW;
    // The two ids can differ during a visit: a tap with EVENT_TAP_WINDOW sends the player's own id
    // through ownTown(), whereas a state outside the pair sends the id held in shown_town.
    queueGameRequest("event_count",
                     {{"disp_user_id", own ? ownTown().disp_user_id : shown_town.disp_user_id}});
}

void connection::event_character(int event_id, const std::string& disp_user_id, const Price& price)
{
    queueGameRequest("event_character", {{"event_id", event_id}, {"disp_user_id", disp_user_id}}, price);
}

void connection::event_result(const std::string& disp_user_id)
{
    queueGameRequest("event_result", {{"disp_user_id", disp_user_id}});
}

void connection::event_factory_info(int event_id)
{
    queueGameRequest("event_factory_info", {{"event_id", event_id}});
}

void connection::event_factory_upgrade(const std::string& event_id, const Price& price)
{
    // The event id is text here and becomes a JSON string, whereas event_factory_info takes the
    // same key as a number. Changing the parameter type would change what is sent.
    queueGameRequest("event_factory_upgrade", {{"event_id", event_id}}, price);
}

void connection::event_factory_reset(const std::string& event_id, const std::string& factory_id,
                                     const std::string& product_type, const Price& price)
{
    // The three ids and types are text, unlike the numeric factory_id of event_collect.
    queueGameRequest("event_factory_reset",
                     {{"event_id", event_id}, {"factory_id", factory_id}, {"product_type", product_type}},
                     price);
}

void connection::event_factory_savetime(int event_id, int savetime, const Price& price)
{
    queueGameRequest("event_factory_savetime", {{"event_id", event_id}, {"savetime", savetime}}, price);
}

void connection::event_collect(int event_id, int factory_id, int event_point, int product_volume, int item_id,
                               int item_volume, const Price& price)
{
    // Points, product and item amounts are all given by the caller; the request reports them and
    // computes none.
    queueGameRequest("event_collect",
                     {{"event_id", event_id},
                      {"factory_id", factory_id},
                      {"event_point", event_point},
                      {"product_volume", product_volume},
                      {"item_id", item_id},
                      {"item_volume", item_volume}},
                     price);
}

// --- sites ---

void connection::unlock_site_step(int site_unlock_id)
{
    queueGameRequest("unlock_site_step", {{"site_unlock_id", site_unlock_id}});
}

void connection::unlock_site_step_crystal(int site_unlock_id, const Price& price)
{
    // Among the step requests this one carries a Price; the plain, friend, count and call variants
    // send none.
    queueGameRequest("unlock_site_step_crystal", {{"site_unlock_id", site_unlock_id}}, price);
}

void connection::unlock_site_step_friend(int site_unlock_id, const std::string& disp_user_id)
{
    queueGameRequest("unlock_site_step_friend",
                     {{"site_unlock_id", site_unlock_id}, {"disp_user_id", disp_user_id}});
}

void connection::unlock_site_step_count(int site_unlock_id, const std::string& disp_user_id)
{
    // Same members as unlock_site_step_friend, so the name decides which of the two is meant.
    queueGameRequest("unlock_site_step_count",
                     {{"site_unlock_id", site_unlock_id}, {"disp_user_id", disp_user_id}});
}

void connection::unlock_site_step_call(int site_unlock_id)
{
    // Sends just the site id, as unlock_site_step does.
    queueGameRequest("unlock_site_step_call", {{"site_unlock_id", site_unlock_id}});
}

void connection::unlock_site_complete(int site_unlock_id, const Price& price)
{
    queueGameRequest("unlock_site_complete", {{"site_unlock_id", site_unlock_id}}, price);
}
