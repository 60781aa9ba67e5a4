#include "server/matches/PlayerLinks.h"

#include <chrono>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/protocol/Codes.h"

namespace duskvale::server {
namespace {

using asio::ip::tcp;
namespace Said = Constants::SocketSendEvent;
namespace Told = Constants::SocketReceiveEvent;

constexpr std::size_t longestText = 16u << 10;

}  // namespace

PlayerLinks::PlayerLinks(asio::io_context& context, int port, Host host, Limits limits, asio::ssl::context* tls)
    : context(context),
      acceptor(context, {tls ? asio::ip::address_v4::any() : asio::ip::address_v4::loopback(),
                         static_cast<std::uint16_t>(port)}),
      watch(context),
      host(std::move(host)),
      limits(limits),
      tls(tls) {
    Accept();
    WatchSilence();
}

void PlayerLinks::Accept() {
    isAccepting = true;
    acceptor.async_accept([this](const asio::error_code& error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;
        if (error) {
            // Without a free handle the others wait until somebody has gone.
            engine::Log::Warning("a match connection failed: " + error.message());
            isAccepting = false;
            return;
        }
        if (visitors.size() < limits.links) Welcome(std::move(socket));
        Accept();
    });
}

void PlayerLinks::Welcome(tcp::socket socket) {
    const int number = ++lastNumber;
    Visitor& visitor = visitors[number];
    visitor.lastHeard = engine::Clock::MonotonicMs();
    visitor.link = std::make_shared<FrameLink>(std::move(socket), tls, longestText);
    visitor.link->Open({[this, number](const Frame& frame) { Hear(number, frame); },
                        [this, number](const std::string& why) {
                            if (!why.empty()) engine::Log::Info("a match connection broke: " + why);
                            Part(number, !why.empty());
                        }});
}

void PlayerLinks::Count(Visitor& visitor) {
    visitor.lastHeard = engine::Clock::MonotonicMs();
    const std::int64_t second = visitor.lastHeard / 1000;
    if (std::exchange(visitor.second, second) != second) visitor.frames = 0;
    if (++visitor.frames > limits.frames) throw std::runtime_error("a flood of messages");
}

void PlayerLinks::Hear(int number, const Frame& frame) {
    Visitor& visitor = visitors.at(number);
    Count(visitor);
    if (frame.type == Said::Login) return Login(number, frame.text);
    if (!visitor.player) throw std::runtime_error("a message before the login");
    if (frame.type == Said::HeartBeat) {
        visitor.link->Send(Told::HeartBeat, frame.text);
    } else {
        host.said(*visitor.player, frame);
    }
}

void PlayerLinks::Login(int number, const std::string& token) {
    Visitor& visitor = visitors.at(number);
    if (visitor.player) throw std::runtime_error("a second login");
    const std::variant<int, std::string> holder = host.whoIs(token);
    if (const auto* refusal = std::get_if<std::string>(&holder)) {
        visitor.link->Send(Told::LoginFail, *refusal);
        return Part(number, false);
    }
    const int player = std::get<int>(holder);
    // He comes back before the loss of his old connection was noticed.
    if (const auto old = players.find(player); old != players.end()) Part(old->second, true);
    visitor.player = player;
    players[player] = number;
    host.arrived(player);
}

void PlayerLinks::Part(int number, bool isBroken) {
    const auto found = visitors.find(number);
    const Visitor visitor = std::move(found->second);
    visitors.erase(found);
    visitor.link->Close();
    if (!visitor.player) return;
    players.erase(*visitor.player);
    host.left(*visitor.player, isBroken);
}

bool PlayerLinks::Send(int player, std::int16_t type, const std::string& text) {
    const auto found = players.find(player);
    return found != players.end() && visitors.at(found->second).link->Send(type, text);
}

void PlayerLinks::WatchSilence() {
    watch.expires_after(std::chrono::milliseconds(limits.silence / 10));
    watch.async_wait([this](const asio::error_code& error) {
        if (error) return;
        const std::int64_t earliest = engine::Clock::MonotonicMs() - limits.silence;
        std::vector<int> silent;
        for (const auto& [number, visitor] : visitors)
            if (visitor.lastHeard < earliest) silent.push_back(number);
        for (const int number : silent) Part(number, true);
        if (!isAccepting) Accept();
        WatchSilence();
    });
}

}  // namespace duskvale::server
