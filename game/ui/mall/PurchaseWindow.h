#pragma once
#include <array>
#include <optional>
#include <set>
#include <vector>

#include "engine/ui/Toggle.h"
#include "game/framework/window/Window.h"
#include "game/protocol/records/PlayerRecords.h"

namespace engine {
class Text;
}

namespace duskvale {

class MysteryShop;
class Scroll;
class UIButton;
enum class MallType;
struct MallOffer;

// The shops, in the order of their tabs.
enum class PurchaseShopType { Package = 0, Diamond = 1, Mystery = 2 };

// The mall: packages, diamonds, and the mystery shop.
class PurchaseWindow : public Window {
  public:
    static inline const UICfg info{
        .name = "PurchaseWindow", .path = "purchaseWindow", .layer = 3, .resConfigs = Atlases({"shangcheng_atlas"})};

    static void Open(PurchaseShopType shop);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void Choose(PurchaseShopType shop);
    void GetData();
    void SetData(MallType shop, const std::vector<UserMallVo>& list);
    std::vector<MallOffer> InOrder(std::vector<MallOffer> offers);
    void FillScroll(Scroll& scroll, std::vector<MallOffer> offers);
    void RefreshHeader();
    void RefreshRedPoints();
    void ExplainLevel();

    std::array<engine::Ref<engine::Toggle>, 3> toggles;
    std::array<engine::Ref<engine::Object>, 3> panels;
    engine::Ref<MysteryShop> mysteryShop;
    engine::Ref<Scroll> diamondShop, packageShop;
    engine::Ref<engine::Object> levelBar, iconInfo;
    engine::Ref<engine::Text> textLevel, textPropertyAd, textPropertyDiamond;
    engine::Ref<UIButton> btnClose, btnLevel, btnAd, btnDiamond, btnDiamondInfo, btnWatch;
    engine::Ref<engine::Text> notice;  // in place of goods that have not come yet
    std::array<bool, 3> isFilled{};
    // Ids, once a shop has been seen since the window opened.
    std::array<std::optional<std::set<int>>, 3> soldOutBefore;
    bool isUnanswered = false;  // what the server has is still to come
    int tick = 0;               // frames, for the mark at the level that nobody has read about
};

}  // namespace duskvale
