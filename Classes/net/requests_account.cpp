/*
 * Queues the account, session, present, shop and profile requests of the game. Most methods only
 * name the api and its members and let queueGameRequest add the session keys; register, login and
 * login_migration go without them. Some also note something for the time after the request: the
 * chosen drink, the present asked for, the new password, the receipt of a purchase. These notes
 * live in members of connection, in mynetdata or in the settings, so they have to be kept in step
 * with the requests.
 */
#include "net/connection.h"

#include "engine/platform.h"
#include "engine/settings.h"
#include "net/requests.h"
#include "phone/bridges.h"
#include "records/items.h"
#include "records/player_records.h"
#include "records/purchase.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"

#include <algorithm>

// Account, session, profile, presents and purchases.

namespace {
// The remainder by this has at most six digits: 12345678 gives the name 345678.
constexpr int kRegisteredNames = 1000000;
}

// Opens a session: the key of one that was broken off is none for it.
void connection::get_request_data()
{
    mynetdata->aes_key.clear();
    mynetdata->aes_iv.clear();
    queueGameRequest("get_request_data");
}

// Everybody starts as a number; the real name is chosen in the tutorial.
void connection::_register(const std::string&, const std::string& birthday, const std::string&, int avatar_id,
                           const std::string& password)
{
    const bool japanese = engine::platform().language == "ja";
    // The first and third text are ignored, and the name is drawn here. is_japanese and country
    // are wrapped in picojson::value, so they travel as plain text without percent-encoding;
    // is_japanese is the word true or false, not a JSON boolean.
    queueSessionlessRequest("register", {{"name", engine::random31() % kRegisteredNames},
                                         {"birthday", birthday},
                                         {"user_os", "Android"},
                                         {"profile_avatar_id", avatar_id},
                                         {"password", password},
                                         {"is_japanese", picojson::value(japanese ? "true" : "false")},
                                         {"country", picojson::value(PlatformDepend::getCountry())}});
}

void connection::login()
{
    // Both members come from the settings, so login_id and login_pass have to be stored before
    // this is called.
    queueSessionlessRequest("login", {{"uuid", engine::settings().getString("login_id")},
                                      {"application_id", engine::settings().getString("login_pass")}});
}

void connection::login_migration(const std::string& private_user_id, const std::string& password)
{
    queueSessionlessRequest(
        "login_migration",
        {{"private_user_id", private_user_id}, {"password", password}, {"platform", "Android"}});
}

void connection::change_pass(const std::string& old_password, const std::string& new_password)
{
    engine::Settings& settings = engine::settings(); // the answer may get lost: see game/errors.cpp
    // The list grows by one password with each change. Each is percent-encoded and ends with a
    // space, so that the space can separate them: after "one" and "two" the setting gains "one two
    // ".
    settings.setString("passwords_sent",
                       settings.getString("passwords_sent") + percentEnc(new_password) + " ");
    // Flushed before the request is queued, so that the setting is written before the server can
    // have changed the password.
    settings.flush();
    queueGameRequest("change_pass", {{"old_pass", old_password}, {"new_pass", new_password}});
    // Kept as it was typed, while the request and the setting hold the encoded form.
    mynetdata->new_pass = new_password;
}

void connection::user_resume()
{
    queueGameRequest("user_resume");
}

void connection::user_get()
{
    queueGameRequest("user_get", {{"map_id", ownTown().map_id}});
}

void connection::stamina_recovery(const Price& price)
{
    queueGameRequest("stamina_recovery", {}, price);
}

void connection::item_use_stamina(const std::string& type)
{
    queueGameRequest("item_use_stamina", {{"recovery_type", type}});
    const auto drink = std::ranges::find(drinks(), type, &Drink::recovery);
    // The place of the drink in drinks(), counted from 0, or -1 for a type that isn't there. The
    // request is queued in either case.
    recovery_type = drink == drinks().end() ? -1 : int(drink - drinks().begin());
}

void connection::tutorial_prize(int progress)
{
    queueGameRequest("tutorial_prize", {{"progress", progress}});
}

