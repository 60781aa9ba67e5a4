#pragma once
#include <array>
#include <cstddef>
#include <functional>
#include <optional>

#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/CountDown.h"
#include "game/framework/widget/UIButton.h"
#include "game/rules/run/RunStore.h"
#include "game/ui/RewardItem.h"
#include "game/ui/run/ListCard.h"

namespace duskvale {

// One offer of the store: a card, or a memory fragment, for coins of the run or for an advertisement.
class ShopItem : public engine::Component {
  public:
    // Nothing is shown of an empty offer.
    void SetData(const RunStore::Offer& offer, float delay);
    void Hide();
    // The button follows the role's coins.
    void ResetBtn();
    engine::Vec2 PlaceOfCard() const { return cardView->object().worldPosition(); }

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

    std::function<void()> buy;
    bool isForAd = false;

  private:
    void ShowDetails();

    engine::Ref<ListCard> cardView;
    engine::Ref<RewardItem> goodsItem;
    engine::Ref<UIButton> buyBtn;
    engine::Ref<engine::Text> numText;
};

// The store that stands on the board, once the role has entered it. The turn waits until it is closed.
class StorePanel : public engine::Component {
  public:
    CountDown Open();
    // Without going on with the turn: the run has ended.
    void Clear();
    bool isOpen() const { return store.has_value(); }
    // While the player chooses on the board, which lies below it.
    void StepAside(bool aside) { object().SetActive(isOpen() && !aside); }
    // The server's answer to a paid refresh. Below 0 there is no other one.
    void RefreshResult(bool suc, int nextCost);

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;

  private:
    void ShowOffers();
    void ResetRefreshCost();
    void Buy(std::size_t place, bool isForAd);
    void WatchFor(std::size_t place);
    void OnClickRefresh();
    void OnClickClose();

    std::array<engine::Ref<ShopItem>, 3> cards;
    engine::Ref<UIButton> closeBtn, refreshBtn;
    engine::Ref<engine::Text> refreshCost, yjk;
    engine::Ref<engine::Object> refreshGroup;
    // The latest refresh.
    bool isUnanswered = false;
    // New offers that are still to come, in the store that is open.
    bool isAsked = false;
    // New offers that he has not seen: what the next ones cost.
    PerPlayer<std::optional<int>> paidFor;
    CountDown _nowCountDown;
    // While the panel is open.
    std::optional<RunStore> store;
    // Of what it offers now.
    Lifetime offering;
};

}  // namespace duskvale
