#include "net/connection.h"

#include "engine/platform.h"
#include "net/envelope.h"
#include "net/game.h"
#include "net/game_queue.h"
#include "net/menu_queue.h"
#include "net/wire.h"
#include "records/request_queues.h"
#include "records/session.h"

#include <algorithm>
#include <string_view>
#include <tuple>
#include <utility>

// The way of a game request: out when the line is free, back into the town or to the login.

namespace {
constexpr int kNotificationSeconds = 180; // between two looks for notifications

bool lineIsFree()
{
    MyNetData& net = *mynetdata;
    if (net.game_state == CONNECT_END) {
        net.game_state = CONNECT_IDLE;
        return false;
    }
    return net.game_state == CONNECT_IDLE && net.menu_state != CONNECT_BUSY && !picoobj.empty();
}

// An empty reply to these can't be read: it brings the town, ids, what was paid for, or what somebody waits
// for. What the game asks of itself is asked for once more only: a server that has nothing to say about an
// event would keep the player out of his town.
bool needsAnswer(const std::string& api, bool again)
{
    constexpr std::string_view kUnasked[] = {"event_init", "event_factory_info", "event_count",
                                             "event_collect"};
    if (std::ranges::find(kUnasked, api) != std::end(kUnasked)) {
        return !again;
    }
    constexpr std::string_view kNeeded[] = {"get_master",
                                            "user_get",
                                            "friend_get",
                                            "user_build_object2",
                                            "user_build_combine",
                                            "exchange_object",
                                            "exchange_cristal",
                                            "item_use_stamina",
                                            "cityhall_upgrade",
                                            "unlock_site_step_crystal",
                                            "order/mission/clear",
                                            "order/mission/force/clear",
                                            "raid_start",
                                            "raid",
                                            "raid_count",
                                            "raid_panel_open",
                                            "event_factory_upgrade",
                                            "event_character",
                                            "present_unseal",
                                            "cristal_prebuy",
                                            "cristal_buy",
                                            kOpeningRequest};
    return std::ranges::find(kNeeded, api) != std::end(kNeeded);
}

// These never leave readable.
bool carriesSecret(const std::string& api)
{
    return api == "login" || api == "register" || api == "login_migration" || api == "change_pass";
}

// The next tap begins with the configuration and a new key.
void forgetLogin()
{
    connection::clearQueues();
    freeTitle();
}

// The server has agreed to the head.
void settleHead(const std::string& api)
{
    const Price price = picoobj.empty() ? Price{} : picoobj.front().price;
    dropGameHead();
    for (const auto& [award, times] : price.awards) {
        game_cont->award_add(award, times);
    }
    requestGranted(api, price);
}

// The server has said yes and nothing more: what the request itself tells holds from now on.
void agree(connection& from, const std::string& api)
{
    static const picojson::value nothing{picojson::object()};
    GameReply answer{.from = from, .api = api, .reply = ReplyObject(nothing)};
    if (const GameReplyHandler handler = gameReplyHandler(api)) {
        guardedStep([&] { handler(answer); });
    }
}

bool sameSession(int session)
{
    return mynetdata && mynetdata->session == session;
}
} // namespace

void connection::update()
{
    if (mode == 0 && lineIsFree()) {
        sendGameHead();
    }
}

void connection::game_update()
{
    if (lineIsFree()) {
        if (!mynetdata->head_sent) { // the server knows a repeat by its bytes
            thinOutGameQueue();
        }
        engine::http().setTimeouts(kQueueConnectSeconds, kQueueReadSeconds);
        sendGameHead();
    }
}

void connection::sendGameHead()
{
    if (mynetdata->aes_key.empty() && carriesSecret(picoobj.front().api)) {
        forgetLogin();
        return;
    }
    mynetdata->game_state = CONNECT_BUSY;
    mynetdata->head_sent = true;
    sendAnswered(
        requestFor(picoobj.front().api, picoobj.front().members, mode == 0 ? Sender::Login : Sender::Town),
        [](connection& self, const engine::HttpResponse& response) {
            self.onJsonRequestCompleted(response);
        });
}

// What comes back after the session, or after the connection, is nobody's.
void connection::sendAnswered(engine::HttpRequest request,
                              std::function<void(connection&, const engine::HttpResponse&)> answered)
{
    engine::http().send(std::move(request),
                        [session = mynetdata->session, self = engine::Weak(this),
                         answered = std::move(answered)](const engine::HttpResponse& response) {
                            if (sameSession(session) && self) {
                                answered(*self, response);
                            }
                        });
}

void connection::onJsonRequestCompleted(const engine::HttpResponse& response)
{
    if (!arrived(response)) {
        transferFailed();
        return;
    }
    failure_count = 0;

    MyNetData& net = *mynetdata;
    const int now = static_cast<int>(engine::now());
    if (mode == 1 && !net.periodic_check_due && now - net.last_reply_time >= kNotificationSeconds) {
        net.periodic_check_due = true;
        net.last_reply_time = now;
    }

    const int session = net.session;
    const std::tuple keys(net.aes_key, net.aes_iv, net.request_id, net.empty_replies);
    if (!guardedStep([&] { applyReply(response); }) && sameSession(session)) {
        std::tie(net.aes_key, net.aes_iv, net.request_id, net.empty_replies) =
            keys; // the repeat is the same request
        connectionError();
    }
    sendMenuHead(); // a window that waits behind many deeds goes before the next
}

void connection::transferFailed()
{
    mynetdata->game_state = CONNECT_IDLE;
    if (++failure_count > kSilentRetries) {
        failure_count = 0;
        connectionError();
    }
}

// The head stays: OK in the dialog sends it again. Only a session that didn't open is forgotten.
void connection::connectionError()
{
    connectionLost(mode == 1, std::exchange(m_lacksRoom, false));
    mynetdata->game_state = CONNECT_ERROR;
    mynetdata->event_chara_state = EVENT_CHARA_NONE;
    if (!picoobj.empty() && picoobj.front().api == kOpeningRequest) {
        forgetLogin();
    }
}

void connection::applyReply(const engine::HttpResponse& response)
{
    const std::string& api = response.request.tag;
    MyNetData& net = *mynetdata;
    // The queue may have been emptied meanwhile; the next key counts all the same.
    const bool asked = !picoobj.empty() && picoobj.front().api == api;

    const bool empty = response.body.empty();
    const bool again = asked && std::exchange(picoobj.front().came_empty, empty);
    if (empty && !needsAnswer(api, again)) {
        net.game_state = CONNECT_END;
        ++net.empty_replies;
        if (asked) {
            agree(*this, api);
            settleHead(api);
        }
        if (mode == 0) {
            freeTitle();
        }
        return;
    }

    const Decoded decoded = decode(response);
    const ReplyObject reply(decoded.json);
    const bool success = reply.text("result") == "true";
    net.game_state = CONNECT_END;
    if (success || decoded.encrypted) {
        readKeys(reply);
    }
    if (!asked) {
        return;
    }
    if (!success) {
        net.head_sent = false;
        net.event_chara_state = EVENT_CHARA_NONE;
        (mode == 1 ? townError : loginError)(api, reply.number("error"));
        return;
    }
    if (api != "get_request_data") {
        readEnvelope(reply);
    }

    const int session = net.session;
    GameReply answer{.from = *this, .api = api, .reply = reply};
    if (const GameReplyHandler handler = gameReplyHandler(api)) {
        handler(answer);
    }
    if (sameSession(session) && !answer.keepsRequest) {
        settleHead(api);
    }
}
