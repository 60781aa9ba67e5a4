#pragma once
#include <string>
#include <vector>

#include "game/framework/widget/IScrollCell.h"

namespace duskvale {

// A cell of a Scroll that is a page by itself: a grid of equal items, as many as fit. A screen's page draws its entry
// on them: after Page::RefreshData, GetItems() has them row by row.
class Page : public IScrollCell {
  public:
    std::string item;       // their template
    int row = 0, cols = 0;  // 0: as many as fit
    float startX = 0, startY = 0, spaceX = 0, spaceY = 0;
    engine::Vec2 scale{1, 1};  // of the items

    void RefreshData(const ScrollData& data, int index) override;
    // Makes the items, anew only with `isForce`.
    void Init(bool isForce);
    const std::vector<engine::Object*>& GetItems() const { return cells; }

    void Describe(engine::Fields& fields) override;

  private:
    std::vector<engine::Object*> cells;
    bool inited = false;
};

}  // namespace duskvale
