#pragma once
#include <functional>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

class RewardItem;
struct CollectionCfg;

// A reward that waits at a threshold, as the milestones of the collection show it. Other screens, such as that of the
// tasks, fill it with SetData and say what a tap does.
class SJRewardCell : public IScrollCell {
  public:
    enum class State { Locked, Claimable, Claimed };

    // An entry of the milestones' list.
    struct Milestone {
        const CollectionCfg* cfg = nullptr;
        State state = State::Locked;
    };

    // Without `clicked` a tap tells about the reward.
    void SetData(State state, const RewardItemVo& reward, std::function<void()> clicked = {});
    // What is counted towards the reward, or the day that brings it.
    void SetThreshold(const std::string& text, const std::string& sprite = {});
    bool IsClaimable() const;
    // Pops up after some seconds.
    void Show(float delay);

    void RefreshData(const ScrollData& data, int index) override;
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void OnClick();

    engine::Ref<engine::Text> num, nameTxt;
    engine::Ref<engine::Image> icon2;
    engine::Ref<RewardItem> item;
    engine::Ref<engine::Object> complete, red;
    std::function<void()> clicked;
    const CollectionCfg* shown = nullptr;
};

}  // namespace duskvale
