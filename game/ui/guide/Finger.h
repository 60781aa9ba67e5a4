#pragma once
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/ui/guide/GuideAnchors.h"

namespace duskvale {

struct GuideVo;

// Points at something, above everything else. There is one.
class Finger : public engine::Component {
  public:
    // With the step's text beside it.
    static void Show(const GuideAnchor& anchor, engine::Vec2 offset, const GuideVo& step);
    static void Hide();

    void Describe(engine::Fields& fields) override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    static constexpr float above = 145;
    static inline engine::Ref<Finger> _finger;

    engine::Ref<engine::Text> text;
    engine::Ref<engine::Object> wave, words;
    GuideAnchor target;
    engine::Vec2 offset;
    float wordsHeight = above;  // from what it points at
};

}  // namespace duskvale
