#include "game/ui/mall/MysteryShop.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/UIButton.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/GoodsImage.h"
#include "game/ui/ItemTips.h"
#include "game/ui/RewardItem.h"
#include "game/ui/Shortage.h"

namespace duskvale {

// ---- One offer -----------------------------------------------------------------------------------------------------

void PurchaseMysteryItem::Describe(engine::Fields& fields) {
    fields("bg", bg)("icon", icon)("purchaseIcon", purchaseIcon)("fragment", fragment)("sales", sales);
    fields("soldOut", soldOut)("title", title)("num", num)("limit", limit)("purchaseCost", purchaseCost);
    fields("btnPurchase", btnPurchase);
}

void PurchaseMysteryItem::OnLoaded() {
    btnPurchase->SetClick([this] { Purchases::Buy(offer); });
    Extends::AddClick(
        object(), [this] { ItemTips::Open(GameGoods::Create(offer.good.items.front())); }, false);
}

void PurchaseMysteryItem::SetData(MallOffer newOffer) {
    offer = std::move(newOffer);
    const MallGoodVo& good = offer.good;
    const GameGoods goods = GameGoods::Create(good.items.front());
    bg->sprite = RM::GetSprite(RewardItem::BorderSprite(goods));
    icon->sprite = RM::GetSprite(good.res.empty() ? goods.res : good.res);
    title->SetText(good.title);
    num->SetText(good.res.empty() ? "×" + std::to_string(goods.count) : "");
    limit->SetText(std::to_string(offer.bought) + "/" + std::to_string(good.limitsNum));
    fragment->SetActive(goods.type == GoodsType::CardFragment || goods.type == GoodsType::RoleFragment);
    sales->SetActive(offer.price != good.price);
    soldOut->SetActive(offer.IsSoldOut());
    btnPurchase->DisableFor(offer.Refusal());
    btnPurchase->SetNew(offer.IsFree() && !offer.IsSoldOut());
    RefreshPrice();
}

void PurchaseMysteryItem::RefreshPrice() {
    Purchases::ShowPrice(*purchaseIcon, *purchaseCost, offer.good, offer.price);
}

// ---- The shop ------------------------------------------------------------------------------------------------------

void MysteryShop::Describe(engine::Fields& fields) {
    fields("itemBox", itemBox)("btnRefresh", btnRefresh)("textRefreshCost", textRefreshCost);
    fields("textRefreshTime", textRefreshTime)("refreshIcon", refreshIcon);
    fields("textMaterialOrange", textMaterialOrange)("textMaterialPurple", textMaterialPurple);
    fields("textMaterialGreen", textMaterialGreen)("textMaterialBlue", textMaterialBlue);
}

void MysteryShop::OnCreate() {
    btnRefresh->clickIntervalMs = 600;  // each costs, and its offers want to be seen
    btnRefresh->SetClick(
        [] { SendEventLogic::Ask(Requests::RefreshMall{MallData::ins ? MallData::ins->version : 0}); });
}

void MysteryShop::SetData(const std::vector<MallOffer>& offers) {
    constexpr std::size_t most = 9;
    btnRefresh->Rest();
    for (const auto& item : items) item->object().SetActive(false);
    for (std::size_t i = 0; i < std::min(offers.size(), most); ++i) {
        if (i == items.size()) {
            auto* made = RM::GetPrefab<PurchaseMysteryItem>("purchaseMysteryItem");
            if (!made) return;
            Extends::SetParentInSpriteGroup(made->object(), *itemBox);
            items.push_back(made);
        }
        items[i]->object().SetActive(true);
        items[i]->SetData(offers[i]);
    }
    Purchases::SetDailyGift(std::any_of(offers.begin(), offers.end(),
                                        [](const MallOffer& offer) { return offer.IsFree() && !offer.IsSoldOut(); }));
}

void MysteryShop::RefreshGoods() {
    const auto show = [](engine::Text& text, int goods) {
        text.SetText(Tools::GetNumStr(UserGoodsData::GetGoodsNum(goods)));
    };
    show(*textMaterialOrange, GoodsManager::Prop());
    show(*textMaterialPurple, GoodsManager::Equip());
    show(*textMaterialGreen, GoodsManager::Food());
    show(*textMaterialBlue, GoodsManager::Magic());
    for (const auto& item : items)
        if (item->object().activeSelf()) item->RefreshPrice();
    const auto& config = DuskvaleGameConfig::Now;
    if (!config) return;
    ShowGoods(*refreshIcon, config->mallRefreshCostGoodId);
    textRefreshCost->SetText(std::to_string(config->mallRefreshCost));
    btnRefresh->DisableFor(Shortage(config->mallRefreshCostGoodId,
                                    UserGoodsData::GetGoodsNum(config->mallRefreshCostGoodId),
                                    config->mallRefreshCost));
}

void MysteryShop::OnFrame(float) {
    constexpr std::int64_t patienceMs = 2000, pauseS = 10;
    if (!MallData::ins || MallData::ins->refreshTime == 0) return;
    const std::int64_t left = MallData::ins->refreshTime * 1000 - TimeUtil::GetNowTime();
    if (left > -patienceMs) {
        textRefreshTime->SetText(TimeUtil::FormatTime(std::max<std::int64_t>(left, 0)));
        return;
    }
    const double now = engine::Engine::Get().time();
    if (now - sendTime < pauseS) return;
    sendTime = now;
    getData();
}

}  // namespace duskvale
