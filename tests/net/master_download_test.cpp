/*
 * Checks how the client brings its master tables up to date: which it fetches, how it joins their
 * parts, and what it keeps when something fails. serve() scripts the list and the part files,
 * download() starts get_master and gives it 40 turns, and the tests then compare master_data, the
 * stored versions and the requests sent. Where a download stops with a dialog,
 * connection::freeQueues() lets the held request go on.
 */
#include "net_test.h"

#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/notice.h"

namespace {

class MasterDownload : public NetTest
{
protected:
    // Answers list and parts; a part that is missing here fails.
    void serve(const std::string& list, std::map<std::string, std::string> parts)
    {
        // List and parts are captured by value, because the handler is called long after serve()
        // has returned.
        m_http->respond = [list, parts](const engine::HttpRequest& request) -> engine::HttpResponse {
            if (request.method == engine::HttpRequest::Post) {
                return standin::ScriptedHttp::json(reply(R"({"Master":[)" + list + "]}"));
            }
            // sizeof counts the closing zero of the literal, hence the minus 1; what remains is a
            // key such as "a_1.json?v=9".
            const auto part = parts.find(request.url.substr(sizeof "http://files/master/" - 1));
            return part == parts.end() ? engine::HttpResponse{} : standin::ScriptedHttp::text(part->second);
        };
    }
    static std::string table(const char* name, int version, int parts)
    {
        return R"({"table_name":")" + std::string(name) + R"(","version":)" + std::to_string(version) +
               R"(,"split_count":)" + std::to_string(parts) + "}";
    }
    void download()
    {
        game_cont->get_master();
        turn(40);
    }
};

TEST_F(MasterDownload, OutdatedTablesAreFetchedInPartsAndJoinedWithTheOthers)
{
    file("old.json", R"({"old":[1]})");
    engine::settings().setInt("master_old", 4);
    // "old" is stored in version 4, the same as listed, and "none" has version 0, so only "a" is
    // fetched: one request for the list and three for parts. The parts are no JSON by themselves;
    // joined they read {"a":[2,3]}. The 9 in their names is the mst_version of reply(), not the
    // table's version.
    serve(table("old", 4, 1) + "," + table("a", 2, 3) + "," + table("none", 0, 1),
          {{"a_1.json?v=9", R"({"a")"}, {"a_2.json?v=9", R"(:[2,)"}, {"a_3.json?v=9", R"(3]})"}});
    download();
    EXPECT_EQ(sent(), "get_master get_master get_master get_master");
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"a":[2,3],"old":[1]})");
    EXPECT_EQ(engine::settings().getInt("master_a"), 2);
    EXPECT_EQ(queued(), "");
    EXPECT_EQ(mynetdata->game_state, CONNECT_IDLE);
}

TEST_F(MasterDownload, ABrokenDownloadGoesOnWhereItBroke)
{
    const std::string list = table("a", 2, 2);
    serve(list, {{"a_1.json?v=9", R"({"a":)"}});
    download();
    // The list and a_1 are answered; the repeated tries for the missing a_2 make up the rest of
    // the seven.
    EXPECT_EQ(sent(), "get_master get_master get_master get_master get_master get_master get_master");
    EXPECT_EQ(dialogs(*m_town).size(), 1u);
    connection::freeQueues();
    // If a_1 were fetched again, its new text would spoil the table. The result proves that the
    // stored first part was used.
    serve(list, {{"a_1.json?v=9", "never again"}, {"a_2.json?v=9", "[2]}"}});
    turn(20);
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"a":[2]})");
}

TEST_F(MasterDownload, ABrokenDownloadBeginsAnewWhenTheTableHasChanged)
{
    serve(table("a", 2, 2), {{"a_1.json?v=9", R"({"a":)"}});
    download();
    EXPECT_EQ(dialogs(*m_town).size(), 1u);
    connection::freeQueues();
    // The part stored for version 2 must not be joined with the new ones: {"a": followed by 4]}
    // would be no JSON.
    serve(table("a", 3, 2), {{"a_1.json?v=9", R"({"a":[3,)"}, {"a_2.json?v=9", "4]}"}});
    turn(20);
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"a":[3,4]})");
}

