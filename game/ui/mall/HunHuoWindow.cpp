#include "game/ui/mall/HunHuoWindow.h"

#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "game/data/config/CfgManager.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/net/SendEventLogic.h"
#include "game/net/ads/AdOffer.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/mall/Purchases.h"

namespace duskvale {
namespace {

std::string RecoverText() {
    if (HunHuoManager::count >= HunHuoManager::max) return "已满";
    const std::int64_t next = HunHuoManager::prvTime + std::int64_t{DuskvaleGameConfig::Now->hunHuoInterval} * 1000;
    const std::int64_t left = next - TimeUtil::GetNowTime();
    return left > 0 ? TimeUtil::FormatTime(left) : "--:--";
}

}  // namespace

void HunHuoWindow::Describe(engine::Fields& fields) {
    fields("icon", icon)("border", border)("heading", heading)("description", description)("count", count);
    fields("recover", recover)("freeText", freeText)("freeCount", freeCount)("cooldown", cooldown);
    fields("buyCount", buyCount)("price", price)("priceIcon", priceIcon);
    fields("closeBtn", closeBtn)("freeBtn", freeBtn)("buyBtn", buyBtn);
}

void HunHuoWindow::OnCreated() {
    CloseWith(*closeBtn, *this);
    freeBtn->SetClick([this] { WatchAd(); });
    buyBtn->SetClick([] { Purchases::Buy(DuskvaleGameConfig::Now->hunhuoMallId); });
}

void HunHuoWindow::OnOpen() {
    AdOffer::Prepare();
    Listen<StaminaChanged>([this] {
        Refresh();
        ShowOffer();
    });
    Listen<GoodsChanged>([this] { ShowOffer(); });
    Refresh();
    ShowOffer();
    // A new day may have begun.
    SendEventLogic::Ask(Requests::GetHunHuo{});
}

void HunHuoWindow::Refresh() {
    adData = AdManager::GetAdData(AdType::HunHuo);
    heading->SetText(adData.title);
    description->SetText(adData.description);
    icon->sprite = RM::GetSprite(adData.res);
    border->sprite = RM::GetSprite(adData.border);
    count->SetText(std::to_string(adData.num) + "/" + std::to_string(adData.max));
    freeText->SetText("免费(剩余<color=#ff0>" + std::to_string(adData.views) + "</color>)");
    freeCount->SetText("+" + std::to_string(DuskvaleGameConfig::Now->hunHuoAdRewardCount));
    freeBtn->DisableFor(adData.Refusal());
    OnFrame(0);
}

void HunHuoWindow::ShowOffer() {
    const MallGoodVo* offer = CfgManager::GetMallGoodCfg(DuskvaleGameConfig::Now->hunhuoMallId);
    buyBtn->object().SetActive(offer && !offer->items.empty());
    if (!buyBtn->object().activeSelf()) return engine::Log::Error("找不到对应的商品配置");
    buyCount->SetText("+" + std::to_string(offer->items.front().num));
    Purchases::ShowPrice(*priceIcon, *price, *offer, offer->GetNowPrice());
    buyBtn->DisableFor(MallOffer{*offer, offer->GetNowPrice(), HunHuoManager::bought}.Refusal());
}

void HunHuoWindow::OnFrame(float) {
    if (!isOpen) return;
    recover->SetText(RecoverText());
    const std::int64_t wait = adData.Wait();
    cooldown->SetText(wait > 0 ? TimeUtil::FormatTime(wait) : "");
    if (freeBtn->Disable() && adData.MayWatch()) freeBtn->Disable(false);
}

void HunHuoWindow::WatchAd() {
    AdOffer::Watch(AdRewardType::HunHuo, {this, [this] {
                                              if (isOpen) Refresh();
                                          }});
}

}  // namespace duskvale
