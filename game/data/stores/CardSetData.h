#pragma once
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/CardSetNode.h"

namespace duskvale {

struct CardSetsChanged {
    static constexpr const char* Name = "RefreshCardGroupData";
};

// The player's decks.
class CardSetData : public PlayerStore<CardSetData> {
  public:
    using Deck = std::shared_ptr<CardSetNode>;
    // By id, in the order in which they came. An editor works on a copy: these are what the server has accepted.
    OrderedMap<int, Deck> allSet;

    // Null when there is none.
    static Deck GetCardSet(int id);
    // The deck in use, else the one with the smallest id; null without decks.
    static Deck GetNowUse();
    int GetIndex() const { return static_cast<int>(allSet.size()); }

    static void UpdateAll(const std::vector<CardSetNode>& decks, int version);
    static void Update(const std::vector<CardSetNode>& decks, int version);
    // Takes another deck into use. The event carries it as Deck, null for an unknown id.
    static void ChangeCardSet(int id);

    void Members(engine::JsonMembers& json) override;
};

struct CardSetSelected {
    static constexpr const char* Name = "CardGroupSelectChange";
    CardSetData::Deck deck;
};

}  // namespace duskvale
