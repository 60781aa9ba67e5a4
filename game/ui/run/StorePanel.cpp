#include "game/ui/run/StorePanel.h"

#include "engine/assets/Fields.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {

namespace {

int OtherworldCards() {
    return UserGoodsData::GetGoodsNum(GoodsManager::YiJieKa());
}

}  // namespace

// ---- One offer -----------------------------------------------------------------------------------------------------

void ShopItem::Describe(engine::Fields& fields) {
    fields("cardView", cardView)("goodsItem", goodsItem)("buyBtn", buyBtn)("numText", numText);
}

void ShopItem::OnLoaded() {
    buyBtn->SetClick([this] { Buy(); });
    cardView->clickCall = [this](ListCard&) { ShowDetails(); };
}

void ShopItem::SetData(const NormalCardPtr& card, float delay) {
    if (!card) return;
    isOffered = true;
    object().SetActive(true);
    goodsItem->object().SetActive(false);
    cardView->object().SetActive(true);
    cardView->SetData(card);
    cardView->Show(CardDisplayType::Up, delay);
    ResetBtn();
}

void ShopItem::SetData(const GameGoods& part) {
    isOffered = true;
    object().SetActive(true);
    cardView->object().SetActive(false);
    goodsItem->object().SetActive(true);
    goodsItem->SetData(part);
    ResetBtn();
}

void ShopItem::Hide() {
    isOffered = false;
    cardView->Hide();
    object().SetActive(false);
}

void ShopItem::ResetBtn() {
    if (!isOffered) return;
    const bool canPay = RoleCard::Me->coins >= price;
    buyBtn->Disable(!canPay);
    numText->SetText(std::to_string(price));
    numText->color = canPay ? engine::Color{1, 0.9f, 0.18f, 1} : engine::Color{0.93f, 0, 0.11f, 1};
}

void ShopItem::Buy() {
    const RolePtr me = RoleCard::Me;
    const bool isPart = goodsItem->object().activeSelf();
    // Cards that find no room burn.
    const bool isFull = static_cast<int>(me->handCards.size()) >= me->maxHandCards;
    if (!isPart && isFull && !BaseMapData::Instance->MayOverfillHand()) return GameTips::Open("您的手牌已满");
    if (!isOffered || me->coins < price) return GameTips::Open("金币不足");
    isOffered = false;
    me->AddCoins(-price);
    PlaySound(SoundConfig::Effect::coin1);
    if (isPart) {
        BaseMapData::Instance->FoundFragment(goodsItem->goods().goodsId);
    } else {
        const auto card = std::static_pointer_cast<NormalCard>(cardView->card());
        card->usePosition = cardView->object().worldPosition();
        Board().AddHandCard(me, card, Board().GetSpareView(card));
        GameData::BuyCard();
        if (auto* window = UIM::Get<GameWindow>()) window->store().BuyCard();
    }
    Hide();
}

void ShopItem::ShowDetails() {
    if (!cardView->isShow()) return;
    UIM::Open<CardDescribeWindow>([this](CardDescribeWindow& window) {
        window.ShowCard(cardView->card(), cardView->object().worldPosition(), [view = cardView](bool hidden) {
            if (view) view->object().SetAlpha(hidden ? 0.0f : 1.0f);
        });
    });
}

// ---- The store -----------------------------------------------------------------------------------------------------

void StorePanel::Describe(engine::Fields& fields) {
    fields("slot1", cards[0])("slot2", cards[1])("slot3", cards[2])("closeBtn", closeBtn)("refreshBtn", refreshBtn);
    fields("refreshCost", refreshCost)("refreshGroup", refreshGroup)("yjk", yjk);
}

void StorePanel::OnCreate() {
    closeBtn->SetClick([this] { OnClickClose(); });
    refreshBtn->SetClick([this] { OnClickRefresh(); });
    EM::Add<RoleCoinsChanged>(this, [this] {
        if (!isOpen()) return;
        for (const auto& item : cards) item->ResetBtn();
    });
    EM::Add<GoodsChanged>(this, [this] { yjk->SetText(std::to_string(OtherworldCards())); });
}

CountDown StorePanel::Open() {
    object().SetActive(true);
    const auto& settings = DuskvaleGameConfig::Now;
    _refreshCost = settings ? settings->storeRefreshBaseCost : -1;
    _buyCount = _refreshCount = 0;
    yjk->SetText(std::to_string(OtherworldCards()));
    object().SetScale(0.6f);
    object().SetAlpha(0);
    Tweens().Scale(object(), 1, 0.3f).SetEase(engine::Ease::OutBack);
    Tweens().Fade(object(), 1, 0.15f);
    PlaySound(SoundConfig::Effect::openMenu);
    Refresh();
    ResetRefreshCost();
    std::exchange(_nowCountDown, CountDown::Start(1)).Next();
    return _nowCountDown;
}

void StorePanel::Refresh() {
    constexpr float between = 0.12f, chanceOfEach = 20;
    BaseMapData& run = *BaseMapData::Instance;
    for (const auto& item : cards) item->Hide();
    const std::vector<NormalCardPtr> offers = run.cardGenerator->GetStoreCard();
    const JiYiPartCfg* part = nullptr;
    if (BaseMapData::InChapter()) {
        const int draw = run.Random.Next(100);
        if (static_cast<float>(_refreshCount) * chanceOfEach > static_cast<float>(draw)) {
            std::vector<const JiYiPartCfg*> missing =
                JiYiCfgManager::GetStorePart(run.chapterId, run.nodeNo, run.mapLevel);
            std::erase_if(missing, [](const JiYiPartCfg* each) { return UserJiYiPartData::CheckState(each->id); });
            if (!missing.empty()) part = RandomTools::RandomOne(missing);
        }
    }
    for (std::size_t i = 0; i < cards.size(); ++i) {
        if (i == cards.size() - 1 && part)
            cards[i]->SetData(GameGoods::CreateJyPart(part->id));
        else
            cards[i]->SetData(offers[i], between * static_cast<float>(i));
    }
    if (_refreshCost <= 0) return;
    ++_refreshCount;
    GameData::RefreshStore();
}

void StorePanel::ResetRefreshCost() {
    refreshGroup->SetActive(_refreshCost >= 0);
    refreshCost->SetText("*" + std::to_string(_refreshCost));
}

void StorePanel::OnClickRefresh() {
    if (OtherworldCards() < _refreshCost) return GameTips::Open("异界卡不足");
    SendEventLogic::Ask(Requests::RefreshStore{_refreshCount});
}

void StorePanel::RefreshResult(bool suc, int nextCost) {
    // The answer may come when the player has gone on.
    if (!isOpen()) return;
    if (suc) Refresh();
    _refreshCost = nextCost;
    ResetRefreshCost();
}

void StorePanel::BuyCard() {
    constexpr int many = 3;
    if (++_buyCount > many) SendEventLogic::AchieveComplete(AchieveIds::FourCardsAtOneStall);
}

void StorePanel::OnClickClose() {
    const CountDown turn = std::exchange(_nowCountDown, {});
    Clear();
    turn.Next();
}

void StorePanel::Clear() {
    _nowCountDown = {};
    for (const auto& item : cards) item->Hide();
    object().SetActive(false);
}

}  // namespace duskvale
