/*
 * Passes requests to a real transport but holds the answers back until the game's clock allows
 * them. The transport's callback stores each response under m_lock; deliver later calls done on
 * its own caller's thread.
 */
#include "standin/desktop/timed_http.h"

#include "engine/platform.h"

#include <algorithm>
#include <utility>

namespace standin {

TimedHttp::TimedHttp(std::shared_ptr<engine::HttpTransport> real) : m_real(std::move(real)) {}

TimedHttp::~TimedHttp()
{
    close();
}

void TimedHttp::close()
{
    // The callbacks write into m_transfers, so the worker has to end before the list is cleared.
    m_real.reset(); // waits for its worker, which still answers here
    m_transfers.clear();
}

void TimedHttp::send(engine::HttpRequest request, std::function<void(engine::HttpResponse)> done)
{
    std::unique_lock lock(m_lock);
    // List nodes stay where they are, so the callback can keep this reference.
    Transfer& transfer = m_transfers.emplace_back();
    transfer.done = std::move(done);
    auto delay = std::find_if(m_delays.begin(), m_delays.end(), [&](const auto& entry) {
        return request.tag == entry.first || request.url.find(entry.first) != std::string::npos;
    });
    bool tooLate = false;
    transfer.due = engine::nowMillis();
    if (delay != m_delays.end()) {
        // With a readTimeout of 10 and a delay of 12000, the answer falls due after 10000 and
        // comes as a blank failure.
        int64_t limit = int64_t(request.readTimeout) * 1000;
        tooLate = delay->second >= limit;
        transfer.due += std::min(delay->second, limit);
        m_delays.erase(delay);
    }
    // Released first, since the callback takes the same lock.
    lock.unlock();

    m_real->send(std::move(request), [this, &transfer, tooLate](engine::HttpResponse response) {
        std::lock_guard guard(m_lock);
        if (tooLate) {
            response = {.request = std::move(response.request)};
            if (gaveUp) {
                gaveUp();
            }
        }
        transfer.response = std::move(response);
        m_arrived.notify_all();
    });
}

void TimedHttp::await()
{
    std::unique_lock lock(m_lock);
    m_arrived.wait(lock, [this] {
        return std::all_of(m_transfers.begin(), m_transfers.end(),
                           [](const Transfer& transfer) { return transfer.response.has_value(); });
    });
}

void TimedHttp::deliver()
{
    std::unique_lock lock(m_lock);
    int64_t now = engine::nowMillis();
    std::list<Transfer> due;
    for (auto next = m_transfers.begin(); next != m_transfers.end();) {
        auto transfer = next++;
        if (transfer->response && transfer->due <= now) {
            due.splice(due.end(), m_transfers, transfer);
        }
    }
    // done may send again, which takes the lock.
    lock.unlock();
    for (Transfer& transfer : due) {
        transfer.done(std::move(*transfer.response));
    }
}

void TimedHttp::delayNext(const std::string& name, int64_t millis)
{
    std::lock_guard guard(m_lock);
    m_delays[name] = millis;
}

} // namespace standin
