#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/widget/IScrollCell.h"

namespace duskvale {

class UIButton;
struct MallOffer;

// An offer of diamonds.
class PurchaseDiamondItem : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    engine::Ref<engine::Image> icon, purchaseIcon;
    engine::Ref<engine::Text> name, price, plus;
    engine::Ref<engine::Object> plusBox;
    engine::Ref<UIButton> btnPurchase;
};

// An offer of several goods together.
class PurchasePackageItem : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:

    engine::Ref<engine::Image> bg, icon, purchaseIcon;
    engine::Ref<engine::Text> titleText, limitText, priceText, saleText, tipText;
    engine::Ref<engine::Object> nameBox, saleBox, itemListBox;
    engine::Ref<UIButton> btnPurchase;
};

}  // namespace duskvale
