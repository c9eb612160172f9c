#include "net/master_download.h"

#include "engine/files.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "net/game.h"
#include "net/game_queue.h"
#include "net/json_text.h"
#include "net/replies.h"
#include "net/requests.h"
#include "net/wire.h"
#include "records/master_data.h"
#include "records/session.h"

#include <set>

// Master tables come in numbered parts, several side by side, are stored in their order as one file each, and
// are joined in memory. The request for their list stays at the head of the queue until that is done, so
// nothing else is sent meanwhile.

namespace {
constexpr int kConnectSeconds = 60;
constexpr int kReadSeconds = 120;
constexpr int kLines = 6;    // parts that are on their way, or wait for one before them
constexpr int kDamaged = -1; // version of a file that has to be fetched again; 0 may be a listed one

std::string versionKey(const MASTER_TABLE& table)
{
    return "master_" + table.table_name;
}

std::string fileOf(const MASTER_TABLE& table)
{
    return table.table_name + ".json";
}

// Parts that aren't stored yet, by address: on their way, or here before their turn.
std::map<std::string, std::optional<engine::HttpResponse>> asked_parts;

bool isCurrent(const MASTER_TABLE& table)
{
    return engine::settings().getInt(versionKey(table)) == table.version;
}

std::string partAddress(const MASTER_TABLE& table, int part)
{
    return mynetdata->server_url_res + "master/" + table.table_name + "_" + std::to_string(part + 1) +
           ".json?v=" + std::to_string(mynetdata->mst_version);
}

// The next to be stored and those behind it, one for each line.
std::vector<std::string> nextParts(const connection& net)
{
    std::vector<std::string> addresses;
    int part = net.master_download_part;
    for (std::size_t i = net.master_download_index; i < net.master_tables.size(); ++i, part = 0) {
        const MASTER_TABLE& table = net.master_tables[i];
        if (isCurrent(table)) {
            continue;
        }
        do {
            if (addresses.size() == kLines) {
                return addresses;
            }
            addresses.push_back(partAddress(table, part));
        } while (++part < table.split_count);
    }
    return addresses;
}

bool partCame(const engine::HttpResponse& response)
{
    return arrived(response) && !response.body.empty();
}

// What comes before its turn is kept. What fails before it doesn't count: it is asked for again with the next
// ones.
bool comesInTurn(const connection& net, const engine::HttpResponse& response)
{
    const auto part = asked_parts.find(response.request.url);
    if (part == asked_parts.end()) {
        return false;
    }
    const bool in_turn = part->first == nextParts(net).front();
    if (!in_turn && partCame(response)) {
        part->second = response;
    } else {
        asked_parts.erase(part);
    }
    return in_turn;
}

// Adds the tables of one file. False when it can't be read or holds none.
bool readTables(const MASTER_TABLE& table, std::map<std::string, picojson::value>& joined)
{
    picojson::value json;
    {
        const std::optional<std::string> text = engine::files().read(fileOf(table));
        if (!text) {
            return table.version == 0; // never published, never fetched
        }
        if (!parseJson(*text, json) || !json.is<picojson::object>() || json.get<picojson::object>().empty()) {
            return false;
        }
    }
    auto& members = json.get<picojson::object>();
    while (!members.empty()) {
        auto member = members.extract(members.begin());
        if (!member.mapped().is<picojson::array>()) {
            engine::settings().setInt(versionKey(table), kDamaged); // the next start fetches it again
            continue;
        }
        joined.insert_or_assign(member.key(), std::move(member.mapped()));
    }
    return true;
}
} // namespace

void connection::get_master()
{
    master_download_index = 0;
    master_download_part = 0;
    asked_parts.clear();
    queueGameRequest("get_master");
}

void masterListReply(GameReply& reply)
{
    std::vector<MASTER_TABLE> tables;
    for (const ReplyObject& row : reply.data().objects("Master")) {
        tables.push_back({row.text("table_name"), row.number("version"),
                          static_cast<std::int8_t>(row.number("split_count"))});
    }
    reply.keepsRequest = true;
    reply.from.mode = 1;
    reply.from.master_tables = std::move(tables);
    reply.from.master_download_index = 0; // what has come before a broken transfer is current by now
    reply.from.get_master_table();
}

void connection::get_master_table()
{
    while (master_download_index < static_cast<int>(master_tables.size()) &&
           isCurrent(master_tables[master_download_index])) {
        ++master_download_index;
    }
    if (master_download_index >= static_cast<int>(master_tables.size())) {
        asked_parts.clear();
        combMaster();
        return;
    }

    const MASTER_TABLE& table = master_tables[master_download_index];
    const std::string parts_of = table.table_name + "/" + std::to_string(table.version);
    if (parts_of != m_partsOf) {
        m_partsOf = parts_of;
        master_download_part = 0;
    }
    if (master_download_part == 0) {
        engine::files().remove(fileOf(table));
    }
    const std::vector<std::string> next = nextParts(*this);
    if (const auto part = asked_parts.find(next[0]); part != asked_parts.end() && part->second) {
        master_table_download_done(*asked_parts.extract(part).mapped());
        return;
    }
    engine::http().setTimeouts(kConnectSeconds, kReadSeconds);
    mynetdata->game_state = CONNECT_BUSY;
    for (const std::string& address : next) {
        if (asked_parts.try_emplace(address).second) {
            sendAnswered({.url = address, .tag = "get_master"},
                         [](connection& self, const engine::HttpResponse& response) {
                             if (comesInTurn(self, response)) {
                                 self.master_table_download_done(response);
                             }
                         });
        }
    }
}

void connection::master_table_download_done(const engine::HttpResponse& response)
{
    const MASTER_TABLE& table = master_tables[master_download_index];
    const bool came = partCame(response);
    m_lacksRoom = came && !engine::files().append(fileOf(table), response.body);
    if (m_lacksRoom) {
        m_partsOf.clear(); // some of it may have been written: the table begins anew
    }
    if (!came || m_lacksRoom) {
        // The list is asked for again, and this part after it. Lists that do come don't make up for the part.
        failure_count = m_failedParts;
        transferFailed();
        m_failedParts = failure_count;
        return;
    }
    m_failedParts = 0;
    mynetdata->game_state = CONNECT_END;
    if (++master_download_part >= table.split_count) {
        engine::settings().setInt(versionKey(table), table.version);
        engine::settings().flush();
        master_download_part = 0;
        m_partsOf.clear();
        ++master_download_index;
    }
    get_master_table();
}

void connection::combMaster()
{
    std::map<std::string, picojson::value> joined;
    std::set<std::string> read;
    bool complete = !master_tables.empty();
    for (const MASTER_TABLE& table : master_tables) {
        if (read.insert(table.table_name).second && !readTables(table, joined)) {
            engine::settings().setInt(versionKey(table), kDamaged);
            complete = false;
        }
    }
    if (!complete) {
        engine::settings().flush();
        master_tables.clear();
        master_download_index = 0;
        master_download_part = 0;
        connectionError();
        return;
    }
    master_data.swap(joined);
    masterDataCame();
    dropGameHead();
    ++master_download_index;
}
