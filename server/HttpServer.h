#pragma once
#include <strings.h>

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace duskvale::server {

// Answers HTTP on this machine's own address. Whoever sends without end, or says nothing, costs no more than a
// connection, and not for long.
class HttpServer {
  public:
    struct AnyCase {
        bool operator()(const std::string& a, const std::string& b) const {
            return strcasecmp(a.c_str(), b.c_str()) < 0;
        }
    };
    struct Request {
        std::string method;
        // Without its query.
        std::string path;
        std::map<std::string, std::string> query;
        std::map<std::string, std::string, AnyCase> headers;
        // As it was sent: nothing is unpacked, since a small body may fill the memory.
        std::string body;

        std::string Header(const std::string& name) const {
            const auto found = headers.find(name);
            return found == headers.end() ? "" : found->second;
        }
    };
    struct Response {
        int status = 200;
        // Of the body.
        std::string type = "application/json";
        std::string body = {};
    };
    // May be called later, and from any thread, as long as the server lives.
    using Answer = std::function<void(Response)>;
    // Called on the server's one thread, which must not wait for anything long. What it throws ends the connection.
    using Handler = std::function<void(const Request&, Answer)>;

    struct Limits {
        std::size_t head = 64u << 10, body = 1u << 20;
        // Milliseconds in which a whole request must come, also on a connection that is kept, and without a client
        // taking anything of its answer.
        int request = 3000, answer = 5000;
        int connections = 4000;
    };

    // Throws when the port is taken; 0 takes a free one.
    HttpServer(int port, Handler handler, Limits limits);
    ~HttpServer();

    int Port() const;
    // Nothing is asked or told any more.
    void Stop();

  private:
    struct Content;
    std::unique_ptr<Content> content;
};

}  // namespace duskvale::server
