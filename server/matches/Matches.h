#pragma once
#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "game/protocol/records/PvpRecords.h"
#include "game/rules/match/Referee.h"

namespace duskvale {
class MatchPlayer;
struct Frame;
}  // namespace duskvale

namespace duskvale::server {

// Finds opponents for those who look for one, and holds their matches: the referee judges every action, both players
// get it, and the clock acts for whoever lets his turn run out.
class Matches {
  public:
    // What a player brings into a match.
    struct Entrant {
        StartRoleInfo role;
        CardSetNode deck;
        // Where he stands.
        int tier = 1;
        int star = 0;
        // Of a computer; a person has none to tell of. See ComputerPlayer.
        int whims = 0;
        // Of the cards in his deck.
        std::map<int, int> cardLevels = {};
    };
    // How a match has ended.
    struct Outcome {
        std::array<Entrant, 2> sides;
        // Of `sides`.
        int winner = 0;
        // The cards that each has played.
        std::array<std::vector<int>, 2> used;
        // As each has seen it.
        std::array<PvpNetReconnectVo, 2> records;
    };
    // He comes in, or is told why he may not.
    using Admission = std::variant<Entrant, std::string>;
    struct Limits {
        // Milliseconds of a turn. Whoever lets turns run out has less.
        int turn = 0;
        // More for the first one, since both see each other before it.
        int opening = 0;
        // Careful players might never end: after so many rounds the healthier one has won.
        int rounds = 0;
        // Milliseconds without another player until a computer comes.
        int patience = 10000;
    };
    struct Host {
        // False when he is not connected.
        std::function<bool(int player, std::int16_t type, const std::string& text)> send;
        std::function<Admission(int player, const PvpMatchReq&)> enter;
        // A computer that is a match for him.
        std::function<Entrant(const Entrant& player)> computer;
        std::function<UserPvpInfo(int player)> standing;
        // Counts the match. How its people stand after it.
        std::function<std::array<UserPvpInfo, 2>(const Outcome&)> finish;
    };

    Matches(Host host, Limits limits) : host(std::move(host)), limits(limits) {}

    void Arrived(int player);
    // Throws for what no honest game sends.
    void Said(int player, const Frame& frame);
    // A match goes on without him until he is back. `isBroken`: he may have missed the last that was sent.
    void Left(int player, bool isBroken);
    // Now and then: ends the turns whose time is over, and lets the computers play.
    void Tick();
    // Who is in a match, or was not there when it ended and has not heard how.
    std::set<int> Awaited() const;
    std::size_t Count() const { return players.size() / 2; }

  private:
    struct Match {
        // The same but for the decks and their levels: each player's start.
        std::array<GameStartResult, 2> starts;
        std::array<Entrant, 2> sides;
        std::vector<PvpActionVo> actions;
        Referee::State state;
        // Of the board at the start and after each action.
        std::vector<std::string> digests;
        // Somebody's board was another one, and the log has the whole match.
        bool isDifferenceTold = false;
        // Of the turn, on a clock that nobody sets.
        std::int64_t deadline = 0;
        // Turns that each has let run out.
        std::array<int, 2> timeouts = {};
        // Who plays for the guest, if it is a computer, and when it acts next.
        std::shared_ptr<MatchPlayer> computer;
        std::int64_t computerActsAt = 0;

        int PlayerAt(int side) const { return starts[0].roleInfos[static_cast<std::size_t>(side)].userId; }
        int SideOf(int player) const { return PlayerAt(0) == player ? 0 : 1; }
        const GameStartResult& StartOf(int player) const { return starts[static_cast<std::size_t>(SideOf(player))]; }
    };
    using MatchPtr = std::shared_ptr<Match>;

    struct Search {
        Entrant entrant;
        std::int64_t since = 0;

        int Player() const { return entrant.role.userId; }
    };
    // What a player is told at the end of a match.
    struct Result {
        std::string text;
        // 0 while he has not been there to hear it.
        std::int64_t toldAt = 0;
        // His connection was lost by then.
        bool isMissed = false;
    };

    void Find(int player, const PvpMatchReq& wanted);
    void StopSearch(int player);
    std::vector<Search>::iterator SearchOf(int player);
    // Whoever has waited longest comes first.
    void PairUp();
    Entrant ComputerFor(const Entrant& player);
    void Begin(const Entrant& owner, const Entrant& guest);
    void ActWithoutMatch(int player, const PvpActionVo& action);
    void TellResult(int player);
    void Act(int player, PvpActionVo action);
    void Compare(int player, Match& match, const PvpActionVo& end);
    void Accept(const MatchPtr& match, PvpActionVo action);
    void TimeOut(const MatchPtr& match);
    void LetComputerAct(const MatchPtr& match);
    void End(const MatchPtr& match, int loser, MatchEnd why);
    static PvpNetReconnectVo RecordOf(int player, const Match& match);
    void SendMatch(int player, const Match& match);
    void SendBoth(const Match& match, std::int16_t type, const std::string& text);

    const Host host;
    const Limits limits;
    // Who looks for an opponent, the first one longest.
    std::vector<Search> searches;
    std::map<int, MatchPtr> players;
    // Of everybody's last match, if he has not begun another: he may not have heard it.
    std::map<int, Result> results;
    int lastId = 0;
    int computers = 0;
};

}  // namespace duskvale::server
