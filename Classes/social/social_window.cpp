/*
 * Runs the panels of a window and the chain of requests that fills them. openAt shows an empty
 * panel and calls set_layout once the window has faded in. From loadReports on, setServerEnd
 * answers each finished list by asking for the next: reports, gifts, trades, then friends, after
 * which rowsReady shows the rows. update deals with refusals. Panels have to be added before a
 * method uses their number, as m_panels is indexed without a check.
 */
#include "social/social_window.h"

#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "widgets/layout_helpers.h"

namespace {

constexpr float kFadeSeconds = 0.3f, kPictureSeconds = 1;
constexpr float kArrowReach = 3;
constexpr const char *kOpening = "first panel", *kPictures = "pictures";

} // namespace

socialWindow::socialWindow(const Traits& traits) : m_traits(traits)
{
    m_connection->reply_kind = traits.lists;
}

// --- panels ----------------------------------------------------------------------------------------

void socialWindow::addPanel(const char* name, const char* pageNumber)
{
    Panel& added = m_panels.emplace_back();
    added.node = part<engine::Node>(name);
    if (pageNumber) {
        // Goes through pages(), which means the panel on show, and not through added: that
        // reference goes stale when a later panel makes m_panels grow.
        added.pages.bind(added.node, pageNumber, kArrowReach, [this](int by) {
            pages().turn(by);
            set_listview();
            playSound(SE_DECIDE);
        });
    }
}

engine::Text* socialWindow::panelText(int number, const char* name, const std::string& text) const
{
    engine::Node* node = panel(number);
    return node ? setChildText(node, name, text) : nullptr;
}

void socialWindow::showIn(int number, const char* name, bool shown) const
{
    if (auto* node = partOf<engine::Node>(number, name)) {
        node->setVisible(shown);
    }
}

void socialWindow::setEmptyText(int number, const std::string& text)
{
    m_panels[std::size_t(number)].emptyText = panelText(number, "Text_alert", text);
    // Kept because showEmptyText may put the message of a refusal in its place and needs the usual
    // text again later.
    m_panels[std::size_t(number)].whenEmpty = text;
}

void socialWindow::showEmptyText(bool shown)
{
    const Panel& panel = m_panels[std::size_t(m_panel)];
    if (panel.emptyText) {
        panel.emptyText->setText(m_refused ? localText("ls03074", "取得に失敗しました。") : panel.whenEmpty);
        panel.emptyText->setVisible(shown);
    }
}

void socialWindow::panelButton(int number, const char* name, std::function<void()> tapped)
{
    if (auto* button = partOf<engine::Button>(number, name)) {
        wire(*button, [this, tapped = std::move(tapped)](engine::Widget*) {
            tapped();
            playSound(SE_DECIDE);
        });
    }
}

void socialWindow::setTab(const char* button, int number)
{
    setButton(button, [this, number](engine::Widget*) {
        // A tap on the open tab does nothing, unless its list was refused: then it asks again.
        if (number != m_panel || m_refused) {
            stopTimer(kOpening); // it would ask for the same lists again
            set_layout(number);
            playSound(SE_DECIDE);
        }
    });
}

void socialWindow::openAt(int number)
{
    setCloseButton("Button_dialog_close", [this](engine::Widget*) { button_close_Action(); });
    every(kPictureSeconds, kPictures, [this](float) { m_pictures.check(); });
    showPanel(number);
    fadeIn();
    // Takes m_panel when the timer fires, not the number given to openAt. A tab tapped during the
    // fade stops this timer, so the lists aren't asked for twice.
    once(kFadeSeconds, kOpening, [this] { set_layout(m_panel); });
}

void socialWindow::showPanel(int number)
{
    // Set first, because pages() and showEmptyText below work on the panel that m_panel names.
    m_panel = number;
    m_refused = false;
    m_rows.remove();
    m_pictures.clear();
    for (int other = 0; other < std::ssize(m_panels); ++other) {
        if (engine::Node* node = panel(other)) {
            node->setVisible(other == number);
        }
    }
    pages().restart();
    showEmptyText(false);
    // The buttons for all reports stay hidden until showReports knows that there are any.
    if (number == m_traits.reportPanel) {
        showReportButtons(false);
    }
    setTabColor(number);
}