// On a phone each part takes a round trip. Their answers come in any order, or not at all.
TEST_F(MasterDownload, PartsComeSideBySideAndAreStoredInOrder)
{
    std::map<std::string, std::string> parts = {{"b_1.json?v=9", R"({"b":[0]})"}};
    for (int i = 1; i <= 9; ++i) {
        // Part 1 opens the array with 0, parts 2 to 8 add a 1 each and part 9 closes it, which
        // gives one 0 and seven 1s. A part out of place would break the text.
        parts["a_" + std::to_string(i) + ".json?v=9"] = i == 1 ? R"({"a":[0)" : i == 9 ? "]}" : ",1";
    }
    serve(table("a", 2, 9) + "," + table("b", 3, 1), parts);
    std::map<std::string, int> asked;
    // The capture copies the handler of serve() before the assignment replaces it, so calling
    // server() doesn't end up here again. An empty optional leaves the request waiting.
    m_http->respond = [&, server = m_http->respond](
                          const engine::HttpRequest& request) -> std::optional<engine::HttpResponse> {
        const std::string part = request.url.substr(request.url.rfind('/') + 1);
        if (part.starts_with("a_1.") && m_http->waiting() > 1) {
            return {}; // comes last
        }
        // Parts 1 and 4 fail on their first answer, so these two are asked for twice and the
        // others once.
        const bool fails = (part.starts_with("a_1.") || part.starts_with("a_4.")) && asked[part] == 0;
        ++asked[part];
        return fails ? engine::HttpResponse{} : server(request);
    };
    game_cont->get_master();
    turn();
    turn(); // the list is there
    // Of the ten parts listed, six are under way at once.
    EXPECT_EQ(m_http->waiting(), 6);
    turn(40);
    EXPECT_TRUE(dialogs(*m_town).empty());
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"a":[0,1,1,1,1,1,1,1],"b":[0]})");
    for (const auto& [part, content] : parts) {
        EXPECT_EQ(asked[part], part.starts_with("a_1.") || part.starts_with("a_4.") ? 2 : 1) << part;
    }
}

TEST_F(MasterDownload, AFullDiskIsToldAndTheTableBeginsAnew)
{
    // A folder with something in it stands where the table's file belongs, so storing it fails as
    // on a full disk. It has to be gone before the queue is freed, or the second try would fail
    // too.
    std::filesystem::create_directories(m_folder + "/a.json/full");
    serve(table("a", 2, 2), {{"a_1.json?v=9", R"({"a":)"}, {"a_2.json?v=9", "[2]}"}});
    download();
    const auto shown = dialogs(*m_town);
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0]->m_message, noRoomNotice().message);
    std::filesystem::remove_all(m_folder + "/a.json");
    connection::freeQueues();
    turn(20);
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"a":[2]})");
}

TEST_F(MasterDownload, ADamagedTableIsFetchedAgain)
{
    master_data = {{"kept", picojson::value(1.0)}};
    file("a.json", R"({"a":[)");
    // The version matches the list, so the cut file is read instead of fetched. Reading fails, the
    // tables in memory stay as they were, and get_master remains queued for another try.
    engine::settings().setInt("master_a", 2);
    serve(table("a", 2, 1), {{"a_1.json?v=9", R"({"a":[5]})"}});
    download();
    EXPECT_EQ(dialogs(*m_town).size(), 1u);
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"kept":1})");
    EXPECT_EQ(queued(), "get_master");
    connection::freeQueues();
    turn(20);
    EXPECT_EQ(picojson::value(master_data).serialize(), R"({"a":[5]})");

    file("a.json", R"({"a":7})"); // can be read, but is no table
    download();
    EXPECT_NE(engine::settings().getInt("master_a"), 2) << "the next start fetches it again";
}

TEST_F(MasterDownload, AnEmptyListIsNoMasterData)
{
    master_data = {{"kept", picojson::value(1.0)}};
    serve("", {});
    download();
    EXPECT_EQ(dialogs(*m_town).size(), 1u);
    // The old table is still there: an empty list must not wipe what is loaded.
    EXPECT_EQ(master_data.size(), 1u);
}

} // namespace
