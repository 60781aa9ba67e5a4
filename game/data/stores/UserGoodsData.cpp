#include "game/data/stores/UserGoodsData.h"

namespace duskvale {

int UserGoodsData::GetGoodsNum(int goodsId) {
    const int* count = Instance ? Instance->allGoods.Get(goodsId) : nullptr;
    return count ? *count : 0;
}

bool UserGoodsData::CanPay(const OrderedMap<int, int>& price) {
    return std::all_of(price.begin(), price.end(),
                       [](const auto& item) { return GetGoodsNum(item.first) >= item.second; });
}

void UserGoodsData::UpdateAll(OrderedMap<int, int> goods, int version) {
    UserGoodsData& store = Loaded();
    store.allGoods = std::move(goods);
    store.Changed<GoodsChanged>(version);
}

void UserGoodsData::GoodsChange(const OrderedMap<int, int>& goods, int version) {
    UserGoodsData& store = Loaded();
    for (const auto& [id, count] : goods) store.allGoods[id] = count;
    store.Changed<GoodsChanged>(version);
}

void UserGoodsData::Members(engine::JsonMembers& json) {
    json("allGoods", allGoods);
    json("version", version);
}

}  // namespace duskvale
