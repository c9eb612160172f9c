/*
 * Runs the news window: three web pages of the server, a list of presents and two dialogs for
 * receiving one. m_page is the state that the rest depends on: it picks the lit tab, the address
 * to load and what a tap on OK or close means. The constructor opens the first page and asks for
 * the presents at once; later tab changes go through openPage or button_present_Action. A web page
 * is loaded into a fresh hidden view that appears when loading ends. Closing hands the number of
 * waiting presents to the town and may move popup_check one step on.
 */
#include "menus/news.h"

#include "engine/settings.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/event_records.h"
#include "records/localized_string.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "town/raids.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kDialogZ = 200;
constexpr engine::Size kWebSize{670, 310};
constexpr float kPanelHeight = 158; // of the picture that the layout placed its texts on

// The three pages of the server; two of them have a version that the player may not have seen yet.
struct WebPage
{
    const char *button, *address;
    const char *badge, *setting;
    // Pointers to members of MyNetData, so that one table row tells which counters to compare.
    // They are null, like the setting, for a page without a version.
    int MyNetData::*newest;
    int MyNetData::*seen;
};
// The order has to match News, Event and Important in the enum Page, because m_page is used as the
// index here.
constexpr WebPage kPages[] = {
    {"Button_notice", "WV_NEWS_URL", "Sprite_count", "news_version", &MyNetData::news,
     &MyNetData::news_version},
    {"Button_event", "WV_EVENT_URL", "Sprite_count_event", nullptr, nullptr, nullptr},
    {"Button_important", "WV_IMPORTANT_URL", "Sprite_count_imp", "issue_version", &MyNetData::issue,
     &MyNetData::issue_version},
};
constexpr const char* kPresentButton = "Button_present";

bool isNew(const WebPage& page)
{
    // The null test must come first: reading through a null member pointer is undefined. With 3
    // seen and 4 the newest, the page is new.
    return page.newest && mynetdata->*page.seen < mynetdata->*page.newest;
}

std::string addressOf(const WebPage& page, bool opening)
{
    const engine::Settings& stored = engine::settings();
    std::string address =
        stored.getString("server_url") + searchWebSite(page.address) + "?lang=" + languageCode();
    // Only the first page is given the session. The test compares addresses, so callers have to
    // pass an element of kPages itself and not a copy.
    if (&page == kPages) {
        address += "&session_id=" + percentEnc(stored.getString("session_id")) +
                   "&session_key=" + percentEnc(stored.getString("session_key"));
    }
    address += "&" + std::to_string(mynetdata->server_time); // never from a cache
    return opening ? address + "&uuid=" + stored.getString("login_id") : address;
}

// Names what is on; a monthly event comes before orders, and orders before a raid.
std::string eventTitle()
{
    // Can be empty, so it is tested before its event id is read.
    const auto& user_order = mynetdata->user_order_mission;
    // One event with a result other than -1 is enough; the remaining ones are not looked at.
    if (std::ranges::any_of(event_data, [](const auto& event) {
            return ServerTime::check_difftime(event->event_start_at, event->event_end_at) != -1;
        })) {
        return localText("ls00247", "月次イベント開催中！");
    }
    if (user_order && isOrderMissionDateEnable(user_order->active_order_mission_event_id)) {
        return localText("ls08504", "生産ミッション発生中！");
    }
    if (raidPeriod()) {
        return localText("ls01096", "レイドミッション発生中！");
    }
    return localText("ls01097", "イベント情報");
}

} // namespace

