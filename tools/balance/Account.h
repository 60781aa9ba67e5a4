#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Json.h"
#include "game/protocol/RequestText.h"
#include "game/protocol/records/RunStart.h"
#include "server/store/Accounts.h"
#include "server/store/Player.h"
#include "server/store/Sql.h"

namespace duskvale::server {
class Catalogue;
}

namespace duskvale::balance {

struct PlayedRun;

// A player at the real server, whose answers come without a network.
class Account {
  public:
    // A newcomer.
    explicit Account(const server::Catalogue& catalogue);

    // Unix milliseconds.
    std::int64_t now = 1'700'000'000'000;

    // The payload with that code; null when the server refuses.
    template <class Request>
    engine::Json Ask(const Request& request, int code = 0) {
        return Ask(Request::at, WriteRequest(request), code);
    }

    // None when the server refuses, as without stamina.
    std::optional<GameStartResult> StartRun(int chapter, int node, int difficulty, int role);
    void Report(const GameStartResult& start, const PlayedRun& run);

    const server::Player& Data() const { return *player; }
    // Owns everything that the step costs. False where there is no further step.
    bool CanPay(const OrderedMap<int, int>* price) const;

    const server::Catalogue& catalogue;

  private:
    engine::Json Ask(const HttpEventConfig& at, const std::string& text, int code);
    PlayerFacts Facts() const;

    server::Database database{":memory:"};
    server::Accounts accounts{database};
    std::optional<server::Player> player;
};

}  // namespace duskvale::balance
