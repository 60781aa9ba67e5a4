#include "game/ui/Shortage.h"

#include "game/data/config/GoodsManager.h"
#include "game/data/stores/UserGoodsData.h"

namespace duskvale {

std::string Shortage(int goodsId, int owned, int need) {
    if (owned >= need) return "";
    const GoodsCfg* goods = GoodsManager::GetGameGoods(goodsId);
    if (!goods) return "物品数量不足";
    const std::string source = goods->source.empty() ? "" : "，来源：" + goods->source;
    return goods->goodsName + "还差" + std::to_string(need - owned) + source;
}

std::string Shortage(const UpgradeCostManager::Cost& cost) {
    for (const auto& [goodsId, need] : cost) {
        const std::string lack = Shortage(goodsId, UserGoodsData::GetGoodsNum(goodsId), need);
        if (!lack.empty()) return lack;
    }
    return "";
}

}  // namespace duskvale
