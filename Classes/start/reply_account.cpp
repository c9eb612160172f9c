#include "net/reply_handlers.h"

#include "engine/settings.h"
#include "menus/options.h"
#include "net/envelope.h"
#include "net/game_errors.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/server_time.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/touch_gate.h"
#include "start/login.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

// The account on this device, and the stamina that its owner comes back to.

namespace {
constexpr std::size_t kShortestDate = 17;

struct Account
{
    explicit Account(const ReplyObject& data)
        : uuid(data.text("uuid")), password(data.text("password")),
          application_id(data.text("application_id")), private_user_id(data.text("private_user_id"))
    {
    }
    void store() const
    {
        engine::Settings& settings = engine::settings();
        settings.setString("login_id", uuid);
        settings.setString("login_pass", application_id);
        settings.setString("password", password);
        settings.setString("private_user_id", private_user_id);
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
    if (!counts.empty()) {
        engine::settings().setInt("login_bonus_count", counts.back());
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
    storeLoginBonus(loginBonuses(data));
    engine::settings().setString("app_url", app_url);
    session.store();
    engine::settings().flush();
    setLoginState(LOGIN_ACCEPTED);
}

void loginMigrationReply(GameReply& reply)
{
    // All of it before anything is forgotten: half a reply must not cost the account.
    const ReplyObject data = reply.data();
    const Account account(data.object("MigrationData"));
    const Session session(data.object("SessionData"));
    const std::vector<int> bonuses = loginBonuses(data);

    resetAccount();
    engine::settings().setInt("order_event_last_id", -1);
    account.store();
    session.store();
    startFromVersions();
    storeLoginBonus(bonuses);
    engine::settings().flush();
    mynetdata->login_bonus_received = true;
    showNotice(gameLogin::sharedLoginScene(), Z_FRONT,
               {.kind = DIALOG_TRANSFER_DONE,
                .title = localText("ls00439", "引継完了"),
                .message = localText("ls00440", "引継が完了しました。")});
}

void changePassReply(GameReply&)
{
    engine::Settings& settings = engine::settings();
    settings.setString("password", mynetdata->new_pass);
    settings.flush();
    engine::Node* window = gameOption::sharedGameOption();
    if (!window) {
        window = gameScene::sharedGameScene();
    }
    showNotice(window, Z_FRONT,
               {.kind = DIALOG_PASSWORD_DONE,
                .title = localText("ls00438", "登録完了"),
                .message = settings.getString("private_user_id"),
                .extra = mynetdata->new_pass});
}

void recoverStamina(const std::string& since)
{
    if (since.size() < kShortestDate) {
        throw std::runtime_error("reply without the time of the stamina");
    }
    MyNetData& net = *mynetdata;
    const double recovered = net.recovery_stamina_second > 0
                                 ? std::trunc(ServerTime::sub_time(since) / net.recovery_stamina_second)
                                 : 0;
    net.stamina =
        static_cast<int>(std::clamp<double>(net.stamina + recovered, 0, std::max(net.max_stamina, 0)));
}

void userResumeReply(GameReply& reply)
{
    const ReplyObject stamina = reply.data().object("UserResumeData").object("ResumeStamina");
    readStamina(stamina);
    recoverStamina(stamina.text("consume_stamina_at"));
}

void itemUseStaminaReply(GameReply& reply)
{
    guardedStep([&] { readStamina(reply.reply.object("user_stamina")); });
    if (reply.from.recovery_type == 0) {
        searchItemVolumeSub(ITEM_DRINK, 1);
    } else if (reply.from.recovery_type == 1) {
        searchItemVolumeSub(ITEM_HALF_DRINK, 1);
    }
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->set_stragewindow();
        showNotice(town, Z_FRONT,
                   {.kind = DIALOG_STAMINA_RESTORED, .title = localText("ls00157", "回復確認")});
    }
}
