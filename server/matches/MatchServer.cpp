#include "server/matches/MatchServer.h"

#include <thread>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/protocol/Codes.h"
#include "game/protocol/records/PvpRecords.h"
#include "server/matches/PlayerLinks.h"

namespace duskvale::server {

namespace Said = Constants::SocketSendEvent;
namespace Told = Constants::SocketReceiveEvent;

struct MatchServer::Content {
    Content(int port, WhoIs whoIs)
        : links(context, port,
                {std::move(whoIs), [this](int player) { Arrived(player); },
                 [this](int player, const Frame& frame) { Heard(player, frame); }, [](int) {}},
                {}) {
        thread = std::thread([this] { context.run(); });
    }
    ~Content() {
        context.stop();
        thread.join();
    }

    void Arrived(int player) {
        UserPvpInfo standing;
        standing.tier = 1;
        links.Send(player, Told::LoginSuc, engine::ToJson(standing).dump());
    }

    void Heard(int player, const Frame& frame) {
        // Nobody is matched yet: whoever asks is told so at once, and does not wait in vain.
        if (frame.type == Said::Match || frame.type == Said::CancelMatch) links.Send(player, Told::CancelMatchSuc, "");
    }

    asio::io_context context;
    PlayerLinks links;
    std::thread thread;
};

MatchServer::MatchServer(int port, WhoIs whoIs) : content(std::make_unique<Content>(port, std::move(whoIs))) {}
MatchServer::~MatchServer() = default;

int MatchServer::Port() const {
    return content->links.Port();
}

}  // namespace duskvale::server
