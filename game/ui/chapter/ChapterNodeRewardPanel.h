#pragma once
#include "engine/draw/Text.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class Scroll;

// What the first victory over a boss brings.
class ChapterNodeRewardPanel : public Window {
  public:
    static inline const UICfg info{.name = "chpaterNodeReward", .path = "chapterNodeRewardPanel", .layer = 2};

    void SetData(int chapterId, int nodeNo, int difficulty);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    engine::Ref<Scroll> scroll;
    engine::Ref<engine::Text> hint;
};

}  // namespace duskvale
