#include "game/protocol/link/FrameLink.h"

#include <netinet/tcp.h>

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/base/Log.h"
#include "game/protocol/link/Asio.h"

namespace duskvale {
namespace {

// Whoever leaves so much untaken has gone.
constexpr std::size_t mostOutgoing = 4u << 20;
// Whoever has so much to take isn't heard meanwhile, or his messages would fill the memory with answers.
constexpr std::size_t mostUntaken = 16u << 10;

}  // namespace

FrameLink::FrameLink(asio::ip::tcp::socket connected, asio::ssl::context* tls, std::size_t longestText)
    : socket(std::move(connected)), reader(longestText) {
    if (tls) secure.emplace(socket, *tls);
    asio::error_code ignored;
    socket.set_option(asio::ip::tcp::no_delay(true), ignored);
    // Also for what still leaves after Close.
    constexpr int mostMsUntilTaken = 10000;
    socket.set_option(asio::detail::socket_option::integer<IPPROTO_TCP, TCP_USER_TIMEOUT>(mostMsUntilTaken), ignored);
}

template <class Use>
void FrameLink::WithStream(Use use) {
    secure ? use(*secure) : use(socket);
}

void FrameLink::Open(Listener tell, const std::string& host, std::function<void()> ready) {
    listener = std::move(tell);
    isOpen = true;
    if (!secure) return Begin(ready);
    if (!host.empty()) {
        secure->set_verify_mode(asio::ssl::verify_peer);
        secure->set_verify_callback(asio::ssl::host_name_verification(host));
        SSL_set_tlsext_host_name(secure->native_handle(), host.c_str());
    }
    const auto side = host.empty() ? asio::ssl::stream_base::server : asio::ssl::stream_base::client;
    secure->async_handshake(side, [self = shared_from_this(), ready](const asio::error_code& error) {
        if (!self->isOpen) return;
        error ? self->Lose(error.message()) : self->Begin(ready);
    });
}

void FrameLink::Begin(const std::function<void()>& ready) {
    // What `ready` sends, such as a login, goes before all that was sent during the handshake.
    std::deque<std::string> early = std::exchange(outgoing, {});
    if (ready) ready();
    std::move(early.begin(), early.end(), std::back_inserter(outgoing));
    isReady = true;
    if (!outgoing.empty()) Write();
    if (isOpen) Read();
}

void FrameLink::Read() {
    WithStream([this](auto& stream) {
        stream.async_read_some(asio::buffer(readBuffer),
                               [self = shared_from_this()](const asio::error_code& error, std::size_t size) {
                                   self->Received(error, size);
                               });
    });
}

void FrameLink::Received(const asio::error_code& error, std::size_t size) {
    if (!isOpen) return;
    if (error) return Lose(error == asio::error::eof ? "" : error.message());
    reader.Add({readBuffer, size});
    Hear();
}

void FrameLink::Hear() {
    try {
        while (isOpen) {
            // Only the reader tells of a closed socket.
            isHeldUp = outgoingBytes > mostUntaken && socket.is_open();
            if (isHeldUp) return;
            const std::optional<Frame> frame = reader.Next();
            if (!frame) return Read();
            listener.frame(*frame);
        }
    } catch (const std::exception& broken) {
        Lose(broken.what());
    }
}

bool FrameLink::Send(std::int16_t type, std::string_view text) {
    if (!isOpen) return false;
    outgoing.push_back(Frame::Pack(type, text));
    outgoingBytes += outgoing.back().size();
    if (outgoingBytes > mostOutgoing) {
        Disconnect();
        return false;
    }
    if (isReady && outgoing.size() == 1) Write();
    return true;
}

void FrameLink::Write() {
    WithStream([this](auto& stream) {
        asio::async_write(stream, asio::buffer(outgoing.front()),
                          [self = shared_from_this()](const asio::error_code& error, std::size_t) {
                              if (error) {
                                  engine::Log::Info("Send message failed. Exception: " + error.message());
                                  self->Disconnect();
                              } else {
                                  self->outgoingBytes -= self->outgoing.front().size();
                                  self->outgoing.pop_front();
                                  if (!self->outgoing.empty())
                                      self->Write();
                                  else if (!self->isOpen)
                                      self->Disconnect();
                              }
                              if (self->isHeldUp) self->Hear();
                          });
    });
}

void FrameLink::Close() {
    if (!isOpen) return;
    isOpen = false;
    if (!isReady || outgoing.empty()) Disconnect();
}

void FrameLink::Disconnect() {
    asio::error_code ignored;
    socket.shutdown(asio::ip::tcp::socket::shutdown_both, ignored);
    socket.close(ignored);
}

void FrameLink::Lose(const std::string& why) {
    if (!isOpen) return;
    isOpen = false;
    Disconnect();
    if (listener.lost) listener.lost(why);
}

}  // namespace duskvale
