/*
 * Turns the server's answers about the player's account into device settings and moves the title
 * screen on. A reply is first read into small value objects that know how to store themselves,
 * which keeps the reading apart from the writing. Registering leads to LOGIN_START and logging in
 * to LOGIN_ACCEPTED, while a transfer replaces the old account and ends in a notice. The settings
 * are flushed before the screen is told.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "engine/platform.h"
#include "engine/settings.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/purchase.h"
#include "records/session.h"
#include "scene/notice.h"
#include "start/login.h"

#include <stdexcept>

// The account on this device.

namespace {
struct Account
{
    explicit Account(const ReplyObject& data)
        : uuid(data.text("uuid")), password(data.text("password")),
          application_id(data.text("application_id")), private_user_id(data.text("private_user_id"))
    {
        // Only these two are required; an empty password or private_user_id is stored as it comes.
        // Throwing in the constructor means that store() is not reached with half an account.
        if (uuid.empty() || application_id.empty()) {
            throw std::runtime_error("reply without an account");
        }
    }
    void store() const
    {
        engine::Settings& settings = engine::settings();
        settings.setString("login_id", uuid);
        // The application_id goes under "login_pass", whereas the reply's password has a key of
        // its own.
        settings.setString("login_pass", application_id);
        settings.setString("password", password);
        settings.setString("private_user_id", private_user_id);
        settings.remove(engine::Settings::kLost);
    }

    std::string uuid, password, application_id, private_user_id;
};

struct Session
{
    explicit Session(const ReplyObject& data) : id(data.text("session_id")), key(data.text("session_key")) {}
    void store() const
    {
        engine::settings().setString("session_id", id);
        engine::settings().setString("session_key", key);
    }

    std::string id, key;
};

std::vector<int> loginBonuses(const ReplyObject& data)
{
    return readRows(data.objects("OperationResult"), "login bonuses", [](const ReplyObject& result, int) {
        return result.object("result_values").number("login_bonus_count");
    });
}

void storeLoginBonus(const std::vector<int>& counts)
{
    // The last count wins: 3 and 4 store 4. An empty list leaves the earlier count and month as
    // they are.
    if (!counts.empty()) {
        engine::settings().setInt("login_bonus_count", counts.back());
        // tm_mon counts from 0, so January is stored as 1.
        engine::settings().setInt("login_bonus_month", engine::localTime(mynetdata->server_time).tm_mon + 1);
    }
}

// What this session takes for known: later replies are held against it.
void startFromVersions()
{
    MyNetData& net = *mynetdata;
    net.mst_version_login = net.mst_version;
    net.news_version = engine::settings().getInt("news_version");
    net.issue_version = engine::settings().getInt("issue_version");
}

void setLoginState(int state)
{
    if (gameLogin* title = gameLogin::sharedLoginScene()) {
        title->login_state = state;
    }
}
} // namespace

void registerReply(GameReply& reply)
{
    Account(reply.data().object("RegisterData")).store();
    engine::settings().flush();
    setLoginState(LOGIN_START);
}

void loginReply(GameReply& reply)
{
    startFromVersions();
    const ReplyObject data = reply.data();
    const Session session(data.object("SessionData"));
    const std::string app_url = data.text("android_app_url");
    // The bonuses are read before the first setting is written, so a throw while reading leaves
    // the stored session as it was.
    storeLoginBonus(loginBonuses(data));
    engine::settings().setString("app_url", app_url);
    session.store();
    engine::settings().flush();
    setLoginState(LOGIN_ACCEPTED);
}

// Keys are overwritten with starting values, not removed, and settings not listed here, such as
// server_url, are not touched by these loops. A caller with a new account must store it
// afterwards.
void resetAccount()
{
    accountLeaves();
    engine::Settings& settings = engine::settings();
    for (const char* key : {"login_id", "login_pass", "password", "passwords_sent", "private_user_id",
                            "session_id", "session_key"}) {
        settings.setString(key, "");
    }
    for (const char* key :
         {"city_level", "population", "Crystal_parts", "citizen_advice_set", "new_land", "new_strage",
          "new_mission", "new_friend", "new_present", "new_message", "mst_version", "news_version"}) {
        settings.setInt(key, 0);
    }
    for (const char* key : {"login_bonus_count", "now_event_id"}) {
        settings.setInt(key, -1);
    }
    for (const char* key : {"bbs_id", "repo_id"}) {
        settings.setDouble(key, 0);
    }
    settings.setBool("board_key", true);
    settings.flush();
}

void loginMigrationReply(GameReply& reply)
{
    // All of it before anything is forgotten: half a reply must not cost the account.
    const ReplyObject data = reply.data();
    const Account account(data.object("MigrationData"));
    const Session session(data.object("SessionData"));
    const std::vector<int> bonuses = loginBonuses(data);

    // The reset comes before the stores, since it blanks the same login and session keys and sets
    // the bonus count to -1.
    resetAccount();
    engine::settings().setInt("order_event_last_id", -1);
    account.store();
    session.store();
    // After the reset too, so that net.news_version starts from the 0 written there.
    startFromVersions();
    storeLoginBonus(bonuses);
    engine::settings().flush();
    mynetdata->login_bonus_received = true;
    showNotice(gameLogin::sharedLoginScene(), Z_FRONT,
               {.kind = DIALOG_TRANSFER_DONE,
                .title = localText("ls00439", "引継完了"),
                .message = localText("ls00440", "引継が完了しました。")});
}
