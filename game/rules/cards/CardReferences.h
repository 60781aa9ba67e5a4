#pragma once
#include <map>

#include "engine/base/Json.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// While one lives, every card that JSON speaks of is only its number in the run, 0 for none, and stands here once as a
// whole: cards may know each other, and those that several know stay one.
class CardReferences {
  public:
    explicit CardReferences(engine::Json cards = engine::Json::object());
    ~CardReferences();
    CardReferences(const CardReferences&) = delete;
    CardReferences& operator=(const CardReferences&) = delete;

    static CardReferences* Now();

    // A card without a number gets one below 0.
    int Write(BaseData* card);
    // The same card for the same number.
    CardPtr Read(const engine::Json& number);

    // Each by its number.
    engine::Json cards;

  private:
    int FreeNumber() const;

    std::map<int, CardPtr> known;
    CardReferences* outer;
};

}  // namespace duskvale