gameNotification::gameNotification()
{
    load("noticeScene.csd");
    m_confirmation = load("dialogPresent.csd");
    m_receipt = load("dialogPresent2.csd");
    // Both dialogs are loaded once, kept hidden and reused for each present. Their OK buttons go
    // to the same handler as the window's close button, which tells the cases apart by m_page.
    for (engine::Node* dialog : {m_confirmation, m_receipt}) {
        dialog->setZ(kDialogZ);
        dialog->setVisible(false);
        if (auto* ok = dialog->find<engine::Button>("Button_dialog_ok")) {
            wire(*ok, [this](engine::Widget* sender) { button_close_Action(sender); });
        }
        if (engine::Node* cross = dialog->child("Button_dialog_close")) {
            cross->setVisible(false);
        }
    }

    if (engine::Node* panel = m_confirmation->child("Sprite_panel")) {
        // The texts were placed for a panel 158 high, so they move up by half the difference: a
        // panel of 200 gives (200 - 158) / 2 = 21.
        const float higher = (panel->size().height - kPanelHeight) / 2;
        moveNodes({panel->child("xxchild_Text_name"), panel->child("xxchild_Text_count")}, 0, higher);
    }

    setText("Title_text", "ls00246", "お知らせ");
    setText("Text_present", "ls05224", "※保管期限は30日です。30日を過ぎると自動的に破棄されます。");
    setButton("Button_notice", &gameNotification::button_notice_Action);
    setButton("Button_event", &gameNotification::button_event_Action);
    setButton("Button_important", &gameNotification::button_important_Action);
    setButton(kPresentButton, &gameNotification::button_present_Action);
    setButton("Button_close", &gameNotification::button_close_Action);
    // The event page never counts as new, so its badge is hidden here for good.
    for (const WebPage& page : kPages) {
        if (auto* badge = part<engine::Sprite>(page.badge)) {
            badge->setTexture("res/mainmenu/new_arrivals2.png");
        }
        show(page.badge, isNew(page));
    }
    // The text and the scroll view belong to the presents tab. The count badge waits until
    // presentsArrived knows a number.
    for (const char* name : {"Text_present", "ScrollView", "Sprite_count_pre"}) {
        show(name, false);
    }
    // This is the one call with opening set, which adds the uuid to the address.
    showWebPage(addressOf(kPages[News], true));
    markTab();
    // Asked for before the tab is chosen, so that its badge can show a count while the news are
    // open.
    askForPresents();

    playSound(SE_POP);
    m_asDialog.open();
    // When the start sequence opened this window, it goes straight on to another page, and the
    // news stay unseen. Otherwise the news are what the player sees, and their version is
    // recorded.
    if (mynetdata->popup_check == START_NEWS_OPEN) {
        openPage(mydata->news_open_important ? Important : Event);
    } else {
        markSeen();
    }
    scheduleUpdate();
    // Works on the four tabs only. Confirming and Received come last in the enum, so the
    // comparison shuts them out and an open dialog has to be answered.
    listenBackKey([this] {
        if (m_page < Confirming) {
            button_close_Action(nullptr);
        }
    });
}

// --- pages -----------------------------------------------------------------------------------------

void gameNotification::button_notice_Action(engine::Widget*)
{
    openPage(News);
}

void gameNotification::button_event_Action(engine::Widget*)
{
    openPage(Event);
}

void gameNotification::button_important_Action(engine::Widget*)
{
    openPage(Important);
}

void gameNotification::openPage(Page page)
{
    // Choosing the presents can leave this flag set when no page was loading. Left standing, it
    // would hide the page that is loaded next.
    m_hideOnLoad = false;
    if (m_page == page) {
        return;
    }
    m_page = page;
    if (page == Event) {
        setText("Title_text", eventTitle());
    } else if (page == Important) {
        setText("Title_text", "ls00248", "重要");
    } else {
        setText("Title_text", "ls00246", "お知らせ");
    }
    // These are weak references, empty once the node is gone, so coming from another web page
    // removes nothing.
    for (const auto& shown : {m_list, m_empty}) {
        if (shown) {
            shown->removeFromParent();
        }
    }
    show("Text_present", false);
    show("ScrollView", false);
    showWebPage(addressOf(kPages[page], false));
    markTab();
    markSeen();
    playSound(SE_POP);
}

