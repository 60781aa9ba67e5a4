#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"

namespace duskvale {
struct GameStartResult;
}

namespace duskvale::balance {

enum class Mind { Random, Greedy, Usual, Thinking };

// How a run went.
struct PlayedRun {
    enum End { Won, Died, Stuck, Endless };

    int end = Endless;
    // Levels begun, steps taken, and decisions, of which some take no step.
    int level = 1;
    int steps = 0;
    int decisions = 0;
    // Decisions in which the second best was worth at least two HP less.
    int mattered = 0;
    // Decisions in the dark without any light on the board or in the hand.
    int blind = 0;
    int handCards = 0;
    int hp = 0;
    int maxHp = 0;
    int exp = 0;
    // What took the last HP: a monster or card as in `met`, or "tag".
    std::string killer;
    // All that stood on the board: "m" and a monster's id, "c" and a card's, "t" and an affix's. And what was reached:
    // "a" and an achievement's id, "f" and a fragment's, "x" and a formula's.
    std::set<std::string> met;
    // For the player to keep.
    std::vector<int> achievements, fragments, souls, monsters;

    void Members(engine::JsonMembers& json) {
        json("end", end);
        json("level", level);
        json("steps", steps);
        json("decisions", decisions);
        json("mattered", mattered);
        json("blind", blind);
        json("handCards", handCards);
        json("hp", hp);
        json("maxHp", maxHp);
        json("exp", exp);
        json("killer", killer);
        json("met", met);
    }
};

// Once for the process, before the first run.
void OpenBoard();
PlayedRun Play(const GameStartResult& start, Mind mind);

}  // namespace duskvale::balance
