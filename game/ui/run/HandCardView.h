#pragma once
#include <memory>

#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/board/describe/LvText.h"
#include "game/board/describe/SkillRemark.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/border/RunScreen.h"
#include "game/ui/run/GameControlAble.h"

namespace duskvale {

class CardBorder;
class SceneBaseCard;

// One card of the hand: it lies in the fan, rises and grows under the finger, follows it, and flies back or is played.
//
// Those movements are counted in frames and not tweened, so that the finger can take the card over at any moment.
// Places are in the hand's panel; turns and sizes apply to the card's face, around its own middle.
class HandCardView : public engine::Component {
  public:
    enum class Motion { Idle, Raise, Follow, Return };

    static constexpr float handScale = 0.8f;
    static constexpr float showScale = 2;

    // Shows the card of a view that the run keeps for its hand.
    void SetData(const ViewPtr& view);
    const ViewPtr& data() const { return slot; }
    CardPtr card() const;
    // The card has changed in place.
    void Refresh(HandChange change = HandChange::AtOnce);

    // Where it lies in the fan.
    void SetInitPosition(engine::Vec2 place, float rotation);
    // Flies to its place in the fan. It cannot be touched meanwhile.
    void DoPositionAndRotationAndScale(float seconds);

    void Raise();
    void Follow(engine::Vec2 finger);
    void SendBack();
    // Held so high that it may be played when it is let go (HandCardPanel::useLine).
    void SetCanUse(bool can);
    bool canUse() const { return _canUse; }
    // It shines when it may be played, and a little while it is stronger than usual.
    void ShowGlow();
    // Raised, or not yet home again.
    bool selected() const { return motion != Motion::Idle; }
    bool isFollowing() const { return motion == Motion::Follow; }

    // Another player's card comes from there, is read in that place, and takes effect like one of the own.
    CountDown Present(engine::Vec2 from, engine::Vec2 at);
    // Shrinks away in a flash of magic. Ends with it; the view is back in the pool then.
    CountDown Use();
    // Thrown away.
    void Discard();
    // The hand has no room for it.
    void Burn(engine::Vec2 home);
    // Back to the pool, as it came.
    void Remove();

    HandCardView();
    ~HandCardView() override;
    void Describe(engine::Fields& fields) override;
    void OnDestroy() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void SetPose(engine::Vec2 place, float rotation, float scale);
    void ShowDescribe(bool show);
    void PlaceStrength();

    engine::Ref<engine::Object> content, face, describeBox, glow;
    engine::Ref<engine::Text> title;
    engine::Ref<SkillRemark> description;
    engine::Ref<LvText> lvText;
    engine::Ref<GameControlAble> control;

    ViewPtr slot;
    std::shared_ptr<SceneBaseCard> picture;
    // Sparks on a card that could be played.
    std::unique_ptr<CardBorder> glitter;

    Motion motion = Motion::Idle;
    int tick = 0, during = 0;
    bool _canUse = false;
    float brightness = 0;
    bool isLeaving = false;
    engine::Vec2 initPos, showPos, donePos;
    float initRotation = 0, doneScale = 1;
};

}  // namespace duskvale
