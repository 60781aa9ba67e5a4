#pragma once
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"

namespace duskvale {

struct CardLevelsChanged {
    static constexpr const char* Name = "cardStateChange";
};

// Cards that the player has got for the first time.
struct CardsUnlocked {
    static constexpr const char* Name = "cardUnlock";
    std::vector<int> ids;
};

// The upgrade level of every card that the player owns.
class UserCardsData : public PlayerStore<UserCardsData> {
  public:
    // 0 for a card that is not owned.
    static int GetUserCardLv(int cardId);
    // In the order in which the cards came.
    static std::vector<int> GetAllUserCardIds();

    static void UpdateAll(OrderedMap<int, int> levels, int version);
    // Pairs of card id and level. A level never falls.
    static void Update(const std::vector<std::vector<int>>& changes, int version);

    void Members(engine::JsonMembers& json) override;

  private:
    OrderedMap<int, int> _cardLv;
};

}  // namespace duskvale
