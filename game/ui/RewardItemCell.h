#pragma once
#include "game/framework/widget/IScrollCell.h"

namespace duskvale {

class RewardItem;

// The cell of a long list of goods; its entries are GameGoods.
class RewardItemCell : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;

  private:
    engine::Ref<RewardItem> item;
};

}  // namespace duskvale
