#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>

#include "game/protocol/link/Asio.h"
#include "game/protocol/link/FrameLink.h"

namespace duskvale::server {

// The players who are connected for live matches: lets them log in, answers their heartbeats, and parts with those who
// say nothing any more. All of it runs on the thread of its context.
class PlayerLinks {
  public:
    struct Host {
        // Whose login a token proves, or why it proves none.
        std::function<std::variant<int, std::string>(const std::string& token)> whoIs;
        std::function<void(int player)> arrived;
        // What a player sends, besides logins and heartbeats. What it throws ends the connection.
        std::function<void(int player, const Frame&)> said;
        // `isBroken`: he may come back and not have heard the last that was sent.
        std::function<void(int player, bool isBroken)> left;
    };
    struct Limits {
        std::size_t links = 4000;
        // Milliseconds without a word. The game sends a heartbeat every six seconds.
        std::int64_t silence = 20000;
        // Frames that one may send within a second. People need a few.
        int frames = 100;
    };

    // Listens on this machine alone unless `tls` encrypts. Throws when the port is taken; 0 takes a free one.
    PlayerLinks(asio::io_context& context, int port, Host host, Limits limits, asio::ssl::context* tls = nullptr);

    int Port() const { return acceptor.local_endpoint().port(); }
    // False for one who is not connected.
    bool Send(int player, std::int16_t type, const std::string& text);
    std::size_t Count() const { return visitors.size(); }

  private:
    struct Visitor {
        std::shared_ptr<FrameLink> link;
        // None before the login.
        std::optional<int> player;
        std::int64_t lastHeard = 0;
        // The running second, and the frames that came in it.
        std::int64_t second = 0;
        int frames = 0;
    };

    void Accept();
    void Welcome(asio::ip::tcp::socket socket);
    void Hear(int number, const Frame& frame);
    void Count(Visitor& visitor);
    void Login(int number, const std::string& token);
    void Part(int number, bool isBroken);
    void WatchSilence();

    asio::io_context& context;
    asio::ip::tcp::acceptor acceptor;
    asio::steady_timer watch;
    const Host host;
    const Limits limits;
    asio::ssl::context* const tls;
    std::map<int, Visitor> visitors;
    // The visitor's number.
    std::map<int, int> players;
    int lastNumber = 0;
    bool isAccepting = false;
};

}  // namespace duskvale::server
