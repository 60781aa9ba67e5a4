#pragma once
#include <optional>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/framework/sound/SoundManager.h"
#include "game/rules/Fwd.h"
#include "game/ui/guide/OperationGuide.h"
#include "game/ui/run/HandCardView.h"

namespace duskvale {

// The player's hand: a fan of cards at the lower edge. A touched card rises; drawn above a line and let go, it is
// played, else it flies back.
//
// The run holds the hand (BoardViews::HandViews), and this follows it. The panel covers the screen, with its own
// point in the upper left corner; heights of touches count from the lower edge.
class HandCardPanel : public engine::Component {
  public:
    // Above the first a raised card follows the finger, above the second it may be played.
    static constexpr float activeLine = 230, useLine = 380;

    // The window of a run opens.
    void OnOpen();
    // Brings the fan in line with the run's hand.
    void DrawHand();
    // A card of the hand has come from a place on the canvas; one that was refused burns there.
    void DrawHandCard(const NormalCardPtr& card, engine::Vec2 from, bool accepted);
    // Another player plays a card, which comes from a place on the canvas. Ends when it may take effect.
    CountDown ShowPlayed(const NormalCardPtr& card, engine::Vec2 from);
    // A card of the hand has changed in place.
    void Refresh(const CardPtr& card, HandChange change = HandChange::AtOnce);
    std::optional<engine::Vec2> PlaceOf(const CardView& view) const;

    // The run has raised the level of that kind of card.
    void CardUpgrade(int cardId);

    // A card was pressed; false when it is not to be held now. Then every frame, and once when the finger goes up.
    bool TouchBegin(engine::Object& target);
    void TouchMove();
    void TouchEnd();

    void OnResize() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    struct Place {
        engine::Vec2 position;
        float angle = 0;  // on the fan's circle
    };

    engine::Vec2 CardCenter() const;
    engine::Vec2 Finger() const;
    HandCardView* Make(const ViewPtr& view, engine::Vec2 world);
    void RefreshHandCard();
    void CardsUnfold();
    // The last card that lies there, or -1.
    int GetTouchMoveCardId(engine::Vec2 point) const;
    void SetCanUse(bool can);
    // Plays the card that was let go, as soon as the board has come to rest.
    void TryPlay();
    void Play(HandCardView& view);
    void ClearPlay();
    // To a player who has never played a card of the hand.
    void ShowHint();

    std::vector<engine::Ref<HandCardView>> handCards;
    std::vector<Place> places;
    engine::Ref<HandCardView> currentMoveCard, playing;
    // Whether the card that is to be played, or is being played, still counts.
    WeakOwner stands;
    // The card that is being played; it has left the fan, but not yet the run's hand.
    ViewPtr played;
    // Another player's.
    engine::Ref<HandCardView> shownCard;
    engine::Ref<OperationGuide> operationGuide;
    bool guideCompleted = true;
    bool canUseHandCard = true;
    engine::Vec2 previousTouchPos;
    SoundNode holdAudioSource;
};

}  // namespace duskvale
