#include "game/net/pvp/SocketClient.h"

#include "engine/base/Log.h"
#include "game/data/config/Cfgm.h"
#include "game/framework/time/FM.h"
#include "game/net/pvp/SocketLogic.h"
#include "game/protocol/link/Asio.h"
#include "game/protocol/link/FrameLink.h"

namespace duskvale {
namespace {

// The longest is a match that a player comes back to, with all that was done in it.
constexpr std::size_t longestText = 4u << 20;

}  // namespace

PerPlayer<SocketClient> SocketClient::Instance;

// One attempt with all that comes of it. What it still has under way when another takes its place ends in silence.
struct SocketClient::Connection {
    Connection(const CfgHost& host, std::function<void()> onClose)
        : host(host), onClose(std::move(onClose)), socket(context) {
        const asio::ip::address address = asio::ip::make_address_v4(host.ip);
        if (!host.tlsName.empty()) {
            tls.emplace(asio::ssl::context::tls_client);
            tls->set_default_verify_paths();
        } else if (!address.is_loopback()) {
            throw std::runtime_error("the login may leave this device only encrypted");
        }
        socket.async_connect({address, static_cast<std::uint16_t>(host.port)}, [this](const asio::error_code& error) {
            error ? engine::Log::Info("no match server: " + error.message()) : Open();
        });
        FM::RegisterUpdate({life, [this] {
                                context.restart();
                                context.poll();
                            }});
    }

    void Open() {
        link = std::make_shared<FrameLink>(std::move(socket), tls ? &*tls : nullptr, longestText);
        link->Open({[this](const Frame& frame) {
                        FM::Nextframe({life, [frame] { SocketReceiveLogic::ReceiveData(frame.type, frame.text); }});
                    },
                    [this](const std::string& why) {
                        why.empty() ? engine::Log::Info("Connection closed.")
                                    : engine::Log::Warning("Error receiving data: " + why);
                        FM::Nextframe({life, onClose});
                    }},
                   host.tlsName, [] { SocketSendLogic::Login(); });
    }

    const CfgHost host;
    const std::function<void()> onClose;
    std::optional<asio::ssl::context> tls;
    asio::io_context context;
    asio::ip::tcp::socket socket;
    std::shared_ptr<FrameLink> link;
    Lifetime life;
};

SocketClient::SocketClient() = default;
SocketClient::~SocketClient() {
    Close();
}

void SocketClient::Connect() {
    if (connection && connection->link && connection->link->IsOpen()) return engine::Log::Error("已经连接");
    Close();
    engine::Log::Guard([this] {
        connection = std::make_unique<Connection>(Cfgm::GetSocketHost(), [this] {
            if (OnClose) OnClose();
        });
    });
}

bool SocketClient::Send(std::int16_t type, const std::string& text) {
    return connection && connection->link && connection->link->Send(type, text);
}

void SocketClient::Close() {
    if (!connection) return;
    if (connection->link) connection->link->Close();
    connection.reset();
}

}  // namespace duskvale
