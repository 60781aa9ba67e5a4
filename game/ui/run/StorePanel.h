#pragma once
#include <array>

#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/framework/time/CountDown.h"
#include "game/framework/widget/UIButton.h"
#include "game/rules/Fwd.h"
#include "game/ui/RewardItem.h"
#include "game/ui/run/ListCard.h"

namespace duskvale {

// One offer of the store: a card, or a memory fragment, for coins of the run.
class ShopItem : public engine::Component {
  public:
    static constexpr int price = 20;

    void SetData(const NormalCardPtr& card, float delay);
    void SetData(const GameGoods& part);
    void Hide();
    // The button follows the role's coins.
    void ResetBtn();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void Buy();
    void ShowDetails();

    engine::Ref<ListCard> cardView;
    engine::Ref<RewardItem> goodsItem;
    engine::Ref<UIButton> buyBtn;
    engine::Ref<engine::Text> numText;
    bool isOffered = false;
};

// The store that stands on the board, once the role has entered it. The turn waits until it is closed.
class StorePanel : public engine::Component {
  public:
    CountDown Open();
    // Without going on with the turn: the run has ended.
    void Clear();
    bool isOpen() const { return object().activeSelf(); }
    // The server's answer to a paid refresh. Below 0 there is no other one.
    void RefreshResult(bool suc, int nextCost);
    // For an achievement.
    void BuyCard();

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;

  private:
    void Refresh();
    void ResetRefreshCost();
    void OnClickRefresh();
    void OnClickClose();

    std::array<engine::Ref<ShopItem>, 3> cards;
    engine::Ref<UIButton> closeBtn, refreshBtn;
    engine::Ref<engine::Text> refreshCost, yjk;
    engine::Ref<engine::Object> refreshGroup;
    CountDown _nowCountDown;
    int _refreshCount = 0;
    int _refreshCost = 0;
    int _buyCount = 0;
};

}  // namespace duskvale
