#include "game/ui/summon/ChouKaBuy.h"

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/mall/PurchaseWindow.h"

namespace duskvale {
namespace {

constexpr engine::Color plainPrice{0.16f, 0.6f, 0.8f, 1}, reducedPrice{0.88f, 0.75f, 0.16f, 1};

void Buy(int offerId) {
    const MallGoodVo* offer = CfgManager::GetMallGoodCfg(offerId);
    if (!offer) return;
    if (UserGoodsData::GetGoodsNum(GoodsManager::Diamond) < offer->GetNowPrice())
        return PurchaseWindow::Open(PurchaseShopType::Diamond);
    SendEventLogic::Ask(Requests::BuyGoods{offerId});
}

void Show(int offerId, engine::Text& count, DiamondCost& cost) {
    const MallGoodVo* offer = CfgManager::GetMallGoodCfg(offerId);
    if (!offer || offer->items.empty()) return;
    count.SetText("*" + std::to_string(offer->items.front().num));
    cost.SetPrices(offer->price, offer->promotion);
}

}  // namespace

void DiamondCost::Describe(engine::Fields& fields) {
    fields("originPrice", originPrice)("nowPrice", nowPrice)("delImg", delImg);
}

void DiamondCost::SetPrices(int o, int n) {
    constexpr float strikeHeight = 4;
    const bool isReduced = n >= 0 && n != o;
    originPrice->SetText("*" + std::to_string(isReduced ? n : o));
    originPrice->color = isReduced ? reducedPrice : plainPrice;
    nowPrice->object().SetActive(isReduced);
    if (!isReduced) return;
    nowPrice->SetText("*" + std::to_string(o));
    delImg->SetSize({nowPrice->PreferredWidth(), strikeHeight});
}

void ChouKaBuy::Describe(engine::Fields& fields) {
    fields("buyOneBtn", oneBtn)("buyFiveBtn", fiveBtn)("closeBtn", closeBtn)("oneText", oneText)("fiveText", fiveText);
    fields("oneCost", oneCost)("fiveCost", fiveCost);
}

void ChouKaBuy::OnCreated() {
    oneBtn->SetClick([this] { ClickOne(); });
    fiveBtn->SetClick([this] { ClickFive(); });
    CloseWith(*closeBtn, *this);
}

void ChouKaBuy::OnOpen() {
    Listen<MallChanged>([this] { Refresh(); });
    Refresh();
}

void ChouKaBuy::Refresh() {
    Show(DuskvaleGameConfig::Now->zh1MallId, *oneText, *oneCost);
    Show(DuskvaleGameConfig::Now->zh5MallId, *fiveText, *fiveCost);
}

void ChouKaBuy::ClickOne() {
    Buy(DuskvaleGameConfig::Now->zh1MallId);
}

void ChouKaBuy::ClickFive() {
    Buy(DuskvaleGameConfig::Now->zh5MallId);
}

}  // namespace duskvale
