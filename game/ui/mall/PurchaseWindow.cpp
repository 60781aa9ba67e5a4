#include "game/ui/mall/PurchaseWindow.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/Tabs.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/ItemTips.h"
#include "game/ui/SoulHelp.h"
#include "game/ui/ads/AdWindow.h"
#include "game/ui/mall/MysteryShop.h"
#include "game/ui/mall/Purchases.h"

namespace duskvale {
namespace {

PurchaseShopType currentShopType = PurchaseShopType::Mystery;
const ResetWithPlayer reset(currentShopType);

MallType TypeOf(PurchaseShopType shop) {
    if (shop == PurchaseShopType::Mystery) return MallType::ShenMi;
    return shop == PurchaseShopType::Diamond ? MallType::HuanShi : MallType::LiBao;
}

// What is paid then raises nothing more.
bool IsShopAtItsHeight() {
    const auto& config = DuskvaleGameConfig::Now;
    return config && UserInfoData::Instance->mallLv >= config->mallMaxLevel;
}

std::string GetDescription() {
    const auto& user = UserInfoData::Instance;
    const auto& config = DuskvaleGameConfig::Now;
    if (!user || !config) return "";
    return "<size=36>商城等级说明：</size>\n\n用幻石或异界卡购买商城物品可提高商城等级；\n"
           "商城等级越高(最高<color=#ff0>Lv." +
           std::to_string(config->mallMaxLevel) +
           "</color>)每日免费礼包可获得稀有物品奖励越丰富。\n\n"
           "当前等级(<color=#ff0>Lv." +
           std::to_string(user->mallLv) + "</color>)：<color=#0ff>" +
           (IsShopAtItsHeight() ? "已达到最高等级"
                                : Tools::GetNumStr(user->mallExp) + "/" + Tools::GetNumStr(user->needExp)) +
           "</color>\n\n快拿小本本记好～！！！";
}

void ShowTips(int goodsId) {
    if (const GoodsCfg* goods = GoodsManager::GetGameGoods(goodsId)) ItemTips::Open(GameGoods::Create(*goods, -1));
}

}  // namespace

void PurchaseWindow::Open(PurchaseShopType shop) {
    if (auto* window = UIM::Get<PurchaseWindow>()) return window->Choose(shop);
    currentShopType = shop;
    UIM::Open<PurchaseWindow>();
}

void PurchaseWindow::Describe(engine::Fields& fields) {
    fields("package", toggles[0])("diamond", toggles[1])("mystery", toggles[2]);
    fields("packagePanel", panels[0])("diamondPanel", panels[1])("mysteryPanel", panels[2]);
    fields("mysteryPanel", mysteryShop)("diamondShop", diamondShop)("packageShop", packageShop);
    fields("levelBar", levelBar)("iconInfo", iconInfo)("textLevel", textLevel);
    fields("textPropertyAd", textPropertyAd)("textPropertyDiamond", textPropertyDiamond);
    fields("btnClose", btnClose)("btnLevel", btnLevel)("btnAd", btnAd)("btnDiamond", btnDiamond)("btnWatch", btnWatch)(
        "notice", notice);
    fields("btnDiamondInfo", btnDiamondInfo);
}

void PurchaseWindow::OnCreated() {
    CloseWith(*btnClose, *this);
    btnLevel->SetClick([this] { ExplainLevel(); });
    btnAd->SetClick([] { ShowTips(GoodsManager::YiJieKa()); });
    btnDiamondInfo->SetClick([] { ShowTips(GoodsManager::Diamond); });
    btnDiamond->SetClick([this] { Choose(PurchaseShopType::Diamond); });
    btnWatch->SetClick([] { AdWindow::Open(AdType::ZuanShi); });
    mysteryShop->getData = [this] {
        if (!isUnanswered) GetData();
    };
    OnTab(toggles, [this](std::size_t tab) { Choose(static_cast<PurchaseShopType>(tab)); });
}

void PurchaseWindow::OnOpen() {
    Listen<GoodsChanged>([this] { RefreshHeader(); });
    Listen<UserInfoChanged>([this] { RefreshHeader(); });
    // What a late answer tells of the shop may be over by now.
    Listen<PlayerSynced>([this] { GetData(); });
    Listen<RequestFailed>([this](const RequestFailed& request) {
        // What was bought may be missing here, and no longer be for sale.
        const bool isOurs = request.at == &Requests::GetMallData::at || request.at == &Requests::BuyGoods::at ||
                            request.at == &Requests::RefreshMall::at;
        if (!isOurs) return;
        isUnanswered = true;
        notice->SetText("暂时连不上商城，恢复后会自动显示");
    });
    Listen<DailyGiftChanged>([this] { RefreshRedPoints(); });
    Listen<MallPurchased>([this](const MallPurchased& event) { SetData(event.shop, event.purchases); });
    RefreshHeader();
    RefreshRedPoints();
    soldOutBefore = {};
    Choose(currentShopType);
}

void PurchaseWindow::Choose(PurchaseShopType shop) {
    currentShopType = shop;
    const auto chosen = static_cast<std::size_t>(shop);
    for (std::size_t i = 0; i < toggles.size(); ++i) {
        toggles[i]->Set(i == chosen, false);
        panels[i]->SetActive(i == chosen);
    }
    notice->object().SetActive(!isFilled[chosen]);
    notice->SetText("正在打开货架...");
    GetData();
}

void PurchaseWindow::GetData() {
    isUnanswered = true;
    SendEventLogic::GetMallData(MallData::ins ? MallData::ins->version : 0, static_cast<int>(TypeOf(currentShopType)));
}

void PurchaseWindow::SetData(MallType shop, const std::vector<UserMallVo>& list) {
    if (shop != TypeOf(currentShopType)) return;
    isUnanswered = false;
    isFilled[static_cast<std::size_t>(currentShopType)] = true;
    notice->object().SetActive(false);
    if (list.empty()) return GameTips::Open("暂无商品");
    std::vector<MallOffer> offers = InOrder(Purchases::Offers(list));
    if (shop == MallType::ShenMi) return mysteryShop->SetData(offers);
    FillScroll(shop == MallType::HuanShi ? *diamondShop : *packageShop, std::move(offers));
}

// What was sold out before the window opened stands last. Whatever sells out now stays where it is, or the next offer
// would come under the player's finger.
std::vector<MallOffer> PurchaseWindow::InOrder(std::vector<MallOffer> offers) {
    std::optional<std::set<int>>& before = soldOutBefore[static_cast<std::size_t>(currentShopType)];
    if (!before) {
        before.emplace();
        for (const MallOffer& offer : offers)
            if (offer.IsSoldOut()) before->insert(offer.good.id);
    }
    // New goods may bring one back.
    for (const MallOffer& offer : offers)
        if (!offer.IsSoldOut()) before->erase(offer.good.id);
    std::stable_partition(offers.begin(), offers.end(),
                          [&before](const MallOffer& offer) { return !before->contains(offer.good.id); });
    return offers;
}

void PurchaseWindow::FillScroll(Scroll& scroll, std::vector<MallOffer> offers) {
    if (&scroll == diamondShop.Get()) {
        std::stable_sort(offers.begin(), offers.end(),
                         [](const MallOffer& a, const MallOffer& b) { return a.price < b.price; });
    }
    scroll.ClearData();
    std::vector<ScrollData> entries;
    for (MallOffer& offer : offers) entries.push_back(ScrollData::Of(std::move(offer)));
    scroll.AddDataList(entries);
}

void PurchaseWindow::RefreshHeader() {
    textPropertyAd->SetText(std::to_string(UserGoodsData::GetGoodsNum(GoodsManager::YiJieKa())));
    textPropertyDiamond->SetText(Tools::GetNumStr(UserGoodsData::GetGoodsNum(GoodsManager::Diamond)));
    mysteryShop->RefreshGoods();
    const auto& user = UserInfoData::Instance;
    if (!user) return;
    textLevel->SetText("商城等级 Lv." + std::to_string(user->mallLv));
    const bool isFull = user->needExp <= 0 || IsShopAtItsHeight();
    SetBar(*levelBar, isFull ? 1 : static_cast<float>(user->mallExp) / static_cast<float>(user->needExp));
}

void PurchaseWindow::RefreshRedPoints() {
    const auto mystery = static_cast<std::size_t>(PurchaseShopType::Mystery);
    const bool hasGift = Purchases::CheckMysteryRedPoint();
    for (std::size_t i = 0; i < toggles.size(); ++i) {
        if (engine::Object* point = toggles[i]->object().FindPath("hasNew")) point->SetActive(i == mystery && hasGift);
    }
}

void PurchaseWindow::ExplainLevel() {
    UIM::Open<SoulHelp>([](SoulHelp& help) { help.SetContent(GetDescription()); });
    if (GlobalData::Instance)
        GlobalData::Instance->SetWindowActionState(UserWindowAction::ClickPurchaseWindowInfo, true);
}

void PurchaseWindow::OnFrame(float) {
    constexpr int pause = 300;
    if (!isOpen || tick++ % pause != 0) return;
    const auto& global = GlobalData::Instance;
    if (!global || global->GetWindowActionState(UserWindowAction::ClickPurchaseWindowInfo)) return;
    constexpr int thereAndBack = 6;
    Tweens().Scale(*iconInfo, 1.3f, 0.15f).SetLoops(thereAndBack, true);
}

}  // namespace duskvale
