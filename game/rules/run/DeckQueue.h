#pragma once
#include <vector>

#include "game/framework/base/TinyMT32Random.h"

namespace duskvale {

// The player's deck during a run: many copies of its cards, shuffled, and again when all have been dealt.
class DeckQueue {
  public:
    DeckQueue() = default;
    DeckQueue(const std::vector<int>& cardIds, std::uint32_t seed);

    // The next card that is not to be avoided; 0 when there is none.
    int Next(const std::vector<int>& exceptIds);
    // The kinds of cards, each once.
    const std::vector<int>& CardIds() const { return canUse; }

  private:
    void Rebuild();

    std::vector<int> canUse;
    // Card ids in dealing order; those before nowSetNode have been dealt.
    std::vector<int> userCardSet;
    std::size_t nowSetNode = 0;
    // Shuffles the deck alone.
    TinyMT32Random roleCardRandom{0};
};

}  // namespace duskvale
