#include "game/ui/RewardItemCell.h"

#include "engine/scene/Object.h"
#include "game/ui/RewardItem.h"

namespace duskvale {

void RewardItemCell::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    if (!item) item = object().Get<RewardItem>();
    if (const auto* goods = data.As<GameGoods>()) item->SetData(*goods);
}

}  // namespace duskvale
