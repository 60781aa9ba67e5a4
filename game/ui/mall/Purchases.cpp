#include "game/ui/mall/Purchases.h"

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/GoodsImage.h"

namespace duskvale {
namespace {

bool IsForMoney(const MallGoodVo& good, int price) {
    return price > 0 && good.goodId == GoodsManager::RMB;
}

// "花费64幻石购买石锤碎片×5？"
std::string Question(const MallOffer& offer) {
    const GoodsCfg* money = GoodsManager::GetGameGoods(offer.good.goodId);
    std::string bought = offer.good.title;
    // How much a reward group gives is said in the title alone.
    if (offer.good.items.size() == 1 && offer.good.items.front().type != RewardType::Group) {
        const GameGoods goods = GameGoods::Create(offer.good.items.front());
        bought = goods.name + "×" + std::to_string(goods.count);
    }
    return "花费" + std::to_string(offer.price) + (money ? money->goodsName : "") + "购买" + bought + "？";
}

void Ask(const std::string& question, int id, bool isLast) {
    Confirm::Open(
        question,
        [id, isLast](bool isOk) {
            if (!isOk) return;
            if (isLast && UserLocalData::ins) {
                UserLocalData::ins->mysteryItemBuyConfirmTip = false;
                UserLocalData::ins->Save();
            }
            SendEventLogic::Ask(Requests::BuyGoods{id});
        },
        true);
}

}  // namespace

void Purchases::Buy(int mallGoodsId) {
    const MallGoodVo* good = CfgManager::GetMallGoodCfg(mallGoodsId);
    if (good) Buy(MallOffer{*good, good->GetNowPrice()});
}

void Purchases::Buy(const MallOffer& offer) {
    const int id = offer.good.id;
    if (IsForMoney(offer.good, offer.price))
        return Ask("这里没有付费功能。标价" + std::to_string(offer.price) + "元的“" + offer.good.title +
                       "”直接送给您，不会产生任何费用。",
                   id, false);
    if (!CanPay(offer.good, offer.price)) return GameTips::Open("您的货币不足");
    const bool isAsking = UserLocalData::ins && UserLocalData::ins->mysteryItemBuyConfirmTip;
    if (isAsking && !offer.IsFree()) return Ask(Question(offer), id, true);
    SendEventLogic::Ask(Requests::BuyGoods{id});
}

void Purchases::BuyGoodsResult(const NetEventData& event) {
    const auto id = PayloadOf<int>(event);
    const MallGoodVo* good = id ? CfgManager::GetMallGoodCfg(*id) : nullptr;
    // All else shows what it has brought.
    if (good && good->deliveryType == static_cast<int>(DeliveryType::Daily)) GameTips::Open("每日一份，请到邮件里领取");
}

std::vector<MallOffer> Purchases::Offers(const std::vector<UserMallVo>& list) {
    std::vector<MallOffer> offers;
    if (!MallData::ins) return offers;
    for (const UserMallVo& entry : list) {
        const auto good = MallData::ins->mallGoods.find(entry.id);
        if (good != MallData::ins->mallGoods.end() && !good->second.items.empty())
            offers.push_back({good->second, entry.price, entry.bought});
    }
    return offers;
}

bool Purchases::CanPay(const MallGoodVo& good, int price) {
    return IsForMoney(good, price) || UserGoodsData::GetGoodsNum(good.goodId) >= price;
}

void Purchases::ShowPrice(engine::Image& icon, engine::Text& text, const MallGoodVo& good, int price) {
    const bool hasIcon = price > 0 && !IsForMoney(good, price) && ShowGoods(icon, good.goodId);
    icon.object().SetActive(hasIcon);
    text.SetText(price <= 0 ? "免费" : hasIcon ? Tools::GetNumStr(price) : "¥ " + std::to_string(price));
    text.color = CanPay(good, price) ? engine::Color{} : engine::Color{1, 0.5f, 0.44f, 1};
    // In the middle, where no icon stands beside it.
    const float aside = hasIcon ? icon.object().size().x / 2 : 0;
    text.object().SetAnchoredPosition({aside, text.object().anchoredPosition().y});
}

bool Purchases::CheckMysteryRedPoint() {
    if (!UserLocalData::ins) return false;
    UserLocalData& local = *UserLocalData::ins;
    const DateTime today = TimeUtil::DateOf(TimeUtil::Now());
    if (local.lastDailyGiftDate != today) {
        local.lastDailyGiftDate = today;
        local.hasNewDailyGift = true;
        local.Save();
    }
    return local.hasNewDailyGift;
}

void Purchases::SetDailyGift(bool isThere) {
    if (!UserLocalData::ins) return;
    UserLocalData::ins->hasNewDailyGift = isThere;
    UserLocalData::ins->Save();
    EM::Send(DailyGiftChanged{});
}

}  // namespace duskvale
