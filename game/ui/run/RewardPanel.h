#pragma once
#include <functional>
#include <vector>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/data/goods/GameGoods.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class RewardItem;

enum class MoreBtnType { None = 0, More = 1, Double = 2 };

// Goods that the player has just received. Popups wait for each other; extra rewards join the one that is open.
class RewardPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "RewardPanel", .path = "rewardPanel", .layer = 3, .resConfigs = Atlases({"reward_panel_atlas"})};

    using Goods = std::vector<GameGoods>;
    // True: there is nothing more to have.
    using ClickMore = std::function<bool(RewardPanel&)>;

    // With a button type there is an OK button, and with `clickMore` one for more. Else a tap anywhere closes.
    static void Open(Goods goods, std::function<void()> closed = {}, MoreBtnType moreBtnType = MoreBtnType::None,
                     ClickMore clickMore = {});
    // Equal goods added up; first rewards first, runes last, and no coins of a run.
    static Goods GetGoodsShowList(const Goods& goods);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void Add(const Goods& goods);
    void FitBanner();
    void ShowWindow();
    void ShowHint();
    void RaiseButtons();
    void HideWindow();

    engine::Ref<engine::Text> conText;
    engine::Ref<engine::Object> lightEffect, items, buttons;
    engine::Ref<UIButton> moreBtn, okBtn;
    std::vector<engine::Ref<RewardItem>> shown;
    std::function<void()> _closeCall;
    ClickMore _clickMore;
    bool isLeaving = false;
    // The buttons, or the hint to tap anywhere, come after the goods: nobody leaves what he has not seen.
    bool isWayOutThere = false;
};

}  // namespace duskvale
