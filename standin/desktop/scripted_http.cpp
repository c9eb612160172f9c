/*
 * Stands in for the network: send only notes a request, and nothing is answered until deliver
 * runs. Queued answers go to the oldest waiting requests first; once the queue is empty, `respond`
 * is asked, and without an answer the request waits for the next deliver.
 */
#include "standin/desktop/scripted_http.h"

#include <utility>

namespace standin {
namespace {

engine::HttpResponse made(const char* type, std::string body, int status)
{
    engine::HttpResponse response;
    response.success = status >= 200 && status < 300;
    response.status = status;
    response.headers = "HTTP/1.1 " + std::to_string(status) + " \r\nContent-Type: " + type + "\r\n\r\n";
    response.body = std::move(body);
    return response;
}

} // namespace

engine::HttpResponse ScriptedHttp::json(std::string body, int status)
{
    return made("application/json", std::move(body), status);
}

engine::HttpResponse ScriptedHttp::text(std::string body, int status)
{
    return made("text/html", std::move(body), status);
}

void ScriptedHttp::send(engine::HttpRequest request, std::function<void(engine::HttpResponse)> done)
{
    // Copied before it is moved on, so requests() still shows it after it was answered.
    m_requests.push_back(request);
    m_waiting.push_back({std::move(request), std::move(done)});
}

void ScriptedHttp::deliver()
{
    for (auto next = m_waiting.begin(); next != m_waiting.end();) {
        std::optional<engine::HttpResponse> response;
        if (!m_answers.empty()) {
            response = std::move(m_answers.front());
            m_answers.pop_front();
        } else if (respond) {
            response = respond(next->request);
        }
        if (!response) {
            ++next;
            continue;
        }
        // Taken off the list before done runs, so waiting() no longer counts it then.
        Waiting answered = std::move(*next);
        next = m_waiting.erase(next);
        response->request = std::move(answered.request);
        answered.done(std::move(*response));
    }
}

} // namespace standin
