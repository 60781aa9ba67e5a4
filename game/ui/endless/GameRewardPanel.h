#pragma once
#include <vector>

#include "engine/draw/Image.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace duskvale {

class RewardItem;
class UIButton;
struct RewardItemVo;

// The box in which an endless run gathers its rewards. It opens to show them, and from there the player can end the
// run.
class GameRewardPanel : public engine::Component {
  public:
    // A run begins: the box stands there closed, or there is none.
    void Reset(bool hasBox);
    // Rewards fly from a place of the canvas into the box.
    void PlayEndlessRewardFLy(engine::Vec2 from, const std::vector<RewardItemVo>& rewards);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void Open();
    void Close();
    void Fill();
    void Clear();
    void AskToSettle();
    void Arrive();
    void SetBox(const char* sprite);
    // The box grows or shrinks with what falls into it.
    void Stretch(float height);

    engine::Ref<engine::Object> mask, content, items, noneYet, midCenter;
    engine::Ref<UIButton> close, jieSuanBtn, boxBtn;
    engine::Ref<engine::Image> box;
    std::vector<engine::Ref<RewardItem>> _items;
    bool _inAnimation = false;
    float height = 1;
};

}  // namespace duskvale
