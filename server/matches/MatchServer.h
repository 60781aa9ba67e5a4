#pragma once
#include <functional>
#include <memory>
#include <string>
#include <variant>

#include "server/matches/Matches.h"

namespace duskvale::server {

// Live matches, on a thread of their own.
class MatchServer {
  public:
    // What the accounts know. Called on the thread of the matches.
    struct Players {
        // Whose login a token proves, or why it proves none.
        std::function<std::variant<int, std::string>(const std::string& token)> whoIs;
        std::function<Matches::Admission(int player, const PvpMatchReq&)> enter;
        std::function<Matches::Entrant(const Matches::Entrant& player)> computer;
        std::function<UserPvpInfo(int player)> standing;
        std::function<std::array<UserPvpInfo, 2>(const Matches::Outcome&)> finish;
        // The configuration bundle, for the rules.
        std::function<std::string()> tables;
    };

    // Throws when the port is taken; 0 takes a free one.
    MatchServer(int port, Players players, Matches::Limits limits);
    ~MatchServer();

    int Port() const;
    // He is in a match, or has not heard how his last one ended: his game leads him back there. For any thread.
    bool Awaits(int player) const;

  private:
    struct Content;
    std::unique_ptr<Content> content;
};

}  // namespace duskvale::server
