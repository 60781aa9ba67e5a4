#include "game/ui/run/StorePanel.h"

#include "engine/assets/Fields.h"
#include "game/board/describe/CardDescribeWindow.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/HttpEventSender.h"
#include "game/net/NetEvents.h"
#include "game/net/SendEventLogic.h"
#include "game/net/ads/AdOffer.h"
#include "game/protocol/Requests.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/ui/Shortage.h"

namespace duskvale {

// ---- One offer -----------------------------------------------------------------------------------------------------

void ShopItem::Describe(engine::Fields& fields) {
    fields("cardView", cardView)("goodsItem", goodsItem)("buyBtn", buyBtn)("numText", numText);
    fields("isForAd", isForAd);
}

void ShopItem::OnLoaded() {
    buyBtn->SetClick([this] { buy(); });
    cardView->clickCall = [this](ListCard&) { ShowDetails(); };
}

void ShopItem::SetData(const RunStore::Offer& offer, float delay) {
    if (offer.IsEmpty()) return;
    object().SetActive(true);
    goodsItem->object().SetActive(!offer.card);
    cardView->object().SetActive(offer.card != nullptr);
    if (offer.card) {
        cardView->SetData(offer.card);
        cardView->Show(CardDisplayType::Up, delay);
    } else {
        goodsItem->SetData(GameGoods::CreateJyPart(offer.partId));
    }
    ResetBtn();
}

void ShopItem::Hide() {
    cardView->Hide();
    object().SetActive(false);
}

void ShopItem::ResetBtn() {
    if (isForAd) return;
    const bool canPay = RunStore::CanPay();
    const GoodsCfg* coins = GoodsManager::GetByTypeAndSubType(GoodsType::Currency, 1);
    buyBtn->DisableFor(Shortage(coins ? coins->id : 0, RoleCard::Me->coins, RunStore::price));
    // Faint behind its price, so that the red can be read.
    buyBtn->image()->color.a = canPay ? 1 : 0.35f;
    numText->SetText(std::to_string(RunStore::price));
    numText->material = nullptr;  // grey would hide the red
    numText->color = canPay ? engine::Color{1, 0.9f, 0.18f, 1} : engine::Color{0.93f, 0, 0.11f, 1};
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
    closeBtn->leadsBack = closeBtn->closesForGood = true;
    refreshBtn->SetClick([this] { OnClickRefresh(); });
    refreshBtn->clickIntervalMs = 600;  // each costs, and its offers want to be seen
    for (std::size_t i = 0; i < cards.size(); ++i) {
        cards[i]->buy = [this, i] { cards[i]->isForAd ? WatchFor(i) : Buy(i, false); };
    }
    EM::Add<RoleCoinsChanged>(this, [this] {
        if (!isOpen()) return;
        for (const auto& item : cards) item->ResetBtn();
    });
    EM::Add<RequestFailed>(this, [this](const RequestFailed& request) {
        if (request.at != &Requests::RefreshStore::at) return;
        isUnanswered = true;
        if (request.end == RequestEnd::Refused) GameTips::Open("登录已失效，不能换货");
    });
    EM::Add<GoodsChanged>(this, [this] { yjk->SetText(std::to_string(RunStore::OtherworldCards())); });
}

CountDown StorePanel::Open() {
    object().SetActive(true);
    yjk->SetText(std::to_string(RunStore::OtherworldCards()));
    object().SetScale(0.6f);
    object().SetAlpha(0);
    Tweens().Scale(object(), 1, 0.3f).SetEase(engine::Ease::OutBack);
    Tweens().Fade(object(), 1, 0.15f);
    PlaySound(SoundConfig::Effect::openMenu);
    store.emplace();
    isAsked = false;
    AdOffer::Prepare();
    ShowOffers();
    ResetRefreshCost();
    std::exchange(_nowCountDown, CountDown::Start(1)).Next();
    return _nowCountDown;
}

void StorePanel::ShowOffers() {
    constexpr float between = 0.12f;
    offering.Renew();
    for (std::size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Hide();
        cards[i]->SetData(store->Offers()[i], between * static_cast<float>(i));
    }
}

void StorePanel::ResetRefreshCost() {
    refreshGroup->SetActive(store->RefreshCost() >= 0);
    refreshCost->SetText("*" + std::to_string(store->RefreshCost()));
}

void StorePanel::WatchFor(std::size_t place) {
    if (!store->MayTake(place)) return;
    AdOffer::Watch(AdRewardType::StoreRefresh, {offering, [this, place] { Buy(place, true); }});
}

void StorePanel::Buy(std::size_t place, bool isForAd) {
    // The card flies to the hand from here.
    if (const NormalCardPtr& card = store->Offers()[place].card) card->usePosition = cards[place]->PlaceOfCard();
    if (store->Buy(place, isForAd)) cards[place]->Hide();
}

void StorePanel::OnClickRefresh() {
    isAsked = true;
    if (const auto cost = std::exchange(*paidFor, std::nullopt)) return RefreshResult(true, *cost);
    // What was not answered may have been paid already, perhaps with the last cards. The server knows.
    if (!isUnanswered && !store->CanPayRefresh()) return GameTips::Open("异界卡不足");
    SendEventLogic::Ask(Requests::RefreshStore{store->RefreshCount()});
}

void StorePanel::RefreshResult(bool suc, int nextCost) {
    isUnanswered = false;
    if (!std::exchange(isAsked, false) || !isOpen()) {
        // The answer came when the player had gone on. What he has paid for waits until he asks for it in another
        // store.
        if (suc) *paidFor = nextCost;
        return;
    }
    store->RefreshResult(suc, nextCost);
    refreshBtn->Rest();
    if (suc) ShowOffers();
    ResetRefreshCost();
}

void StorePanel::OnClickClose() {
    const CountDown turn = std::exchange(_nowCountDown, {});
    store->Leave();
    Clear();
    turn.Next();
}

void StorePanel::Clear() {
    offering.Renew();
    _nowCountDown = {};
    store.reset();
    for (const auto& item : cards) item->Hide();
    object().SetActive(false);
}

}  // namespace duskvale
