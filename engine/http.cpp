#include "engine/http.h"

#include "engine/files.h"
#include "engine/platform.h"
#include "engine/timers.h"

#include <curl/curl.h>

#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <thread>
#include <utility>

namespace engine {
namespace {

constexpr long kMostRedirects = 5;
constexpr size_t kLargest = 64 << 20; // of a body, and of its headers
constexpr long kSlowest = 100;        // bytes a second; a server that sends less counts as silent
constexpr long kKeptLines = 8;
constexpr int kIdleMillis = 60'000;
// The same for all lines, which pass from one request to the next. By the time that one has proved dead,
// those that were kept with it are too old to be tried.
constexpr int kSilenceMillis = 20'000;
constexpr long kKeptSeconds = 15;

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

// Taking less than was offered breaks the transfer off. What was compressed comes unpacked.
size_t append(char* bytes, size_t size, size_t count, void* text)
{
    auto& all = *static_cast<std::string*>(text);
    if (all.size() + size * count > kLargest) {
        return 0;
    }
    all.append(bytes, size * count);
    return size * count;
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

// A mobile network may forget a line without a word. When the other side hasn't got what was sent for this
// long, the request goes over a new one.
int limitSilence(void*, curl_socket_t line, curlsocktype)
{
    setsockopt(line, IPPROTO_TCP, TCP_USER_TIMEOUT, &kSilenceMillis, sizeof kSilenceMillis);
    return CURL_SOCKOPT_OK;
}

// Real transfers: one worker carries them side by side and keeps the lines for the requests that follow.
class CurlTransport : public HttpTransport
{
public:
    explicit CurlTransport(std::string cookieFile) : m_cookies(std::move(cookieFile))
    {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        m_lines = curl_multi_init();
        curl_multi_setopt(m_lines, CURLMOPT_MAXCONNECTS, kKeptLines);
        m_share = curl_share_init();
        curl_share_setopt(m_share, CURLSHOPT_SHARE, CURL_LOCK_DATA_COOKIE);
        curl_share_setopt(m_share, CURLSHOPT_SHARE, CURL_LOCK_DATA_SSL_SESSION);
        m_worker = std::thread([this] { work(); });
    }

    // Waits for the worker's very end: there libraries free what they keep for a thread, which crashes while
    // the program ends, too.
    ~CurlTransport() override
    {
        m_stopping = true;
        curl_multi_wakeup(m_lines);
        m_worker.join();
        curl_multi_cleanup(m_lines);
        curl_share_cleanup(m_share);
    }

    void send(HttpRequest request, std::function<void(HttpResponse)> done) override
    {
        std::lock_guard guard(m_lock);
        m_sent.push_back({{.request = std::move(request)}, std::move(done)});
        curl_multi_wakeup(m_lines);
    }

private:
    struct Transfer
    {
        HttpResponse response;
        std::function<void(HttpResponse)> done;
        curl_slist* headers = nullptr;
    };

    void work()
    {
        while (beginSent()) {
            int count = 0;
            curl_multi_perform(m_lines, &count);
            while (const CURLMsg* message = curl_multi_info_read(m_lines, &count)) {
                end(message->easy_handle, message->data.result == CURLE_OK);
            }
            curl_multi_poll(m_lines, nullptr, 0, kIdleMillis, nullptr);
        }
        while (!m_transfers.empty()) {
            end(m_transfers.begin()->first, false);
        }
    }

    bool beginSent() // false at the end
    {
        std::lock_guard guard(m_lock);
        for (Transfer& transfer : std::exchange(m_sent, {})) {
            begin(std::move(transfer));
        }
        return !m_stopping;
    }

    void begin(Transfer sent)
    {
        CURL* curl = curl_easy_init();
        Transfer& transfer = m_transfers[curl] = std::move(sent);
        const HttpRequest& request = transfer.response.request;
        transfer.headers = curl_slist_append(nullptr, "Expect:");
        for (const std::string& header : request.headers) {
            curl_slist_append(transfer.headers, header.c_str());
        }
        curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(curl, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(curl, CURLOPT_MAXREDIRS, kMostRedirects);
        curl_easy_setopt(curl, CURLOPT_HTTP_VERSION, long(CURL_HTTP_VERSION_1_1)); // keeps the headers' case
        curl_easy_setopt(curl, CURLOPT_ACCEPT_ENCODING, "gzip");
        curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(curl, CURLOPT_HTTPHEADER, transfer.headers);
        curl_easy_setopt(curl, CURLOPT_SOCKOPTFUNCTION, limitSilence);
        curl_easy_setopt(curl, CURLOPT_MAXAGE_CONN, kKeptSeconds);
        curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L); // else a name that isn't found holds up all others
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, long(request.connectTimeout));
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, kSlowest);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long(request.readTimeout));
        if (request.method == HttpRequest::Post) {
            curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.data());
            curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        }
        curl_easy_setopt(curl, CURLOPT_SHARE, m_share);
        curl_easy_setopt(curl, CURLOPT_COOKIEFILE, m_cookies.c_str());
        curl_easy_setopt(curl, CURLOPT_COOKIEJAR, m_cookies.c_str());
        curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, append);
        curl_easy_setopt(curl, CURLOPT_WRITEDATA, &transfer.response.body);
        curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, appendHeader);
        curl_easy_setopt(curl, CURLOPT_HEADERDATA, &transfer.response.headers);
        curl_multi_add_handle(m_lines, curl);
    }

    void end(CURL* curl, bool transferred)
    {
        const auto node = m_transfers.extract(curl);
        auto& [response, done, headers] = node.mapped();
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        response.status = int(status);
        response.success = transferred && status >= 200 && status < 300;
        curl_multi_remove_handle(m_lines, curl);
        curl_easy_cleanup(curl); // writes the cookies
        curl_slist_free_all(headers);
        done(std::move(response));
    }

    std::string m_cookies;
    CURLM* m_lines = nullptr;
    CURLSH* m_share = nullptr;
    std::map<CURL*, Transfer> m_transfers; // the worker's
    std::mutex m_lock;
    std::vector<Transfer> m_sent; // not begun yet
    std::atomic<bool> m_stopping = false;
    std::thread m_worker;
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
