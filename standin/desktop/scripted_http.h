#pragma once

#include "engine/http.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace standin {

// A network without a server: keeps every request and answers as the test says, before a frame.
// A request that nobody answers stays on its way.
class ScriptedHttp : public engine::HttpTransport
{
public:
    // Asked for each request that no queued answer takes; nothing = leave it on its way.
    std::function<std::optional<engine::HttpResponse>(const engine::HttpRequest&)> respond;

    // For the oldest request without an answer, now or when it comes.
    void answer(engine::HttpResponse response) { m_answers.push_back(std::move(response)); }
    void answer(std::string body) { answer(json(std::move(body))); }
    void fail() { answer(engine::HttpResponse{}); }

    static engine::HttpResponse json(std::string body, int status = 200);
    static engine::HttpResponse text(std::string body, int status = 200);

    const std::vector<engine::HttpRequest>& requests() const { return m_requests; }
    int waiting() const { return int(m_waiting.size()); }

    void deliver();                     // called by the driver before each frame
    void close() { m_waiting.clear(); } // by the driver, at its end
    void send(engine::HttpRequest request, std::function<void(engine::HttpResponse)> done) override;

private:
    struct Waiting
    {
        engine::HttpRequest request;
        std::function<void(engine::HttpResponse)> done;
    };
    std::vector<engine::HttpRequest> m_requests;
    std::deque<Waiting> m_waiting;
    std::deque<engine::HttpResponse> m_answers;
};

} // namespace standin