// --- lists -----------------------------------------------------------------------------------------

connection& socialWindow::request(ReplyKind reply)
{
    // Set for each request anew, since one connection carries several kinds of reply. The caller
    // sends the request on the connection returned.
    m_connection->reply_kind = reply;
    awaitReply();
    return *m_connection;
}

// The reports come before the gifts and trades that they are about: what is missing there is really gone.
void socialWindow::loadReports()
{
    request(m_traits.lists).notification_get();
}

// The rows on show belong to the reports before.
void socialWindow::setNotificationList(const std::vector<StNotificationData>& reports)
{
    // The buttons of a row carry places in m_reports, so a row left standing would act on whatever
    // report has that place in the new list.
    m_rows.remove();
    m_reports = reports;
}

void socialWindow::setServerEnd(ServerEnd kind)
{
    switch (kind) {
    case SERVER_END_REPORTS:
        request(m_traits.lists).gift_list();
        break;
    case SERVER_END_GIFTS:
        request(m_traits.lists).trade_list();
        break;
    case SERVER_END_TRADES:
        // Reports, gifts and trades have all arrived only now. Any earlier, a report could look
        // settled just because its gift or trade hadn't come yet.
        dropSettledReports();
        pages().restart();
        loadFriends();
        break;
    case SERVER_END_LIST:
        m_refused = false;
        rowsReady();
        break;
    case SERVER_END_ANSWERED:
        creditWithdrawn();
        reportSettled();
        announce([this] { loadReports(); });
        break;
    case SERVER_END_GIFT:
    case SERVER_END_GIFT_RETURNED:
        creditGift();
        // Judged by the gift as it stands now. Once unsealed, one from a trade leaves nothing to
        // do and its report is settled, but a "gift" of type 0 is still Read and its report stays.
        if (whatCanBeDone(m_report) == Deed::None) {
            reportSettled();
        }
        loadReports();
        break;
    case SERVER_END_REPORT_DELETED:
        announce([this] { loadReports(); });
        break;
    default:
        break;
    }
}

// New reports come before the list that the window opens with.
void socialWindow::rowsReady()
{
    // Only from the home panel: whoever has already chosen another tab isn't taken away from it.
    // showPanel changes m_panel, so set_listview then fills the report panel.
    if (m_panel == kHomePanel && getNotificationCnt() > 0) {
        showPanel(m_traits.reportPanel);
    }
    set_listview();
}

// A request that waits for the line is not over, though another one has ended. Was something refused that
// a report offers, it may be over: the list is asked for again. Was a list refused, the one before comes
// back.
void socialWindow::update(float seconds)
{
    if (m_connection->is_visible_indicator()) {
        return;
    }
    const bool refused = mynetdata->menu_state == CONNECT_ERROR;
    // Forgotten with the request that ended. Otherwise a later answer could announce a deed that
    // was refused, or close_scene could delete the report of a visit that never took place.
    m_done = {};
    m_visitReport = 0;
    gameWindow::update(seconds);
    unscheduleUpdate();
    // The exchange empties m_report, which keeps this from going round: if the reload is refused
    // too, the id is 0 and the branch below shows the old list.
    if (refused && m_panel == m_traits.reportPanel && std::exchange(m_report, {}).notification_id != 0) {
        loadReports();
    } else if (refused) {
        // Set before set_listview, so that an empty list tells of the refusal and not that there
        // is nothing.
        m_refused = true;
        set_listview();
    }
}

// --- closing ----------------------------------------------------------------------------------------

void socialWindow::button_close_Action()
{
    close_scene();
    playSound(SE_CANCEL);
}

void socialWindow::close_scene()
{
    if (m_visitReport != 0) {
        game_cont->notification_del({m_visitReport});
    }
    // The window lives on until the fade is over. Updates, listening and timers end first, so
    // nothing asks for lists or changes panels meanwhile.
    unscheduleUpdate();
    stopListening();
    stopTimer(kOpening);
    stopTimer(kPictures);
    fadeOut([this] { removeFromParent(); });
}
