#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct HttpRequest {
    std::string method = "GET";
    std::string url = {};
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::string body = {};
    // The whole exchange may take this long; 0 sets no limit.
    double timeoutSeconds = 15;
    // An exchange that moves no data for this long has failed; 0 sets no limit.
    int idleSeconds = 10;
    // A longer answer fails, so that a broken server cannot fill the memory.
    std::size_t maxBodyBytes = 64u << 20;
    // For answers without an end: gets the pieces of a good answer as they come, an empty one for its beginning. The
    // body stays empty.
    std::function<void(std::string_view piece)> onPiece = {};
};

struct HttpResponse {
    // 0 when no answer came; `error` then says why.
    int status = 0;
    std::string error;
    std::string body;
    // What the server says the time is, in Unix seconds; -1 when it says nothing.
    std::int64_t date = -1;
};

// Sends requests without blocking. Everything runs on the thread that calls Poll.
class HttpClient {
  public:
    using Done = std::function<void(const HttpResponse&)>;

    virtual ~HttpClient() = default;
    // `done` runs exactly once, inside a later Poll, unless the request is cancelled. Returns a number for Cancel.
    virtual int Send(HttpRequest request, Done done) = 0;
    virtual void Cancel(int id) = 0;
    // Call once a frame.
    virtual void Poll() = 0;
};

// The client for real networks. Connections stay open between requests.
std::unique_ptr<HttpClient> MakeHttpClient();

// True for an http or https address whose host is this very machine.
bool IsLoopbackUrl(const std::string& url);

// Percent-encodes a text for use in a query.
std::string UrlEncode(const std::string& text);

}  // namespace engine
