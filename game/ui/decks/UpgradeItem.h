#pragma once
#include <memory>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/board/describe/LvText.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class UIButton;

// A card that the player may collect, and whether it is in the deck that is being edited.
struct UpgradeItemData {
    NormalCardPtr cardData;
    bool isEquip = false;
};
using DeckCard = std::shared_ptr<UpgradeItemData>;

// The player puts a card into the deck that is being edited.
struct DeckCardAdded {
    static constexpr const char* Name = "EquipCard";
    DeckCard card;
};

struct DeckCardRemoved {
    static constexpr const char* Name = "UnloadCard";
    DeckCard card;
};

// A card of the deck editor: in the collection, in the deck, or large in its own window. A tap shows it from near, a
// long press moves it between collection and deck.
class UpgradeItem : public engine::Component {
  public:
    enum Kind { Collection, Deck, Large };

    // From the pool, and back to it.
    static UpgradeItem* Take(engine::Object& parent, const DeckCard& card, Kind kind);
    void Back();

    void SetData(const DeckCard& card, Kind kind);
    const DeckCard& card() const { return card_; }
    // The player can pay its next level.
    bool CanUpgrade() const;
    // A copy of the card flies to its new place.
    void DoEffect(bool isAdded);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void OnLongTouch();
    void DoAddEffect(int order) const;
    void SetLv(int level);

    DeckCard card_;
    Kind kind_ = Collection;
    bool isEffectCompleted = true;  // its copy has landed

    engine::Ref<engine::Text> title, cardVal;
    engine::Ref<LvText> lvText;
    engine::Ref<engine::Image> image, border, cardValBg, quality;
    engine::Ref<engine::Object> redPoint, unlock, keHeCheng, equipState, progress;
    engine::Ref<UIButton> button;
};

}  // namespace duskvale
