#pragma once
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/Handle.h"
#include "engine/scene/Component.h"

namespace engine {
class Engine;
class Object;
}  // namespace engine

namespace duskvale {

class PreviewCard;

// The screen of a run that plays with itself: cards are dealt, can be struck until they burn away, and played from the
// hand. It shows what the templates and the engine give, without any rules.
class RunPreview : public engine::Component {
  public:
    static RunPreview& Open(engine::Object& parent);
    // In place of the game: loads what it needs and starts the services around it. End before the engine goes.
    static void Start(engine::Engine& engine);
    static void End();

    void OnCreate() override;
    void OnResize() override { Arrange(); }
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

    void Strike(PreviewCard& card);
    // False: it was let go beside the board.
    bool Play(PreviewCard& card, engine::Vec2 at);
    static engine::Object& Make(const char* name, engine::Object& parent);

  private:
    void Arrange();
    void Deal(int place, float delay);
    void FillHand();
    void ArrangeHand();
    void Burn(PreviewCard& card);
    void Effect(const char* name, engine::Vec2 at, float seconds);
    void Pop(engine::Vec2 at, const std::string& text, engine::Color color);
    void ShowCounts();
    static engine::Vec2 PlaceOf(int place);

    engine::Ref<engine::Object> map_, cards_, window_, handPanel_, effects_, backdrop_;
    std::vector<engine::Ref<PreviewCard>> hand_;
    int next_ = 0;      // card of the pile
    int nextHand_ = 0;  // the same for the hand
    int steps_ = 18;
    float time_ = 0;
    engine::Vec2 lean_;  // of the landscape
};

}  // namespace duskvale
