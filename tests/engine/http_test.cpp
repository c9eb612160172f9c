/*
 * Runs the HTTP transport against a web server in the same process and checks its limits, its
 * reuse of connections and cookies, and how its threads end. Most tests register handlers on a
 * Site, call open() and then ask() or get(), to which the answer comes through a future. The last
 * test puts a transport of its own into the platform to see when a handler is let go.
 */
#include "engine/http.h"
#include "engine/loop.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <filesystem>
#include <future>
#include <netinet/tcp.h>
#include <set>
#include <thread>
#include <unistd.h>

using namespace engine;

namespace {

// A web server and the game's way to it.
struct Site
{
    ~Site()
    {
        transport.reset(); // else the server waits for more on the lines that are open
        server.stop();
        serving.join();
        std::filesystem::remove(cookies);
    }
    void open()
    {
        // The port is known before the thread starts, so ask() can use it as soon as open()
        // returns.
        port = server.bind_to_any_port("127.0.0.1");
        serving = std::thread([this] { server.listen_after_bind(); });
    }
    std::future<HttpResponse> ask(const char* path)
    {
        // A std::function must be copyable and a promise isn't, hence the shared pointer. It also
        // keeps the promise alive after this method has returned.
        const auto answer = std::make_shared<std::promise<HttpResponse>>();
        HttpRequest request;
        request.url = "http://127.0.0.1:" + std::to_string(port) + path;
        request.connectTimeout = 5;
        request.readTimeout = 1;
        transport->send(std::move(request),
                        [=](HttpResponse response) { answer->set_value(std::move(response)); });
        return answer->get_future();
    }
    HttpResponse get(const char* path) { return ask(path).get(); }

    httplib::Server server;
    const std::string cookies =
        (std::filesystem::temp_directory_path() / ("engine-http-cookies-" + std::to_string(getpid())))
            .string();
    std::shared_ptr<HttpTransport> transport = makeHttpTransport(cookies);
    std::thread serving;
    int port = 0;
};

} // namespace

// Sizes and times are the server's choice only within limits.
TEST(Http, StopsWhatNeverEnds)
{
    std::atomic<int> hops = 0;
    Site site;
    site.server.Get("/loop", [&](const httplib::Request&, httplib::Response& response) {
        ++hops;
        response.set_redirect("/loop");
    });
    const auto endless = [](size_t bytes, int pause) {
        return [=](const httplib::Request&, httplib::Response& response) {
            response.set_chunked_content_provider("text/plain", [=](size_t, httplib::DataSink& sink) {
                // With /trickle a few bytes come every 100 ms, well within the read timeout of one
                // second, so a limit on silence alone would not end it. The provider stops once
                // the client has hung up.
                std::this_thread::sleep_for(std::chrono::milliseconds(pause));
                const std::string block(bytes, 'x');
                return sink.is_writable() && sink.write(block.data(), block.size());
            });
        };
    };
    site.server.Get("/large", endless(1 << 20, 0));
    site.server.Get("/trickle", endless(5, 100));
    site.server.Get("/fine", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(std::string(20 << 20, 'x'), "text/plain");
    });
    site.open();
    EXPECT_FALSE(site.get("/loop").success);
    // The first request and five redirects.
    EXPECT_EQ(hops, 6);
    const HttpResponse large = site.get("/large");
    EXPECT_FALSE(large.success);
    EXPECT_LE(large.body.size(), size_t(64 << 20));
    EXPECT_FALSE(site.get("/trickle").success);
    const HttpResponse fine = site.get("/fine");
    EXPECT_EQ(fine.body.size(), size_t(20 << 20));
    EXPECT_NE(fine.headers.find("Content-Encoding: gzip"), std::string::npos);
}

