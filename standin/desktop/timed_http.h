#pragma once

#include "engine/http.h"

#include <condition_variable>
#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <optional>

namespace standin {

// Puts real transfers under the game's clock: answers are handed on between frames, in the order in
// which the requests were sent, so that runs are alike however fast the machine is.
class TimedHttp : public engine::HttpTransport
{
public:
    explicit TimedHttp(std::shared_ptr<engine::HttpTransport> real);
    ~TimedHttp() override;

    void send(engine::HttpRequest request, std::function<void(engine::HttpResponse)> done) override;

    void await();   // until the server has answered everything on the wire
    void deliver(); // hands on what has arrived and is due

    void close(); // breaks off what is on the wire; nothing is sent afterwards

    // The next request whose tag or address names this arrives so much later, by the game's clock.
    void delayNext(const std::string& name, int64_t millis);
    std::function<void()> gaveUp; // one came later than the game waits; called on any thread

private:
    struct Transfer
    {
        std::function<void(engine::HttpResponse)> done;
        std::optional<engine::HttpResponse> response;
        int64_t due = 0; // milliseconds of the game's clock
    };
    std::shared_ptr<engine::HttpTransport> m_real;
    std::mutex m_lock;
    std::condition_variable m_arrived;
    std::list<Transfer> m_transfers;
    std::map<std::string, int64_t> m_delays;
};

} // namespace standin
