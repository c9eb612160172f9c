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

// Master tables come in numbered parts, are kept as one file each, and are joined in memory. The request for
// their list stays at the head of the queue until that is done, so nothing else is sent meanwhile.

namespace {
constexpr int kConnectSeconds = 60;
constexpr int kReadSeconds = 120;
constexpr int kDamaged = -1; // version of a file that has to be fetched again; 0 may be a listed one

std::string versionKey(const MASTER_TABLE& table)
{
    return "master_" + table.table_name;
}

std::string fileOf(const MASTER_TABLE& table)
{
    return table.table_name + ".json";
}

bool isCurrent(const MASTER_TABLE& table)
{
    return engine::settings().getInt(versionKey(table)) == table.version;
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
    engine::HttpRequest request;
    request.url = mynetdata->server_url_res + "master/" + table.table_name + "_" +
                  std::to_string(master_download_part + 1) +
                  ".json?v=" + std::to_string(mynetdata->mst_version);
    request.tag = "get_master";
    engine::http().setTimeouts(kConnectSeconds, kReadSeconds);
    mynetdata->game_state = CONNECT_BUSY;
    sendAnswered(std::move(request), [](connection& self, const engine::HttpResponse& response) {
        self.master_table_download_done(response);
    });
}

void connection::master_table_download_done(const engine::HttpResponse& response)
{
    const MASTER_TABLE& table = master_tables[master_download_index];
    const bool came = arrived(response) && !response.body.empty();
    m_lacksRoom = came && !engine::files().append(fileOf(table), response.body);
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
