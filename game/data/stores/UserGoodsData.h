#pragma once
#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"

namespace duskvale {

struct GoodsChanged {
    static constexpr const char* Name = "userGoodsChange";
};

// How many of each goods the player owns: currencies, materials, fragments ...
class UserGoodsData : public PlayerStore<UserGoodsData> {
  public:
    OrderedMap<int, int> allGoods;

    static int GetGoodsNum(int goodsId);
    // Whether the player has all of that, goods id to count.
    static bool CanPay(const OrderedMap<int, int>& price);

    static void UpdateAll(OrderedMap<int, int> goods, int version);
    // New totals, not amounts to add.
    static void GoodsChange(const OrderedMap<int, int>& goods, int version);

    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
