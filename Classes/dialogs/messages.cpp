// Questions and notices.
#include "dialogs/kinds.h"
#include "engine/director.h"
#include "engine/settings.h"
#include "scene/game_scene.h"
#include "shell/bridges.h"
#include "shell/globals.h"
#include "shell/localized_string.h"
#include "shell/text.h"
#include "shop/gacha_main.h"

#include <algorithm>

namespace {

constexpr engine::Color kPink{233, 37, 164, 255};
constexpr int kGachaClosed = 2403; // error code of the server
constexpr int kArrowZ = 150;

constexpr float kPageWidth = 440, kPageHeight = 200; // at 800 × 480
constexpr float kPageRaise = 20;

// Host of the support page; while it is empty there is none to open.
const std::string kSupportHost;

struct Shortcut
{
    int action_id;
    const char* picture;
};
constexpr Shortcut kShortcuts[] = {
    {1, "shop"},    {5, "point"},    {14, "friend"},   {30, "friend"}, {35, "board"},
    {52, "friend"}, {53, "mission"}, {61, "friend"},   {68, "req"},    {71, "friend"},
    {72, "gasha"},  {73, "crystal"}, {74, "cityhall"}, {75, "depot"},  {77, "howtoplay"},
};

void showTutorialArrow()
{
    gameScene* town = gameScene::sharedGameScene();
    if (!town) {
        return;
    }
    int width = int(engine::director().visibleSize().width);
    int step = mynetdata->tutorial_num;
    if (step == 13 || step == 15 || step == 17) {
        if (town->menuOpen) {
            town->tutorial_arraw(true, width - 155, 80, kArrowZ);
        } else if (town->Button_Menu) {
            town->tutorial_arraw(true, int(town->Button_Menu->x() - 50), int(town->Button_Menu->y() + 80),
                                 kArrowZ);
        }
    } else if (step == 8) {
        town->tutorial_arraw(true, width - 235, 80, kArrowZ);
    }
}

} // namespace

void buildMessage(gameDialog& dialog)
{
    dialog.setText("Message_text", dialog.m_message);
    dialog.show("Button_dialog_shortcut", false);
}

void buildStorageLimit(gameDialog& dialog)
{
    buildMessage(dialog);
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
            cancel->setPosition(engine::director().visibleSize().width / 2, cancel->y());
        }
    }
}

bool setShortcutPicture(gameDialog& dialog, int action_id)
{
    auto* button = dialog.part<engine::Button>("Button_dialog_shortcut");
    auto found = std::find_if(std::begin(kShortcuts), std::end(kShortcuts),
                              [&](const Shortcut& shortcut) { return shortcut.action_id == action_id; });
    if (!button || found == std::end(kShortcuts)) {
        return false;
    }
    std::string picture = std::string("res/mission/btn_shortcut_") + found->picture;
    button->setPictures(picture + ".png", picture + "_on.png");
    button->setVisible(true);
    dialog.show("Button_dialog_ok", false);
    return true;
}

void buildShortcutNotice(gameDialog& dialog)
{
    buildMessage(dialog);
    dialog.setButton("Button_dialog_shortcut",
                     [&dialog](engine::Widget* sender) { dialog.button_dialog_ok_Action(sender); });
    setShortcutPicture(dialog, dialog.m_buildObjectID);
}

void buildMaintenance(gameDialog& dialog)
{
    bool japanese = LocalizedString::getSelectLungType() == 0;
    auto page = engine::make<engine::WebView>();
    page->setAnchor(0.5f, 0.5f);
    page->setSize({kPageWidth * g_windowWidhRate, kPageHeight * g_windowHeightRate});
    engine::Size visible = engine::director().visibleSize();
    page->setPosition(visible.width / 2, visible.height / 2 + kPageRaise);
    page->setFitsPage(false);
    page->load(
        mynetdata->server_url_res + (japanese ? "maintenance.html?la=" : "maintenance_en.html?la=") +
        (mynetdata->lang_type == 0 ? "jp" : "en") + "&h_rate=" + std::to_string(int(g_windowHeightRate)) +
        "&w_rate=" + std::to_string(int(g_windowWidhRate)) + "&" + std::to_string(mynetdata->server_time));
    dialog.add(page, 0, 1);
}

int noticeRead(gameDialog& dialog)
{
    int step = mynetdata ? mynetdata->tutorial_num : 0;
    if (dialog.m_buildObjectID == kGachaClosed && step != 13 && step != 15 && step != 17) {
        if (gachaMain* gacha = gachaMain::sharedgachaMain()) {
            gacha->button_close(nullptr);
        }
    }
    showTutorialArrow();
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
    if (!kSupportHost.empty()) {
        const engine::Settings& settings = engine::settings();
        int language = settings.getInt("lang_type");
        BrowserNativeBridge::openURL(
            (kSupportHost + "/user/support?private_id=" + percentEnc(settings.getString("private_user_id")) +
             "&user_id=" + percentEnc(settings.getString("disp_user_id")) + "&app_version=0&os=Andropid" +
             "&language_id=" + std::to_string(language + 1) + "&lang=" + (language == 0 ? "jp" : "en"))
                .c_str());
    }
    return SE_DECIDE;
}
