/*
 * Builds a shuffled list of card ids and deals from it with an index. The constructor drops
 * duplicate ids and builds the first list; Next hands out ids one by one and calls Rebuild once
 * the index has reached the end, which goes on with the same random sequence.
 */
#include "game/rules/run/DeckQueue.h"

#include <algorithm>
#include <array>

#include "game/data/config/CardTables.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {
namespace {

constexpr int UserCardSetCount = 3;

int CardCountLimitByQuality(int quality) {
    // Copies in one set, by quality. Quality 0 and numbers outside the table give none, so such a
    // card does not get into the deck.
    constexpr std::array<int, 6> copies = {0, 3, 3, 2, 2, 1};
    return quality >= 0 && quality < static_cast<int>(copies.size()) ? copies[static_cast<std::size_t>(quality)] : 0;
}

}  // namespace

DeckQueue::DeckQueue(const std::vector<int>& cardIds, std::uint32_t seed) : roleCardRandom(seed) {
    for (int id : cardIds) {
        if (std::find(canUse.begin(), canUse.end(), id) == canUse.end()) canUse.push_back(id);
    }
    Rebuild();
}

void DeckQueue::Rebuild() {
    userCardSet.clear();
    nowSetNode = 0;
    for (int id : canUse) {
        const CardVo* card = CardTables::AllCards().Get(id);
        if (!card) continue;
        // Quality 3 gives 2 x 3 = 6 copies, quality 5 gives 1 x 3 = 3.
        const int copies = CardCountLimitByQuality(card->GetCardQuality()) * UserCardSetCount;
        userCardSet.insert(userCardSet.end(), static_cast<std::size_t>(copies), id);
    }
    RandomTools::Shuffle(userCardSet, &roleCardRandom);
}

int DeckQueue::Next(const std::vector<int>& exceptIds) {
    if (nowSetNode == userCardSet.size()) Rebuild();
    const auto now = userCardSet.begin() + static_cast<std::ptrdiff_t>(nowSetNode);
    const auto isAllowed = [&exceptIds](int id) {
        return std::find(exceptIds.begin(), exceptIds.end(), id) == exceptIds.end();
    };
    auto found = std::find_if(now, userCardSet.end(), isAllowed);
    if (found != userCardSet.end()) {
        // Saved first, as the rotate may put another id where found points.
        const int id = *found;
        // The skipped cards stay next.
        std::rotate(now, found, found + 1);
        ++nowSetNode;
        return id;
    }
    // A card that was dealt before may come again.
    found = std::find_if(userCardSet.begin(), now, isAllowed);
    // This fallback leaves the deck and the index as they are. 0 means that the deck is empty or
    // that exceptIds rules out all of it.
    return found == now ? 0 : *found;
}

}  // namespace duskvale
