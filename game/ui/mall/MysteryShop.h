#pragma once
#include <functional>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/ui/mall/Purchases.h"

namespace duskvale {

class UIButton;

// One offer of the mystery shop. A tap beside the price tells more about it.
class PurchaseMysteryItem : public engine::Component {
  public:
    void SetData(MallOffer offer);
    void RefreshPrice();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    engine::Ref<engine::Image> bg, icon, purchaseIcon;
    engine::Ref<engine::Object> fragment, sales, soldOut;
    engine::Ref<engine::Text> title, num, limit, purchaseCost;
    engine::Ref<UIButton> btnPurchase;
    MallOffer offer;
};

// Changing goods for what the player has won, and a gift each day.
class MysteryShop : public engine::Component {
  public:
    void SetData(const std::vector<MallOffer>& offers);
    // The player's goods have changed.
    void RefreshGoods();

    // Asks the server for what the shop offers.
    std::function<void()> getData;

    void Describe(engine::Fields& fields) override;
    void OnCreate() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Ref<engine::Object> itemBox;
    engine::Ref<UIButton> btnRefresh;
    engine::Ref<engine::Text> textRefreshCost, textRefreshTime;
    engine::Ref<engine::Text> textMaterialOrange, textMaterialPurple, textMaterialGreen, textMaterialBlue;
    engine::Ref<engine::Image> refreshIcon;
    std::vector<engine::Ref<PurchaseMysteryItem>> items;
    double sendTime = -10;  // of the last question for new offers, on the engine's time
};

}  // namespace duskvale
