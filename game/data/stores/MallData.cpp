#include "game/data/stores/MallData.h"

#include "game/data/config/CfgManager.h"
#include "game/data/stores/UserInfoData.h"

namespace duskvale {

void MallData::UpdateMallGoods(std::vector<MallGoodVo> goods, int version) {
    MallData& store = Loaded();
    const MallLvCfg* level = CfgManager::GetMallLvCfg(UserInfoData::Instance ? UserInfoData::Instance->mallLv : 0);
    store.mallGoods.clear();
    for (MallGoodVo& offer : goods) {
        if (offer.deliveryType == static_cast<int>(DeliveryType::FreeGift) && level) offer.items = level->rewards;
        const int id = offer.id;
        store.mallGoods.insert_or_assign(id, std::move(offer));
    }
    store.Changed<MallChanged>(version);
}

void MallData::UpdateUserMall(MallType shop, const std::vector<UserMallVo>& purchases) {
    EM::Send(MallPurchased{shop, purchases});
    EM::Send(MallChanged{});
}

void MallData::UpdateMtime(long long unixSeconds) {
    MallData& store = Loaded();
    store.refreshTime = unixSeconds;
    store.Save();
}

void MallData::Members(engine::JsonMembers& json) {
    json("mallGoods", mallGoods);
    json("version", version);
    json("refreshTime", refreshTime);
}

}  // namespace duskvale
