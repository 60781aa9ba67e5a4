#pragma once

namespace duskvale {

struct CardScoreChanged {
    static constexpr const char* Name = "RefreshCardScore";
};

// What all decks have in common.
class GroupManager {
  public:
    static int allCardScore;  // what the player's cards are worth, as the server said last
};

}  // namespace duskvale
