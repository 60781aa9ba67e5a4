#include "game/ui/mall/PriceShops.h"

#include <cstdio>

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/UIButton.h"
#include "game/ui/RewardItem.h"
#include "game/ui/mall/Purchases.h"

namespace duskvale {
namespace {

constexpr float soldOutAlpha = 0.5f;

std::string LimitText(const MallOffer& offer) {
    static constexpr const char* periods[] = {"", "每日", "每周", "每月", ""};
    const int type = offer.good.limitsType;
    if (type < 1 || type > 4) return "";
    const char* color = offer.bought < offer.good.limitsNum ? "#ffffff" : "#FF0000";
    return std::string(periods[type]) + "限购<color=" + color + ">" + std::to_string(offer.bought) + "/" +
           std::to_string(offer.good.limitsNum) + "</color>次";
}

std::string TipText(int deliveryType) {
    if (deliveryType == static_cast<int>(DeliveryType::AtOnce)) return "礼包内容：";
    if (deliveryType == static_cast<int>(DeliveryType::Daily)) return "连续30日每日通过邮件领取：";
    if (deliveryType == static_cast<int>(DeliveryType::SupplyPass)) return "开启本月的高级补给，并立即获得：";
    engine::Log::Warning("未知的领取方式：" + std::to_string(deliveryType));
    return "";
}

}  // namespace

// ---- Diamonds ------------------------------------------------------------------------------------------------------

void PurchaseDiamondItem::Describe(engine::Fields& fields) {
    fields("icon", icon)("purchaseIcon", purchaseIcon)("name", name)("price", price)("plus", plus);
    fields("plusBox", plusBox)("btnPurchase", btnPurchase);
}

void PurchaseDiamondItem::OnLoaded() {
    btnPurchase->SetClick([this] { Purchases::Buy(*_data.As<MallOffer>()); });
}

void PurchaseDiamondItem::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto& offer = *data.As<MallOffer>();
    const auto& items = offer.good.items;
    const int bonus = items.size() > 1 ? items[1].num : 0;
    icon->sprite = RM::GetSprite(offer.good.res);
    name->SetText("幻石X" + std::to_string(items.front().num));
    plusBox->SetActive(bonus > 0);
    plus->SetText("+" + std::to_string(bonus));
    Purchases::ShowPrice(*purchaseIcon, *price, offer.good, offer.price);
    btnPurchase->DisableFor(offer.Refusal());
    object().SetAlpha(offer.IsSoldOut() ? soldOutAlpha : 1);
}

// ---- Packages ------------------------------------------------------------------------------------------------------

void PurchasePackageItem::Describe(engine::Fields& fields) {
    fields("bg", bg)("icon", icon)("purchaseIcon", purchaseIcon)("titleText", titleText)("limitText", limitText);
    fields("priceText", priceText)("saleText", saleText)("tipText", tipText)("nameBox", nameBox)("saleBox", saleBox);
    fields("itemListBox", itemListBox)("btnPurchase", btnPurchase);
}

void PurchasePackageItem::OnLoaded() {
    btnPurchase->SetClick([this] { Purchases::Buy(*_data.As<MallOffer>()); });
}

void PurchasePackageItem::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    const auto& offer = *data.As<MallOffer>();
    const MallGoodVo& good = offer.good;
    const bool isDaily = good.deliveryType == static_cast<int>(DeliveryType::Daily);
    bg->sprite = RM::GetSprite(isDaily ? "shangcheng_libao_bg2" : "shangcheng_libao_bg1");
    icon->sprite = RM::GetSprite(good.res.empty() ? "shangcheng_libao_yueka" : good.res);
    nameBox->SetActive(!good.title.empty());
    titleText->SetText(good.title);
    limitText->SetText(LimitText(offer));
    tipText->SetText(TipText(good.deliveryType));
    Purchases::ShowPrice(*purchaseIcon, *priceText, good, offer.price);

    const float discount = good.GetDiscount();
    saleBox->SetActive(discount > 0 && discount < 1);
    char sale[16];
    std::snprintf(sale, sizeof sale, "%.1f折", static_cast<double>(discount) * 10);
    saleText->SetText(sale);
    RewardItem::FillRow(*itemListBox, good.items);
    btnPurchase->DisableFor(offer.Refusal());
    object().SetAlpha(offer.IsSoldOut() ? soldOutAlpha : 1);
}

}  // namespace duskvale
