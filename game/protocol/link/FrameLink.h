#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "game/protocol/link/Asio.h"
#include "game/protocol/link/Frames.h"

namespace duskvale {

// One open connection that carries frames both ways, in the clear or by TLS; the game and its server use the same. It
// belongs to the thread that runs its socket's context, and lives until it is closed. Once it is closed it tells
// nothing any more, whatever is still on its way.
class FrameLink : public std::enable_shared_from_this<FrameLink> {
  public:
    struct Listener {
        // What it throws ends the connection.
        std::function<void(const Frame&)> frame;
        // The connection was lost, not closed from here. The reason is empty when the other side has ended it.
        std::function<void(const std::string& why)> lost;
    };

    // The socket is connected. Without `tls` it speaks in the clear.
    FrameLink(asio::ip::tcp::socket socket, asio::ssl::context* tls, std::size_t longestText);

    // `host` is the name that the other side's certificate must show; a server gives none. `ready` runs before the
    // first frame, and what it sends leaves first.
    void Open(Listener listener, const std::string& host = {}, std::function<void()> ready = {});
    // False when the link is closed.
    bool Send(std::int16_t type, std::string_view text);
    // What was sent before still leaves, if the other side takes it.
    void Close();
    bool IsOpen() const { return isOpen; }

  private:
    template <class Use>
    void WithStream(Use use);
    void Begin(const std::function<void()>& ready);
    void Read();
    void Received(const asio::error_code& error, std::size_t size);
    // Tells of what has come, and reads on.
    void Hear();
    void Write();
    void Disconnect();
    void Lose(const std::string& why);

    asio::ip::tcp::socket socket;
    std::optional<asio::ssl::stream<asio::ip::tcp::socket&>> secure;
    Listener listener;
    FrameReader reader;
    char readBuffer[1024];
    // The first one is being written.
    std::deque<std::string> outgoing;
    std::size_t outgoingBytes = 0;
    // Nothing is read until the other side has taken more.
    bool isHeldUp = false;
    bool isOpen = false;
    // The handshake is over.
    bool isReady = false;
};

}  // namespace duskvale
