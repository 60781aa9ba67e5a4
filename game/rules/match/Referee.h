#pragma once
#include <string>
#include <vector>

#include "game/protocol/records/PvpRecords.h"

namespace duskvale {

// Judges what the players of a match do, by playing the match itself. A match is no more than its start and what was
// done in it, so nothing is kept of it between two questions. The rules know one run at a time: whoever asks has no run
// of his own.
class Referee {
  public:
    // Where a match stands.
    struct State {
        // Whose turn it is.
        int nextPlayer = 0;
        // For an action that ends a turn which has run out.
        int step = 0;
        // Those in which both have had their turn.
        int rounds = 0;
        // The one who has lost; 0 while the match goes on.
        int loser = 0;
        PlayerStateVo owner;
        PlayerStateVo guest;
        // What was chosen during the last action. The others are told this: its player may have said too little.
        std::vector<std::vector<int>> choices;
        // Equal on all sides that play the same match: the board, the roles and the luck that has been used.
        std::string digest;
    };

    // For a program without a game: the rules by the tables of that configuration bundle. Once.
    static void Learn(const std::string& bundle);

    // Opens the match as one of its players has it: only he knows the cards in his hand. `start` is his start record.
    static State Play(const GameStartResult& start, int player, const std::vector<PvpActionVo>& done);
    // Why the next action cannot be, by the match that Play has opened for its player; nothing when it can.
    static std::string Refusal(const PvpActionVo& next);
    // Goes on with the match that Play has opened.
    static State Do(const PvpActionVo& next);
    // Without a picture what an action sets going ends within a few frames: these.
    static void Settle();
};

}  // namespace duskvale
