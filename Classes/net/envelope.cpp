/*
 * Copies what comes with a reply into the shared mynetdata: the next request's keys, the clock,
 * versions, notices and stamina. The clock has to be read before the stamina, whose times count
 * from server_time. Stamina held in the collect lists or on its way is taken off the server's
 * figure. Notices and stamina are guarded steps, so a bad block doesn't cost the rest of the
 * reply.
 */
#include "net/envelope.h"

#include "engine/base64.h"
#include "engine/platform.h"
#include "net/connection.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace {
constexpr std::size_t kKeyBytes = 16;
constexpr std::size_t kShortestDate = 17;

// A key that can't encrypt would end the session's exchange for good.
std::string keyOf(const ReplyObject& reply, const char* name)
{
    std::string key = reply.text(name);
    // Turns the URL form of base64 into the usual one: "-_" becomes "+/". An empty key passes
    // unchecked.
    std::replace(key.begin(), key.end(), '-', '+');
    std::replace(key.begin(), key.end(), '_', '/');
    if (!key.empty() && engine::base64Decode(key).size() != kKeyBytes) {
        throw std::runtime_error("reply without a usable key");
    }
    return key;
}
} // namespace

void readKeys(const ReplyObject& reply)
{
    // All or none: they belong together.
    std::string key = keyOf(reply, "key");
    std::string iv = keyOf(reply, "iv");
    const int request_id = reply.number("request_id");
    // Nothing is stored until all three are read, so a throw above leaves the old set whole.
    mynetdata->aes_key = std::move(key);
    mynetdata->aes_iv = std::move(iv);
    mynetdata->request_id = request_id;
    mynetdata->empty_replies = 0;
    if (reply.has("is_crystal_buy")) {
        mynetdata->sale_on = reply.text("is_crystal_buy") == "true";
    }
}

void readServerTime(const ReplyObject& reply)
{
    mynetdata->server_time = reply.number("server_time");
    mynetdata->server_time_clock = static_cast<int>(engine::now());
}

namespace {
int staminaOnItsWay()
{
    return mynetdata->collect_list.price.stamina + mynetdata->production_collect_list.price.stamina +
           onItsWay(&Price::stamina);
}
} // namespace

void readStamina(const ReplyObject& stamina)
{
    MyNetData& net = *mynetdata;
    net.stamina = std::max(stamina.number("user_stamina") - staminaOnItsWay(), 0);
    const int next = stamina.number("recovery_stamina_second_next");
    net.recovery_stamina_second = stamina.number("recovery_stamina_second");
    // Goes back to the last recovered point: server_time 1000, 100 seconds to the next and 300 a
    // point give 800.
    net.stamina_recovered_at = toInt(double(net.server_time) + next - net.recovery_stamina_second);
}

void recoverStamina(const std::string& since)
{
    if (since.size() < kShortestDate) {
        throw std::runtime_error("reply without the time of the stamina");
    }
    MyNetData& net = *mynetdata;
    // Whole points only: 650 at 300 a point gives 2. An interval of 0 gives none and avoids the
    // division.
    const double recovered = net.recovery_stamina_second > 0
                                 ? std::trunc(ServerTime::sub_time(since) / net.recovery_stamina_second)
                                 : 0;
    // Not below 0, since clamp needs ordered bounds. With a maximum of 60 and 8 on its way, 55 is
    // cut to 52.
    const int most = std::max(net.max_stamina - staminaOnItsWay(), 0);
    net.stamina = static_cast<int>(std::clamp<double>(net.stamina + recovered, 0, most));
}

void readEnvelope(const ReplyObject& reply)
{
    MyNetData& net = *mynetdata;
    net.res_version = reply.number("res_version");
    readServerTime(reply);

    const bool noticed = guardedStep([&] {
        const ReplyObject notices = reply.object("NoticeData");
        net.news = notices.number("news");
        net.issue = notices.number("issue");
    });
    // Both fall back together, even when only the second number couldn't be read.
    if (!noticed) {
        net.news = net.news_version;
        net.issue = net.issue_version;
    }

    guardedStep([&] { readStamina(reply.object("user_stamina")); });

    if (!guardedStep([&] { net.mst_version = reply.number("mst_version"); })) {
        net.mst_version = stoiEX(reply.text("mst_version"));
    }
    connection::parseUserPanelData(reply);
    connection::parseUserPanelOpenResult(reply);
}

// The result is never empty: without a text, code 1234 gives "1234".
std::string errorText(const std::string& api, int code)
{
    // The table is on its way while this request runs.
    const picojson::value* row =
        api == "get_master" ? nullptr : findMasterRow("master_error", "error_code", code);
    const std::string text = row ? columnLocalText(*row, "error_message") : "";
    return text.empty() ? std::to_string(code) : text; // which says more than nothing
}
