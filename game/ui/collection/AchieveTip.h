#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

struct AchieveCfg;

// The toast of a new achievement. Several follow one another.
class AchieveTip : public engine::Component {
  public:
    static void PlayTip(int achievement);

    void Describe(engine::Fields& fields) override;

  private:
    static void Next();
    void Play(const AchieveCfg& achievement);

    engine::Ref<engine::Object> box;
    engine::Ref<engine::Image> icon;
    engine::Ref<engine::Text> title, content;
};

}  // namespace duskvale
