#pragma once
#include <vector>

#include "game/framework/widget/IScrollCell.h"
#include "game/ui/decks/UpgradeItem.h"

namespace duskvale {

// A page of the collection: three cards in a row, and as many rows as there is room for.
class CardGroupPage : public IScrollCell {
  public:
    static constexpr int columns = 3;
    static constexpr float width = 550, cardWidth = 170, cardHeight = 234;
    using Cards = std::vector<DeckCard>;  // what a page shows

    static engine::Object* Make();
    void RefreshData(const ScrollData& data, int index) override;

  private:
    bool AddItem();

    std::vector<UpgradeItem*> items;  // live as long as this
};

}  // namespace duskvale