// On a phone opening a line takes longer than what is asked over it.
TEST(Http, KeepsTheLineAndTheCookies)
{
    std::set<int> lines;
    Site site;
    site.server.Get("/", [&](const httplib::Request& request, httplib::Response& response) {
        lines.insert(request.remote_port);
        response.set_header("Set-Cookie", "town=7");
        response.set_content(request.get_header_value("Cookie"), "text/plain");
    });
    site.open();
    EXPECT_EQ(site.get("/").body, "");
    EXPECT_EQ(site.get("/").body, "town=7");
    // Each connection has a remote port of its own, so a single port in the set means that both
    // requests used one line.
    EXPECT_EQ(lines.size(), 1u);
    site.transport = makeHttpTransport(site.cookies); // the next run
    EXPECT_EQ(site.get("/").body, "town=7");
}

// A mobile network forgets lines without a word: each one that is tried costs its whole patience.
TEST(Http, TrustsAKeptLineOnlyForAWhile)
{
    Site site;
    site.server.Get("/", [](const httplib::Request& request, httplib::Response& response) {
        response.set_content(std::to_string(request.remote_port), "text/plain");
    });
    // The server has to keep the line for longer than the 17 seconds below, else it would be the
    // one to close it.
    site.server.set_keep_alive_timeout(60);
    site.open();
    const std::string port = site.get("/").body;
    int millis = 0;
    // Looks through the process's descriptors for the client's end of the line: the socket whose
    // own port is the one the server saw.
    for (int line = 0; line < FD_SETSIZE; ++line) {
        sockaddr_in address{};
        socklen_t size = sizeof address;
        if (getsockname(line, reinterpret_cast<sockaddr*>(&address), &size) == 0 &&
            std::to_string(ntohs(address.sin_port)) == port) {
            // getsockopt() reads the size as well as writing it, and getsockname() has used it for
            // an address.
            size = sizeof millis;
            getsockopt(line, IPPROTO_TCP, TCP_USER_TIMEOUT, &millis, &size);
        }
    }
    EXPECT_EQ(millis, 20'000) << "whatever the request that opened it allows";

    std::this_thread::sleep_for(std::chrono::seconds(17)); // as while another one proves dead
    EXPECT_NE(site.get("/").body, port);
}

TEST(Http, CarriesRequestsSideBySide)
{
    std::promise<void> second;
    Site site;
    site.server.Get("/first", [&](const httplib::Request&, httplib::Response& response) {
        // Gives 200 only if /second arrives meanwhile; a transport that sends one after the other
        // would let this wait in vain.
        const bool met = second.get_future().wait_for(std::chrono::seconds(5)) == std::future_status::ready;
        response.status = met ? 200 : 500;
    });
    site.server.Get("/second", [&](const httplib::Request&, httplib::Response&) { second.set_value(); });
    site.open();
    auto first = site.ask("/first");
    EXPECT_TRUE(site.get("/second").success);
    EXPECT_TRUE(first.get().success);
}

// Libraries free what they keep for a thread at its very end. The program must still be there.
TEST(Http, EndsAfterItsThreads)
{
    struct Kept
    {
        ~Kept()
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            *freed = true;
        }
        std::atomic<bool>* freed;
    };
    std::atomic<bool> freed = false;
    auto transport = makeHttpTransport("");
    // The thread_local belongs to the thread that runs the handler. Its destructor sets freed only
    // after 100 ms, so the check holds only if reset() waits for that thread's very end.
    transport->send({.url = "file:///"}, [&](const HttpResponse&) { thread_local Kept kept{&freed}; });
    transport.reset();
    EXPECT_TRUE(freed);
}

// A handler may hold nodes: no worker may be the last to hold it.
TEST(Http, LeavesTheHandlerToTheMainThread)
{
    struct Worker : HttpTransport
    {
        void send(HttpRequest, std::function<void(HttpResponse)> answer) override
        {
            done = std::move(answer);
        }
        std::function<void(HttpResponse)> done;
    };
    const auto worker = std::make_shared<Worker>();
    setPlatform({.http = worker});
    const auto node = std::make_shared<int>();
    http().send({}, [node](const HttpResponse&) {});
    // No frame runs between this and stop(), so the answer is still waiting then. The worker keeps
    // its done, and a count of 1 shows that no copy of the node is left in there.
    worker->done({});
    stop(); // the answer came too late
    EXPECT_EQ(node.use_count(), 1);
    setPlatform({});
}
