#pragma once
#include <array>
#include <vector>

#include "engine/draw/Text.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class RewardItem;
class Scroll;
class UIButton;
struct TaskItemVo;

// A reward of the supply pass, with a mark once it is taken and a lock before it can be.
class SupplyRewardItemCell : public engine::Component {
  public:
    void Describe(engine::Fields& fields) override;
    engine::Ref<RewardItem> rewardItem;
    engine::Ref<engine::Object> isGain, isLock;
};

// A step of the supply pass: the points that it needs, a reward for everybody, and more for who has the pass.
class SupplyRewardItem : public IScrollCell {
  public:
    struct Data {
        const TaskItemVo* step = nullptr;
        bool isReached = false, isGainBasic = false, isGainPlus = false;
        bool isPlusOpen = false;
        bool isFirst = false, isLast = false;
        float toNext = 0;  // how much of the way to the next step is done
    };

    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> valText;
    engine::Ref<engine::Object> way, wayDone, reached;
    std::array<engine::Ref<SupplyRewardItemCell>, 3> cells;
};

// The supply pass: the month's activity opens step after step.
class SupplyRewardTab : public engine::Component {
  public:
    void Refresh();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void Collect(bool isSomethingDue);

    engine::Ref<Scroll> scroll;
    engine::Ref<engine::Text> pointText;
    engine::Ref<UIButton> btnCollectBasic, btnCollectAll, btnUnlock;
    engine::Ref<engine::Object> unlockBox;
    bool availableBasicStatus = false, availableAllStatus = false;
};

// The offer of the better row.
class OrderSupplyPanel : public Window {
  public:
    static inline const UICfg info{.name = "OrderSupplyPanel",
                                   .path = "orderSupplyPanel",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"day_atlas", "shouji_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    engine::Ref<UIButton> btnClose, btnOrder;
    engine::Ref<engine::Text> priceText, monthText, remarkText;
    engine::Ref<engine::Object> rewardBox;
};

}  // namespace duskvale
