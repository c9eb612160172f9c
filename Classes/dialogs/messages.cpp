// Questions and notices.
#include "dialogs/kinds.h"
#include "engine/settings.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/screen.h"
#include "records/session.h"
#include "records/text.h"
#include "shop/gacha_main.h"
#include "start/launch.h"

namespace {

constexpr engine::Color kPink{233, 37, 164, 255};
constexpr int kGachaClosed = 2403; // error code of the server

constexpr engine::Size kPageSize{440, 200};
constexpr engine::Vec2 kPagePlace{400, 260};

} // namespace

// The common base of the builders below that show m_message; they call it first and then change
// single parts.
void buildMessage(gameDialog& dialog)
{
    dialog.setText("Message_text", dialog.m_message);
    dialog.show("Button_dialog_shortcut", false);
}

void buildStorageLimit(gameDialog& dialog)
{
    buildMessage(dialog);
    // The layout may lack the part, in which case the text keeps its colour.
    if (auto* text = dialog.part<engine::Text>("Message_text")) {
        text->setTextColor(kPink);
    }
}

void buildPanelQuestion(gameDialog& dialog)
{
    buildMessage(dialog);
    dialog.setText("Message_text_red", dialog.m_extra);
}

// A request of a window can't be sent again: it only leaves the way out.
void buildConnectError(gameDialog& dialog)
{
    buildMessage(dialog);
    if (dialog.m_menuQueueError == 1) {
        dialog.show("Button_dialog_ok", false);
        if (auto* cancel = dialog.part<engine::Button>("Button_dialog_cancel")) {
            // With OK hidden, the remaining button moves to the middle: a root 800 wide puts it at
            // x = 400, and its height stays.
            cancel->setPosition(dialog.m_root->size().width / 2, cancel->y());
        }
    }
}

void buildMaintenance(gameDialog& dialog)
{
    bool japanese = !inEnglish();
    auto page = engine::make<engine::WebView>();
    page->setAnchor(0.5f, 0.5f);
    page->setSize(kPageSize);
    page->setPosition(kPagePlace);
    // Each language but English gets maintenance.html, with its own code after "la=". The window
    // rates are cut to whole numbers, and the server time at the end makes the address change with
    // time.
    page->load(mynetdata->server_url_res + (japanese ? "maintenance.html?la=" : "maintenance_en.html?la=") +
               languageCode() + "&h_rate=" + std::to_string(int(g_windowHeightRate)) + "&w_rate=" +
               std::to_string(int(g_windowWidhRate)) + "&" + std::to_string(mynetdata->server_time));
    dialog.m_root->add(page, 0, 1);
}

int noticeRead(gameDialog& dialog)
{
    // Other error codes only close the notice. This one also closes the gacha window, if it is
    // open.
    if (dialog.m_buildObjectID == kGachaClosed) {
        if (gachaMain* gacha = gachaMain::sharedgachaMain()) {
            gacha->button_close(nullptr);
        }
    }
    return SE_CANCEL;
}

int openLink(gameDialog& dialog)
{
    BrowserNativeBridge::openURL(dialog.m_linkUrl.c_str());
    return SE_DECIDE;
}

// The page reads the misspelt system name.
int openSupport(gameDialog&)
{
    // Without a support server there is no address to build, so the press only gives its sound.
    if (!support_server.empty()) {
        const engine::Settings& settings = engine::settings();
        // The ids go into a query, so they are percent-encoded to keep characters such as & from
        // splitting it. c_str() points into a temporary that lasts only until this call has
        // returned.
        BrowserNativeBridge::openURL(
            (support_server + "user/support?private_id=" + percentEnc(settings.getString("private_user_id")) +
             "&user_id=" + percentEnc(settings.getString("disp_user_id")) + "&app_version=0&os=Andropid" +
             "&language_id=" + (inEnglish() ? "2" : "1") + "&lang=" + languageCode())
                .c_str());
    }
    return SE_DECIDE;
}
