#pragma once
#include <gtest/gtest.h>
#include <sys/socket.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <chrono>
#include <functional>
#include <map>
#include <sstream>
#include <string>
#include <thread>
#include <vector>

#include "game/framework/time/FM.h"

namespace duskvale {

// A web server on this machine for one test, which says what it answers and then starts it. As the last member of its
// fixture it ends before whatever its answers use.
class WebServer {
    using tcp = boost::asio::ip::tcp;

  public:
    // One request, on a connection and a thread of its own.
    struct Visit {
        std::string method, path, query, range;
        tcp::iostream out;

        // Everything, or the rest that a broken download asks for.
        void Answer(const std::string& body, const std::string& head = {}) {
            const std::size_t begin = range.empty() ? 0 : std::stoul(range.substr(std::string("bytes=").size()));
            const bool isThere = begin == 0 || begin < body.size();
            const std::string part = isThere ? body.substr(begin) : "";
            out << "HTTP/1.1 "
                << (begin == 0 ? 200
                    : isThere  ? 206
                               : 416)
                << " \r\nConnection: close\r\n"
                << head << "Content-Length: " << part.size() << "\r\n\r\n";
            if (method != "HEAD") out << part;
        }
    };

    ~WebServer() {
        shutdown(acceptor.native_handle(), SHUT_RDWR);
        if (listener.joinable()) listener.join();
        for (std::thread& visit : visits) visit.join();
    }

    void Get(const std::string& path, std::function<void(Visit&)> answer) { answers[path] = std::move(answer); }
    void Start() {
        address = "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port());
        listener = std::thread([this] { Listen(); });
    }

    std::string address;

  private:
    void Listen() {
        while (true) {
            auto visit = std::make_shared<Visit>();
            boost::system::error_code error;
            acceptor.accept(visit->out.socket(), error);
            if (error) return;
            visits.emplace_back([this, visit] {
                std::string line;
                std::getline(visit->out, line);
                std::istringstream(line) >> visit->method >> visit->path;
                while (std::getline(visit->out, line) && line != "\r")
                    if (line.starts_with("Range: ")) visit->range = line.substr(7, line.size() - 8);
                const std::size_t end = std::min(visit->path.find('?'), visit->path.size());
                visit->query = visit->path.substr(end);
                visit->path.resize(end);
                const auto answer = answers.find(visit->path);
                answer == answers.end() ? void(visit->out << "HTTP/1.1 404 \r\nContent-Length: 0\r\n\r\n")
                                        : answer->second(*visit);
            });
        }
    }

    std::map<std::string, std::function<void(Visit&)>> answers;
    boost::asio::io_context context;
    tcp::acceptor acceptor{context, {boost::asio::ip::address_v4::loopback(), 0}};
    std::thread listener;
    std::vector<std::thread> visits;
};

// Lets the game's frames pass until something from the network has come.
template <class Done>
void WaitFor(Done done) {
    for (int i = 0; i < 10000 && !done(); ++i) {
        FM::Update();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(done());
}

}  // namespace duskvale