void connection::notification_get_check()
{
    // Names the last notification already known, which the notification_get of the windows doesn't
    // do.
    queueGameRequest("notification_get",
                     {{"latest_notification_id", engine::settings().getInt("last_notification_id")}});
}

void connection::notification_del(const std::vector<long>& notification_ids)
{
    // The ids travel as a JSON array of numbers, unlike single numbers, which become text.
    queueGameRequest("notification_delete", {{"notification_ids", numbers(notification_ids)}});
}

// --- presents ---

void connection::present_box()
{
    queueGameRequest("present_list");
}

void connection::present_unseal(int log_id, int present_num_id)
{
    const auto present =
        std::ranges::find(present_list, present_num_id, [](const auto& one) { return one->present_id; });
    // A copy is taken, so it outlasts a change of present_list. A present that isn't found adds an
    // empty entry, so that asked_presents still grows by exactly one for each request.
    asked_presents.push_back(present == present_list.end() ? PRESENT_LIST{} : **present);
    queueGameRequest("present_unseal", {{"log_id", log_id}, {"present_num_id", present_num_id}});
}

void connection::admin_present_list()
{
    queueGameRequest("admin_present_list");
    // This and the check below send the same request; the flag alone tells which of the two was
    // meant.
    present_list_check = false;
}

void connection::admin_present_list_check()
{
    queueGameRequest("admin_present_list");
    present_list_check = true;
}

void connection::admin_present_unseal(int present_num_id)
{
    queueGameRequest("admin_present_unseal", {{"present_num_id", present_num_id}});
}

// --- shop ---

void connection::exchange_item(int item_shop_display_id, int item_volume, const Price& price)
{
    // The price waits beside the request in picoobj and isn't a member of what is sent.
    queueGameRequest("exchange_item",
                     {{"item_shop_display_id", item_shop_display_id}, {"item_volume", item_volume}}, price);
}

void connection::exchange_object(int object_shop_display_id, int object_volume, const Price& price)
{
    queueGameRequest("exchange_object",
                     {{"object_shop_display_id", object_shop_display_id}, {"object_volume", object_volume}},
                     price);
}

void connection::exchange_cristal(int exchange_num)
{
    queueGameRequest("exchange_cristal", {{"exchange_num", exchange_num}});
}

void connection::cristal_prebuy(int cristal_id)
{
    queueGameRequest("cristal_prebuy", {{"cristal_id", cristal_id}});
}

// The purchase is paid for: it is kept until the server has confirmed it, also over a restart.
void connection::cristal_buy(const std::string& signed_data, const std::string& signature, int charge_log_id)
{
    queueGameRequest(
        "cristal_buy",
        {{"signed_data", signed_data}, {"signature", signature}, {"charge_log_id", charge_log_id}});
    // The receipt gets the texts as they came in, not the percent-encoded ones of the request, so
    // encoding them again for another try gives the same request.
    keepReceipt({signed_data, signature, charge_log_id});
}

// --- profile and options ---

void connection::profile_name(const std::string& name)
{
    queueGameRequest("profile_name", {{"name", name}});
}

void connection::profile_comment(const std::string& comment)
{
    queueGameRequest("profile_comment", {{"comment", comment}});
}

void connection::profile_image(const std::string& image, int avatar_id)
{
    queueGameRequest("profile_image", {{"profile_image", image}, {"prfile_avatar_id", avatar_id}}); // sic
}

void connection::profile_color(const std::string& color)
{
    queueGameRequest("profile_color", {{"color", color}});
}

void connection::user_option(bool bgm, bool se, const std::string& lang, int bbs_friend, int free_search,
                             int push, int default_map)
{
    // bgm and se are bools, which choose the int constructor of Member: they travel as the texts 1
    // and 0, not as JSON booleans.
    queueGameRequest("user_option", {{"bgm", bgm},
                                     {"se", se},
                                     {"lang", lang},
                                     {"bbs_friend", bbs_friend},
                                     {"free_search", free_search},
                                     {"push", push},
                                     {"default_map", default_map}});
}
