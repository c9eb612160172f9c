/*
 * Gives the network tests a session, a town and a game connection whose transport is a script
 * instead of a network. A test queues requests or scripts answers, then calls turn(), which
 * delivers what is answered and runs the sender; sent(), queued() and dialogs() show what came of
 * it. The globals mynetdata and game_cont are made anew for each test and freed after it.
 */
#pragma once

#include "engine/settings.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "standin/desktop/scripted_http.h"
#include "start/login.h"
#include "tests/engine/engine_test.h"

#include <picojson.h>

struct Window : engine::Layer
{
    connection net{0, this};
};

// Lives through replies, not through frames.
struct QuietTown : gameScene
{
    // With the town's own update switched off, requests leave only when turn() calls
    // game_update(), so tests can count them exactly.
    void update(float) override {}
};

// A town and its connections before a scripted network.
class NetTest : public EngineTest
{
protected:
    void SetUp() override
    {
        // The base comes first, as m_layer is needed for the town; the session must exist before
        // its addresses are set.
        EngineTest::SetUp();
        mynetdata = new MyNetData;
        mynetdata->server_url = "http://game/";
        mynetdata->server_url_res = "http://files/";
        *mydata = {};
        m_town = m_layer->add(engine::make<QuietTown>());
        game_cont = new connection(1);
    }
    void TearDown() override
    {
        // The queues are emptied while session and connection still exist, and the engine goes
        // last.
        endSession();
        delete game_cont;
        game_cont = nullptr;
        build_objects.clear();
        EngineTest::TearDown();
    }
    static void endSession()
    {
        connection::clearQueues();
        delete mynetdata;
        mynetdata = nullptr;
    }
    std::shared_ptr<engine::HttpTransport> transport() override { return m_http; }

    // A frame of the town: what has been answered arrives, then the sender runs.
    void turn(int count = 1)
    {
        for (int i = 0; i < count; ++i) {
            // A request sent at the end of one turn is answered in the next at the earliest, so a
            // round trip takes two turns.
            m_http->deliver();
            frames(1);
            // A reply may end the session, and then there is nothing to send for.
            if (mynetdata) {
                game_cont->game_update();
            }
        }
    }
    // A whole reply; `more` are further members, each ending in a comma.
    static std::string reply(const std::string& data = "{}", const std::string& more = "")
    {
        // For example, reply("[1]", "\"a\":2,") puts "a":2 before "data":[1]. Without its comma
        // the further member would break the JSON.
        return R"({"result":"true","key":"","iv":"","request_id":7,"res_version":3,"server_time":1000,)"
               R"("NoticeData":{"news":5,"issue":6},"mst_version":9,)" +
               more + R"("data":)" + data + "}";
    }
    static std::string error(int code)
    {
        return R"({"result":"false","key":"","iv":"","request_id":8,"error":)" + std::to_string(code) + "}";
    }
    void answer(const std::string& body)
    {
        m_http->answer(body);
        turn();
    }

    // Names of what went out since the last call, blank-separated.
    std::string sent()
    {
        std::string names;
        // m_seen moves on with the loop, so a second call without new requests gives an empty
        // text.
        for (; m_seen < m_http->requests().size(); ++m_seen) {
            names += (names.empty() ? "" : " ") + m_http->requests()[m_seen].tag;
        }
        return names;
    }
    static std::string queued()
    {
        // Looks at the game's queue only, not at that of the windows, and takes nothing off.
        std::string names;
        for (const QueuedRequest& request : picoobj) {
            names += (names.empty() ? "" : " ") + request.api;
        }
        return names;
    }
    // The dialogs on a node, taken off it.
    static std::vector<engine::Ref<gameDialog>> dialogs(engine::Node& parent)
    {
        std::vector<engine::Ref<gameDialog>> found;
        // Walks a copy of the children, because removing a dialog changes the list itself. The
        // references in found keep the dialogs alive for the caller.
        for (const auto& child : std::vector<engine::Ref<engine::Node>>(parent.children())) {
            if (auto* dialog = dynamic_cast<gameDialog*>(child.get())) {
                found.emplace_back(dialog);
                dialog->removeFromParent();
            }
        }
        return found;
    }

    std::shared_ptr<standin::ScriptedHttp> m_http = std::make_shared<standin::ScriptedHttp>();
    gameScene* m_town = nullptr;
    std::size_t m_seen = 0;
};
