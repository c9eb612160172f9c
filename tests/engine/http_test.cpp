#include "engine/http.h"
#include "engine/loop.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <filesystem>
#include <future>
#include <thread>
#include <unistd.h>

using namespace engine;

// Sizes and times are the server's choice only within limits.
TEST(Http, StopsWhatNeverEnds)
{
    std::atomic<int> hops = 0;
    httplib::Server server;
    server.Get("/loop", [&](const httplib::Request&, httplib::Response& response) {
        ++hops;
        response.set_redirect("/loop");
    });
    const auto endless = [](size_t bytes, int pause) {
        return [=](const httplib::Request&, httplib::Response& response) {
            response.set_chunked_content_provider("text/plain", [=](size_t, httplib::DataSink& sink) {
                std::this_thread::sleep_for(std::chrono::milliseconds(pause));
                const std::string block(bytes, 'x');
                return sink.is_writable() && sink.write(block.data(), block.size());
            });
        };
    };
    server.Get("/large", endless(1 << 20, 0));
    server.Get("/trickle", endless(5, 100));
    server.Get("/fine", [](const httplib::Request&, httplib::Response& response) {
        response.set_content(std::string(20 << 20, 'x'), "text/plain");
    });
    const int port = server.bind_to_any_port("127.0.0.1");
    std::thread serving([&] { server.listen_after_bind(); });

    const std::string cookies =
        (std::filesystem::temp_directory_path() / ("engine-http-cookies-" + std::to_string(getpid())))
            .string();
    const auto transport = makeHttpTransport(cookies);
    const auto get = [&](const char* path) {
        std::promise<HttpResponse> answer;
        HttpRequest request;
        request.url = "http://127.0.0.1:" + std::to_string(port) + path;
        request.connectTimeout = 5;
        request.readTimeout = 1;
        transport->send(std::move(request),
                        [&](HttpResponse response) { answer.set_value(std::move(response)); });
        return answer.get_future().get();
    };
    EXPECT_FALSE(get("/loop").success);
    EXPECT_EQ(hops, 6);
    const HttpResponse large = get("/large");
    EXPECT_FALSE(large.success);
    EXPECT_LE(large.body.size(), size_t(64 << 20));
    EXPECT_FALSE(get("/trickle").success);
    EXPECT_EQ(get("/fine").body.size(), size_t(20 << 20));
    server.stop();
    serving.join();
    std::filesystem::remove(cookies);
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
    worker->done({});
    stop(); // the answer came too late
    EXPECT_EQ(node.use_count(), 1);
    setPlatform({});
}
