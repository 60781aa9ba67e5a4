#include "game/ui/ads/AdManager.h"

#include <algorithm>
#include <stdexcept>

#include "game/data/config/GoodsManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/RewardItem.h"

namespace duskvale {
namespace {

AdData About(int goodsId) {
    AdData data;
    const GoodsCfg* cfg = GoodsManager::GetGameGoods(goodsId);
    if (!cfg) return data;
    data.res = cfg->res;
    data.title = cfg->goodsName;
    data.border = RewardItem::BorderSprite(GameGoods::Create(*cfg, -1));
    return data;
}

AdData HunHuo(const DuskvaleGameConfig& config) {
    AdData data = About(GoodsManager::HunHuo);
    data.reward = AdRewardType::HunHuo;
    data.num = HunHuoManager::count;
    data.max = HunHuoManager::max;
    data.views = std::max(0, config.hunhuoFreeCount - HunHuoManager::freeCountUsed);
    data.cd = config.hunHuoAdCd;
    if (UserLocalData::ins) data.lastTime = UserLocalData::ins->lastAdTimeHunHuo;
    data.description =
        "进入各模式所需要的道具，每" + std::to_string(config.hunHuoInterval / 60) + "分钟恢复1点" + data.title + "。";
    return data;
}

AdData ZuanShi(const DuskvaleGameConfig& config) {
    AdData data = About(GoodsManager::Diamond);
    data.reward = AdRewardType::ZuanShi;
    data.num = UserGoodsData::GetGoodsNum(GoodsManager::Diamond);
    // Another device may have shown some, and the server may not know of the last ones here.
    const int watched = std::max(HunHuoManager::diamondAds, UserLocalData::AdsToday(AdType::ZuanShi));
    data.views = std::max(0, config.adLimit - watched);
    data.cd = config.zuanshiAdCd;
    if (UserLocalData::ins) data.lastTime = UserLocalData::ins->lastAdTimeZuanShi;
    const int each = UserInfoData::Instance ? UserInfoData::Instance->diamond : 0;
    data.description = "可在商城购买物品（商城等级可以提升奖励数量），本次观看可获得" + std::to_string(each) + "个" +
                       data.title + "。";
    return data;
}

}  // namespace

std::int64_t AdData::Wait() const {
    const std::int64_t now = TimeUtil::GetNowTime();
    // A clock that was set back lets nobody wait for long.
    return lastTime > now ? 0 : std::max<std::int64_t>(0, lastTime + std::int64_t{cd} * 1000 - now);
}

const char* AdData::Refusal() const {
    if (views <= 0) return "免费次数不足";
    return Wait() > 0 ? "冷却中，请稍候" : "";
}

AdData AdManager::GetAdData(AdType type) {
    const DuskvaleGameConfig config = DuskvaleGameConfig::Now ? *DuskvaleGameConfig::Now : DuskvaleGameConfig();
    if (type == AdType::HunHuo) return HunHuo(config);
    if (type == AdType::ZuanShi) return ZuanShi(config);
    throw std::invalid_argument("type");
}

}  // namespace duskvale
