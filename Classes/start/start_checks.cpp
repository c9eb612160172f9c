// Whether the player may start: service, free storage, and what the configuration server says.
#include "engine/http.h"
#include "engine/platform.h"
#include "engine/settings.h"
#include "phone/bridges.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/notice.h"
#include "start/launch.h"
#include "start/login.h"

namespace {

constexpr int kVersionCode = 10301;                 // kVersion in login.cpp tells it to the player
constexpr int kRoomForPacks = 128, kLeastRoom = 12; // free megabytes

constexpr std::int64_t kServiceEnd = 1484028000; // 2017-01-10 06:00:00 UTC
constexpr std::int64_t kSupportEnd = 1485842400; // 2017-01-31 06:00:00 UTC

enum StartCode : int {
    START_TOO_OLD = -1,
    START_MAINTENANCE = 20000,
    START_MAINTENANCE2 = 20001,
};

// An answer may have fewer fields than expected; a missing one reads as empty.
std::string field(const std::vector<std::string>& fields, std::size_t index)
{
    return index < fields.size() ? fields[index] : std::string();
}

// One leading minus is allowed: "-1" and "200" pass, while "", "-", "+1" and "1.5" do not.
bool isNumber(std::string_view text)
{
    text.remove_prefix(text.starts_with('-') ? 1 : 0);
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}

bool isWebAddress(const std::string& text)
{
    return text.starts_with("http://") || text.starts_with("https://");
}

// A hotspot answers with a page of its own. Below 0 the addresses are those of before, if there were any.
bool isConfiguration(const std::vector<std::string>& fields)
{
    // A web page begins with a tag or other text, which is no number, and is turned away before
    // stoiEX() sees it.
    if (!isNumber(field(fields, 0))) {
        return false;
    }
    const int code = stoiEX(field(fields, 0));
    // These codes lead to a message, so no address is required of them.
    if (code == START_TOO_OLD || code == START_MAINTENANCE || code == START_MAINTENANCE2) {
        return true;
    }
    const engine::Settings& settings = engine::settings();
    // From 0 up the second field must be an address. The third may be left out if an earlier start
    // saved one, but if it is there it must be an address itself.
    return code < 0 ? isWebAddress(settings.getString("server_url"))
                    : isWebAddress(field(fields, 1)) &&
                          isWebAddress(fields.size() > 2 ? fields[2] : settings.getString("server_url_res"));
}

} // namespace

bool gameLogin::isClosedServiceWithCreateDialog(bool support)
{
    // The last second still counts as open: a difference of 0 returns false.
    if (engine::now() - (support ? kSupportEnd : kServiceEnd) <= 0) {
        return false;
    }
    gameDialog::create(
        DIALOG_NOTICE, localText("ls08603", "サービス終了のご案内"),
        localText("ls08604", "Brickhavenは2017年1月10日をもちましてサービス終了致しました。\n"
                             "これまでに多くのユーザー様からご愛顧・ご支持をいただきましたことに対して、\n"
                             "深く感謝申し上げます。"))
        ->showOn(this, Z_FRONT);
    return true;
}

bool gameLogin::isNeedLanguageResouceDownload()
{
    // Without a saved "last_language" the default -1 differs from whatever lang_type is left here,
    // so a first start needs the download as well.
    return mynetdata->lang_type == -1 ||
           engine::settings().getInt("last_language", -1) != mynetdata->lang_type;
}

void gameLogin::login_check()
{
    int free = CaptureBridge::checkDiskSize();
    int installed = engine::settings().getInt("res_ver");
    // 128 or more passes. With 100 free, current packs pass and older ones stop here; with 8 free
    // both stop. No request is sent then.
    if (free < kRoomForPacks && (installed < mynetdata->res_version || free < kLeastRoom)) {
        gameDialog::create(
            DIALOG_NOTICE, localText("ls01960", "容量不足エラー"),
            localText("ls01961", "ストレージ容量が一杯です。\n他のアプリやデータを削除してください。"))
            ->showOn(this, Z_FRONT);
        return;
    }
    // Holds until an accepted answer replaces it at the end of onHttpRequestCompleted().
    mynetdata->server_url = config_server;
    engine::HttpRequest request;
    request.url = config_server + "config?version=" + std::to_string(kVersionCode) + "&os=Android";
    request.headers = {"Accept: text/html"};
    // The title may be gone when the answer arrives, so the callback holds it weakly and then does
    // nothing.
    engine::http().send(std::move(request),
                        [self = engine::Weak(this)](const engine::HttpResponse& response) {
                            if (self) {
                                self->onHttpRequestCompleted(response);
                            }
                        });
    m_configBusy = true;
}

// The answer is a line: code, address of the game, address of the resources.
void gameLogin::onHttpRequestCompleted(const engine::HttpResponse& response)
{
    // Cleared before any of the returns, so a failure also ends the busy state.
    m_configBusy = false;
    const std::vector<std::string> fields = split(trim(response.body, " \t\r\n"), ',');
    if (!response.success || response.status != 200 || !isConfiguration(fields)) {
        Notice notice = connectionErrorNotice();
        notice.kind = DIALOG_NOTICE;
        showNotice(this, Z_FRONT, notice);
        return;
    }
    int code = stoiEX(field(fields, 0));
    if (code == START_MAINTENANCE || code == START_MAINTENANCE2) {
        // Set for this run only and not saved; empty if the answer has no third field.
        mynetdata->server_url_res = field(fields, 2);
        showNotice(this, Z_NOTICE, maintenanceNotice());
        return;
    }
    if (code == START_TOO_OLD) {
        auto dialog = gameDialog::create(
            DIALOG_APP_TOO_OLD, localText("ls01120", "アプリバージョンの確認"),
            localText("ls01121", "アプリのバージョンが古いです。\n最新版をダウンロードしてください。"));
        dialog->showOn(this, Z_FRONT);
        // For this code the third field is the link for the dialog, not the address of the
        // resources.
        dialog->m_linkUrl = field(fields, 2);
    } else if (m_mode == Login) {
        login_state = LOGIN_START;
    } else {
        gameDialog::create(DIALOG_TRANSFER_LOGIN, localText("ls00219", "引継"), "")->showOn(this, Z_FRONT);
    }

    engine::Settings& settings = engine::settings();
    if (code >= 0) {
        // isConfiguration() has made sure that fields[1] exists for these codes.
        settings.setString("server_url", fields[1]);
        if (fields.size() > 2) { // else the one of before holds
            settings.setString("server_url_res", fields[2]);
        }
    }
    // Read back from the settings so that a code below 0, which brings no addresses, still
    // replaces the config_server set by login_check().
    mynetdata->server_url = settings.getString("server_url");
    mynetdata->server_url_res = settings.getString("server_url_res");
}
