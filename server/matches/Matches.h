#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/protocol/records/PvpRecords.h"
#include "game/rules/run/Referee.h"

namespace duskvale {
struct Frame;
}

namespace duskvale::server {

// Finds opponents for those who look for one, and holds their matches: the referee judges every action, both players
// get it, and the clock acts for whoever lets his turn run out.
class Matches {
  public:
    // What a player brings into a match.
    struct Entrant {
        StartRoleInfo role;
        std::vector<int> deck;
    };
    struct Host {
        std::function<void(int player, std::int16_t type, const std::string& text)> send;
        // None when he may not enter like that.
        std::function<std::optional<Entrant>(int player, const PvpMatchReq&)> enter;
        std::function<UserPvpInfo(int player)> standing;
        // The match has ended for him: his standing after it.
        std::function<UserPvpInfo(int player, bool isWon)> finish;
    };

    explicit Matches(Host host) : host(std::move(host)) {}

    void Arrived(int player);
    // Throws for what no honest game sends.
    void Said(int player, const Frame& frame);
    // A match goes on without him until he is back.
    void Left(int player);
    // Now and then: ends the turns whose time is over.
    void Tick();
    std::size_t Count() const { return players.size() / 2; }

  private:
    struct Match {
        // The same but for the decks: each player's start.
        std::array<GameStartResult, 2> starts;
        std::vector<PvpActionVo> actions;
        Referee::State state;
        // Unix milliseconds.
        std::int64_t deadline = 0;
        // Turns that each has let run out.
        std::array<int, 2> timeouts = {};

        int PlayerAt(int side) const { return starts[0].roleInfos[static_cast<std::size_t>(side)].userId; }
        int SideOf(int player) const { return PlayerAt(0) == player ? 0 : 1; }
        const GameStartResult& StartOf(int player) const { return starts[static_cast<std::size_t>(SideOf(player))]; }
    };
    using MatchPtr = std::shared_ptr<Match>;

    void Search(int player, const PvpMatchReq& wanted);
    void Begin(int first, const Entrant& owner, int second, const Entrant& guest);
    void Act(int player, PvpActionVo action);
    void Accept(const MatchPtr& match, PvpActionVo action);
    void TimeOut(const MatchPtr& match);
    void End(const MatchPtr& match, int loser);
    void SendMatch(int player, const Match& match);
    void SendBoth(const Match& match, std::int16_t type, const std::string& text);

    const Host host;
    // Who looks for an opponent. Two never do: they have found one.
    std::optional<std::pair<int, Entrant>> searching;
    std::map<int, MatchPtr> players;
    int lastId = 0;
};

}  // namespace duskvale::server
