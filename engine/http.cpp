#include "engine/http.h"

#include "engine/director.h"
#include "engine/files.h"
#include "engine/platform.h"

#include <curl/curl.h>

#include <atomic>
#include <list>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>

namespace engine {
namespace {

constexpr long kMostRedirects = 5;
constexpr size_t kLargestBody = 64 << 20;
constexpr long kSlowest = 100; // bytes a second; a server that sends less counts as silent

std::atomic<int> g_underWay = 0;

// A request on its way. The handler may own nodes, so it is let go on the main thread, not by a worker.
struct Trip
{
    explicit Trip(std::function<void(const HttpResponse&)> handler) : done(std::move(handler))
    {
        ++g_underWay;
    }
    ~Trip() { arrive(); }
    std::function<void(const HttpResponse&)> arrive()
    {
        if (!std::exchange(arrived, true)) {
            --g_underWay;
        }
        return std::exchange(done, nullptr);
    }
    std::function<void(const HttpResponse&)> done;
    bool arrived = false;
};

size_t append(char* bytes, size_t size, size_t count, void* text)
{
    static_cast<std::string*>(text)->append(bytes, size * count);
    return size * count;
}

// Taking less than was offered breaks the transfer off.
size_t appendBody(char* bytes, size_t size, size_t count, void* text)
{
    const bool fits = static_cast<std::string*>(text)->size() + size * count <= kLargestBody;
    return fits ? append(bytes, size, count, text) : 0;
}

// Each redirect and interim answer begins its own header block; only the last one counts.
size_t appendHeader(char* bytes, size_t size, size_t count, void* text)
{
    auto& headers = *static_cast<std::string*>(text);
    if (std::string_view(bytes, size * count).starts_with("HTTP/")) {
        headers.clear();
    }
    return append(bytes, size, count, text);
}

// Real transfers: each on a worker of its own, all sharing one cookie file.
class CurlTransport : public HttpTransport
{
public:
    explicit CurlTransport(std::string cookieFile) : m_cookies(std::move(cookieFile))
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_share = curl_share_init();
        curl_share_setopt(
            m_share, CURLSHOPT_LOCKFUNC, +[](CURL*, curl_lock_data, curl_lock_access, void* self) {
                static_cast<CurlTransport*>(self)->m_cookieLock.lock();
            });
        curl_share_setopt(
            m_share, CURLSHOPT_UNLOCKFUNC, +[](CURL*, curl_lock_data, void* self) {
                static_cast<CurlTransport*>(self)->m_cookieLock.unlock();
            });
        curl_share_setopt(m_share, CURLSHOPT_USERDATA, this);
        curl_share_setopt(m_share, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
    }

    ~CurlTransport() override
    {
        m_stopping = true;
        m_workers.clear();
        curl_share_cleanup(m_share);
    }

    void send(HttpRequest request, std::function<void(HttpResponse)> done) override
    {
        m_workers.remove_if([](const Worker& worker) { return worker.idle.load(); });
        Worker& worker = m_workers.emplace_back();
        worker.thread =
            std::thread([this, &worker, request = std::move(request), done = std::move(done)]() mutable {
                done(transfer(std::move(request)));
                worker.idle = true;
            });
    }

private:
    // Waited for to its very end: there libraries free what they keep for a thread, which crashes while the
    // program ends, too.
    struct Worker
    {
        ~Worker()
        {
            if (thread.joinable()) {
                thread.join();
            }
        }
        std::thread thread;
        std::atomic<bool> idle = false;
    };

    HttpResponse transfer(HttpRequest request)
    {
        HttpResponse response;
        CURL* curl = curl_easy_init();
        curl_slist* headers = curl_slist_append(nullptr, "Expect:");
        for (const std::string& header : request.headers) {
            headers = curl_slist_append(headers, header.c_str());
        }
        curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, kMostRedirects);
        curl_easy_setopt(curl, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1));
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, long(request.connectTimeout));
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, kSlowest);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long(request.readTimeout));
        if (request.method == HttpRequest::Post) {
            curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
            curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        }
        curl_easy_setopt(curl, CURLOPT_SHARE, m_share);
        curl_easy_setopt(curl, CURLOPT_COOKIEFILE, m_cookies.c_str());
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, appendBody);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, &response.body);
        curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, appendHeader);
        curl_easy_setopt(curl, CURLOPT_HEADERDATA, &response.headers);
        curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
        curl_easy_setopt(curl, CURLOPT_XFERINFODATA, this);
        curl_easy_setopt(
            curl, CURLOPT_XFERINFOFUNCTION, +[](void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
                return static_cast<CurlTransport*>(self)->m_stopping ? 1 : 0;
            });

        bool transferred = curl_easy_perform(curl) == CURLE_OK;
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        response.status = int(status);
        response.success = transferred && status >= 200 && status < 300;
        response.request = std::move(request);
        {
            std::lock_guard lock(m_cookieFileLock);
            curl_easy_setopt(curl, CURLOPT_COOKIEJAR, m_cookies.c_str());
            curl_easy_setopt(curl, CURLOPT_COOKIELIST, "FLUSH");
            curl_easy_setopt(curl, CURLOPT_COOKIEJAR, nullptr);
        }
        curl_easy_cleanup(curl);
        curl_slist_free_all(headers);
        return response;
    }

    std::string m_cookies;
    CURLSH* m_share = nullptr;
    std::recursive_mutex m_cookieLock;
    std::mutex m_cookieFileLock;
    std::list<Worker> m_workers;
    std::atomic<bool> m_stopping = false;
};

HttpTransport& transport()
{
    if (platform().http) {
        return *platform().http;
    }
    static CurlTransport real(files().writableDir() + "cookies.txt");
    return real;
}

} // namespace

void HttpClient::setTimeouts(int connectSeconds, int readSeconds)
{
    m_connect = connectSeconds;
    m_read = readSeconds;
}

void HttpClient::send(HttpRequest request, std::function<void(const HttpResponse&)> done)
{
    request.connectTimeout = m_connect;
    request.readTimeout = m_read;
    auto trip = std::make_shared<Trip>(std::move(done));
    transport().send(std::move(request), [trip = std::move(trip)](HttpResponse response) mutable {
        post([answer = std::move(response), trip = std::move(trip)] { trip->arrive()(answer); });
    });
}

int HttpClient::underWay() const
{
    return g_underWay;
}

std::shared_ptr<HttpTransport> makeHttpTransport(const std::string& cookieFile)
{
    return std::make_shared<CurlTransport>(cookieFile);
}

HttpClient& http()
{
    static HttpClient client;
    return client;
}

} // namespace engine
