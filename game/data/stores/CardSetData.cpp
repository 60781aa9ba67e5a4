#include "game/data/stores/CardSetData.h"

namespace duskvale {

CardSetData::Deck CardSetData::GetCardSet(int id) {
    const Deck* deck = Instance ? Instance->allSet.Get(id) : nullptr;
    return deck ? *deck : nullptr;
}

CardSetData::Deck CardSetData::GetNowUse() {
    if (!Instance) return nullptr;
    Deck first;
    for (const auto& [id, deck] : Instance->allSet) {
        if (deck->isUsing == 1) return deck;
        if (!first || deck->id < first->id) first = deck;
    }
    return first;
}

void CardSetData::UpdateAll(const std::vector<CardSetNode>& decks, int version) {
    CardSetData& store = Loaded();
    store.allSet.clear();
    // A whole block may also lower the version.
    store.version = version;
    Update(decks, version);
}

void CardSetData::Update(const std::vector<CardSetNode>& decks, int version) {
    CardSetData& store = Loaded();
    for (const CardSetNode& deck : decks) store.allSet[deck.id] = std::make_shared<CardSetNode>(deck);
    store.Changed<CardSetsChanged>(std::max(store.version, version));
}

void CardSetData::ChangeCardSet(int id) {
    CardSetData& store = Loaded();
    for (auto& [deckId, deck] : store.allSet) {
        deck = std::make_shared<CardSetNode>(*deck);
        deck->isUsing = deckId == id ? 1 : 0;
    }
    store.Save();
    EM::Send(CardSetSelected{GetCardSet(id)});
}

void CardSetData::Members(engine::JsonMembers& json) {
    json("allSet", allSet);
    json("version", version);
}

}  // namespace duskvale
