#include "engine/timers.h"
#include "net/connection.h"

#include "engine/lifetime.h"
#include "net/envelope.h"
#include "net/game.h"
#include "net/menu_queue.h"
#include "net/wire.h"
#include "records/request_queues.h"
#include "records/session.h"

#include <algorithm>
#include <deque>

// The way of a menu request. It belongs to the window that asked; once that is closed the request still
// runs, but only what the player has gained or lost by it is booked.

namespace {
constexpr float kRetrySeconds = 1.5f;
constexpr const char* kRetryTimer = "connection::menu_update";

std::deque<engine::Weak<connection>> senders; // whose each queued request is; null once closed
int closed_failure_count = 0;                 // failed transfers in a row of a request whose window is closed

void dropMenuHead()
{
    if (menu_picoobj.empty()) {
        return;
    }
    menu_picoobj.erase(menu_picoobj.begin());
    senders.pop_front();
}

std::string playerOfHead()
{
    if (menu_picoobj.empty()) {
        return {};
    }
    const auto player = menu_picoobj.front().members.find("disp_user_id");
    return player == menu_picoobj.front().members.end() ? std::string() : player->second.to_str();
}

// The deeds that wait may bring what it spends.
bool waitsForDeeds(const std::string& api)
{
    return !picoobj.empty() && (api == "exec_gasha" || api == "item_gift" || api == "item_exchange_offer" ||
                                api == "item_exchange_reply");
}

void showIndicator(connection* window)
{
    if (window && window->owner && !window->indicator) {
        window->indicator = showWaiting(*window->owner);
    }
}

void hideIndicator(connection* window)
{
    if (window && window->indicator) {
        endWaiting(*window->indicator);
        window->indicator = nullptr;
    }
}

// One timer for the whole queue; it fires until every request is out.
void armRetry()
{
    engine::schedule(&senders, kRetryTimer,
                     [](float) {
                         engine::unschedule(&senders, kRetryTimer);
                         sendMenuHead();
                     },
                     {.interval = kRetrySeconds});
}

// A reply on its way: who asked, and what has become of him.
class MenuTrip
{
public:
    MenuTrip(engine::Weak<connection> window, int session, std::string api)
        : m_window(window), m_session(session), m_api(std::move(api))
    {
    }

    void arrive(const engine::HttpResponse& response);

private:
    bool sessionLives() const { return mynetdata && mynetdata->session == m_session; }
    bool windowLives() const { return m_window && m_window->owner; }
    void apply(const engine::HttpResponse& response);
    void fail(Failure failure, int code = 0);
    void finish();

    engine::Weak<connection> m_window;
    int m_session;
    std::string m_api, m_about;
};

void MenuTrip::arrive(const engine::HttpResponse& response)
{
    if (!sessionLives()) {
        return;
    }
    const engine::HandlerScope scope; // a window closed by its own reply stays until the end
    const bool came = arrived(response) && !response.body.empty();
    int& failures = m_window ? m_window->failure_count : closed_failure_count;
    failures = came ? 0 : failures + 1;
    mynetdata->menu_state = CONNECT_IDLE;
    if (!came && failures <= kSilentRetries) {
        sendMenuHead(true);
        return;
    }
    failures = 0;
    hideIndicator(m_window.get());
    m_about = playerOfHead();
    dropMenuHead();

    if (!came) {
        fail(Failure::NoConnection);
    } else if (!guardedStep([&] { apply(response); }) && sessionLives()) {
        fail(Failure::Unreadable);
    }
    if (sessionLives()) {
        finish();
    }
}

void MenuTrip::apply(const engine::HttpResponse& response)
{
    const Decoded decoded = decode(response);
    const ReplyObject reply(decoded.json);
    const bool success = reply.text("result") == "true";
    readKeys(reply);
    if (!success) {
        const int code = reply.number("error");
        fail(code == 20000 || code == 20001 ? Failure::Maintenance : Failure::Refused, code);
        return;
    }
    readServerTime(reply);

    const MenuReplyHandlers handlers = menuReplyHandlers(m_api);
    MenuReply answer{.api = m_api, .reply = reply, .disp_user_id = m_about};
    if (m_window) {
        answer.reply_kind = m_window->reply_kind;
        answer.cancel_source = m_window->cancel_source;
    }
    if (windowLives()) {
        answer.from = m_window.get();
    }
    if (const MenuReplyHandler handler = answer.from ? handlers.apply : handlers.closed) {
        handler(answer);
    }
}

void MenuTrip::fail(Failure failure, int code)
{
    if (mynetdata->menu_state == CONNECT_IDLE) {
        mynetdata->menu_state = CONNECT_ERROR;
    }
    if (failure == Failure::Maintenance && mynetdata->game_state != CONNECT_BUSY) {
        mynetdata->game_state = CONNECT_END;
    }
    menuRequestFailed(windowLives() ? m_window->owner.get() : nullptr, m_api, failure, code);
}

// A follow-up request may be on the wire already: its state is not touched.
void MenuTrip::finish()
{
    MyNetData& net = *mynetdata;
    if (!windowLives()) {
        if (net.menu_state != CONNECT_BUSY) {
            net.menu_state = CONNECT_IDLE;
        }
        return;
    }
    if (net.menu_state == CONNECT_IDLE) {
        net.menu_state = CONNECT_END;
    }
}
} // namespace

void sendMenuHead(bool repeat)
{
    if (menu_picoobj.empty() || !mynetdata) {
        return;
    }
    MyNetData& net = *mynetdata;
    if (net.game_state != CONNECT_BUSY && !net.head_sent && net.menu_state != CONNECT_BUSY &&
        (repeat || !waitsForDeeds(menu_picoobj.front().api))) {
        net.menu_state = CONNECT_BUSY;
        showIndicator(senders.front().get());
        engine::http().setTimeouts(kQueueConnectSeconds, kQueueReadSeconds);
        engine::http().send(requestFor(menu_picoobj.front().api, menu_picoobj.front().members, Sender::Menu),
                            [trip = MenuTrip(senders.front(), net.session, menu_picoobj.front().api)](
                                const engine::HttpResponse& response) mutable { trip.arrive(response); });
    } else if (net.menu_state != CONNECT_BUSY) {
        net.menu_state = CONNECT_IDLE; // a waiting window would take the last outcome for its own
    }
    const std::size_t on_the_wire = net.menu_state == CONNECT_BUSY ? 1 : 0;
    if (menu_picoobj.size() > on_the_wire) {
        armRetry();
    }
}

void connection::menu_update()
{
    senders.resize(menu_picoobj.size(), engine::Weak<connection>(this));
    sendMenuHead();
    if (is_visible_indicator()) {
        showIndicator(this);
    }
}

bool connection::is_visible_indicator() const
{
    return indicator_visible || std::any_of(senders.begin(), senders.end(),
                                            [this](const auto& sender) { return sender.get() == this; });
}

int connection::get_picomenuobjSize()
{
    return static_cast<int>(menu_picoobj.size());
}

void clearMenuQueue()
{
    menu_picoobj.clear();
    senders.clear();
    engine::unschedule(&senders, kRetryTimer);
}
