/*
 * Replaces cards in JSON by numbers and keeps each whole card once, so that cards may refer to
 * each other in circles. Scopes nest through a global pointer to the innermost one and must end in
 * reverse order of their making.
 */
#include "game/rules/cards/CardReferences.h"

#include <algorithm>
#include <string>
#include <utility>

#include "game/rules/cards/BaseData.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
namespace {

CardReferences* now = nullptr;

}  // namespace

CardReferences::CardReferences(engine::Json cards) : cards(std::move(cards)), outer(std::exchange(now, this)) {}

CardReferences::~CardReferences() {
    now = outer;
}

CardReferences* CardReferences::Now() {
    return now;
}

int CardReferences::FreeNumber() const {
    // Starts near the first free number: with 3 cards stored it tries -3, then -4. Live cards are
    // checked too, as they may not be written yet.
    int number = -std::max(1, static_cast<int>(cards.size()));
    const auto isTaken = [this](int taken) {
        return cards.contains(std::to_string(taken)) || (BaseMapData::Instance && Run().GetCardByDataId(taken));
    };
    while (isTaken(number)) --number;
    return number;
}

int CardReferences::Write(BaseData* card) {
    if (!card) return 0;
    if (card->dataId == 0) card->dataId = FreeNumber();
    const std::string key = std::to_string(card->dataId);
    if (!cards.contains(key)) {
        cards[key] = engine::Json::object();  // already there for those that it speaks of
        engine::Json whole = engine::ToJson(*card);
        cards[key] = std::move(whole);
    }
    return card->dataId;
}

CardPtr CardReferences::Read(const engine::Json& number) {
    if (!number.is_number_integer() || number == 0) return nullptr;
    const int id = engine::FromJson<int>(number);
    if (const auto found = known.find(id); found != known.end()) return found->second;
    const auto whole = cards.find(std::to_string(id));
    if (whole == cards.end()) return nullptr;
    // Entered in known before its members are read, so a card that refers back to this one gets
    // the same object instead of recursing without end.
    const CardPtr card = known[id] = BaseData::MakeFor(*whole);
    if (card) engine::FromJson(*whole, *card);
    return card;
}

}  // namespace duskvale
