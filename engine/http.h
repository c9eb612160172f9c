#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine {

struct HttpRequest
{
    enum Method { Get, Post } method = Get;
    std::string url;
    std::string tag;
    std::string body;
    std::vector<std::string> headers;        // "Accept: text/html"
    int connectTimeout = 0, readTimeout = 0; // seconds; the client fills them in at the send
};

struct HttpResponse
{
    bool success = false; // transferred, with a status of 200 to 299
    int status = 0;
    std::string body;
    std::string headers; // as the server wrote them
    HttpRequest request;
};

// Carries requests of the main thread. `done` is called exactly once, on any thread, never inside send().
class HttpTransport
{
public:
    virtual ~HttpTransport() = default;
    virtual void send(HttpRequest request, std::function<void(HttpResponse)> done) = 0;
};

// The game's client: answers arrive in step 1 of a frame.
class HttpClient
{
public:
    void setTimeouts(int connectSeconds, int readSeconds); // taken at the moment of a send
    void send(HttpRequest request, std::function<void(const HttpResponse&)> done);
    int underWay() const; // requests without an answer yet

private:
    int m_connect = 30, m_read = 60;
};

HttpClient& http();

// Real transfers, side by side; lines stay open for the next requests, cookies are kept in the file. Its end
// breaks off what is still under way.
std::shared_ptr<HttpTransport> makeHttpTransport(const std::string& cookieFile);

} // namespace engine