void gameNotification::button_present_Action(engine::Widget*)
{
    // Cleared for a repeated tap on this tab, and set again below if the tab really changes.
    m_hideOnLoad = false;
    // After a refusal each tap asks again, even with the tab already open.
    if (mydata->presents_refused) {
        askForPresents();
    }
    if (m_page == Presents) {
        return;
    }
    m_page = Presents;
    m_hideOnLoad = true;
    setText("Title_text", "ls00249", "プレゼント");
    // Hiding is not enough for a page still loading, since its onLoaded would show it again;
    // m_hideOnLoad takes care of that case.
    if (m_web) {
        m_web->setVisible(false);
        m_web->stop();
    }
    show("Text_present", true);
    show("ScrollView", true);
    markTab();
    setPresentView();
}

void gameNotification::markTab()
{
    // Relies on Presents following the three web pages in the enum. It has no row in kPages, so
    // its button is named separately.
    for (int page = News; page <= Presents; ++page) {
        if (auto* tab = part<engine::Button>(page == Presents ? kPresentButton : kPages[page].button)) {
            tab->setBright(page == m_page);
        }
    }
}

void gameNotification::markSeen()
{
    // m_page must be one of the three web pages here, or the index runs past the table. The
    // constructor and openPage both see to that.
    const WebPage& page = kPages[m_page];
    if (!isNew(page)) {
        return;
    }
    mynetdata->*page.seen = mynetdata->*page.newest;
    show(page.badge, false);
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->news_count_change(0);
    }
    // Written to the settings as well, so that the page still counts as seen after a restart.
    engine::settings().setInt(page.setting, mynetdata->*page.seen);
    engine::settings().flush();
}

// Each page has a view of its own, seen once it is loaded.
void gameNotification::showWebPage(const std::string& address)
{
    if (m_web) {
        m_web->removeFromParent();
    }
    auto web = engine::make<engine::WebView>();
    web->setAnchor(0.5f, 0.5f);
    web->setSize(kWebSize);
    if (const engine::Node* panel = part<engine::Node>("Message_panel")) {
        web->setPosition(panel->position());
    }
    web->setVisible(false);
    // The callbacks are set before load is called, so that no result can come too early for them.
    web->onLoaded = [this](engine::WebView& view, const std::string&) {
        // exchange reads the flag and clears it in one step: one finished page stays hidden, and
        // the next is shown as usual.
        view.setVisible(!std::exchange(m_hideOnLoad, false));
    };
    web->onFailed = [this](engine::WebView& view, const std::string&) {
        view.setVisible(false);
        m_hideOnLoad = false;
    };
    m_web = m_root->add(web, 0, "webview");
    web->load(address);
}

void gameNotification::update(float)
{
    // An accepted present clears m_receiving in setPresentDialog. If the flag still stands with no
    // request left, the server did not agree, and the player returns to the list.
    if (m_receiving && connection::get_picoobjSize() == 0) { // refused
        m_receiving = false;
        m_confirmation->setVisible(false);
        m_page = Presents;
    }
}

// --- closing ---------------------------------------------------------------------------------------

// Also the OK of both dialogs.
void gameNotification::button_close_Action(engine::Widget*)
{
    m_hideOnLoad = false;
    // While requests are pending a tap does nothing, so a present is not asked for twice and the
    // window stays for the reply.
    if (connection::get_picoobjSize() > 0) {
        return;
    }
    if (m_page == Confirming) {
        receivePresent();
    } else if (m_page == Received) {
        endReceipt();
    } else {
        close();
        playSound(SE_CANCEL);
    }
}

void gameNotification::close()
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        // Received presents remain in the list with their flag at 1, so the size of the list would
        // be too high a number.
        const auto waiting = std::ranges::count_if(
            present_list, [](const auto& present) { return present->flg_present_receive != 1; });
        town->news_count_change(int(waiting));
    }
    m_asDialog.close();
    // Goes on only if the start sequence was waiting for this window; opened in any other way, it
    // leaves popup_check alone.
    if (mynetdata->popup_check == START_NEWS_OPEN) {
        mynetdata->popup_check = START_REQUESTS;
    }
    unscheduleUpdate();
    stopListening();
    endLive();
    removeFromParent();
}
