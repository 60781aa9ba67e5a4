#include "game/data/config/GoodsManager.h"

#include "game/data/config/CardTables.h"
#include "game/data/config/FromBundle.h"

namespace duskvale {
namespace {

FromBundle<OrderedMap<int, GoodsCfg>> _allGoodsCfg("goods");

int IdOf(GoodsType type, int subType) {
    const GoodsCfg* goods = GoodsManager::GetByTypeAndSubType(type, subType);
    return goods ? goods->id : 0;
}

}  // namespace

const OrderedMap<int, GoodsCfg>& GoodsManager::InitGoodsCfg() {
    return _allGoodsCfg.Get();
}

const GoodsCfg* GoodsManager::GetGameGoods(int goodsId) {
    return InitGoodsCfg().Get(goodsId);
}

std::vector<const GoodsCfg*> GoodsManager::GetAllByType(GoodsType type) {
    std::vector<const GoodsCfg*> found;
    for (const auto& [id, goods] : InitGoodsCfg()) {
        if (goods.goodsType == type) found.push_back(&goods);
    }
    return found;
}

const GoodsCfg* GoodsManager::GetByTypeAndSubType(GoodsType type, int subType) {
    for (const auto& [id, goods] : InitGoodsCfg()) {
        if (goods.goodsType == type && goods.subType == subType) return &goods;
    }
    return nullptr;
}

int GoodsManager::GetGoodsLv(int goodsId) {
    const GoodsCfg* goods = GetGameGoods(goodsId);
    if (!goods) return 0;
    switch (goods->goodsType) {
        case GoodsType::Stamina:
        case GoodsType::UpgradeMaterial:
            return 2;
        case GoodsType::CardFragment:
            return CardTables::GetCard(goods->subType).GetCardQuality();
        case GoodsType::Currency: {
            constexpr int grades[] = {3, 1, 5, 5};
            return goods->subType >= 0 && goods->subType < 4 ? grades[goods->subType] : 0;
        }
        case GoodsType::RoleFragment:
            return 5;
        default:
            return 0;
    }
}

int GoodsManager::YiJieKa() {
    return IdOf(GoodsType::Currency, 0);
}
int GoodsManager::RoleExp() {
    return IdOf(GoodsType::UpgradeMaterial, 0);
}
int GoodsManager::Food() {
    return IdOf(GoodsType::UpgradeMaterial, 2);
}
int GoodsManager::Prop() {
    return IdOf(GoodsType::UpgradeMaterial, 3);
}
int GoodsManager::Equip() {
    return IdOf(GoodsType::UpgradeMaterial, 4);
}
int GoodsManager::Magic() {
    return IdOf(GoodsType::UpgradeMaterial, 5);
}

}  // namespace duskvale
