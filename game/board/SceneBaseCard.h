#pragma once
#include <memory>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "engine/tween/Tween.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/border/CardView.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

class Arrow;
class Attack;
class CardBorder;
class CardQuality;
class CardSelectBorder;
class CardValue;
class ParticlePart;
class TagBox;

// The picture of a card on the board: a frame, a figure, and small parts that join it only while the card needs them.
//
// Who shows what is decided by BoardViews (SetData, Show, Hide ...), which calls the Draw operations here; all other
// code goes through it. The rest may be called by anybody. All operations end their tokens, also when the view has no
// object or is hidden.
//
// The view takes its object from the pool when it is first drawn. One that never stands anywhere, such as that of a
// card played from the hand, has none; it is where its card was last held.
class SceneBaseCard : public CardView, public std::enable_shared_from_this<SceneBaseCard> {
  public:
    // Canvas units of the board for one unit within a card.
    static constexpr float DefaultScale = 50;

    // What lifts a card above others.
    enum SortFlag {
        GrayLayer = 1,
        BurningLayer = 2,
        DollLayer = 3,
        FreezeLayer = 4,
        MoveLayer = 10,
        BossLayer = 11,
        SelectLayer = 12,
        GuideLayer = 13
    };

    // `cardLayer` is where the board's cards lie; positions are from its middle.
    explicit SceneBaseCard(engine::Object& cardLayer);
    ~SceneBaseCard() override;

    // The card that is seen: one that imitates another shows that one's face.
    CardPtr Face() const;

    // ---- For Board() ----------------------------------------------------------------------------------------

    // The card `c`, as it is now.
    virtual void DrawData();
    // Both finish what is still running before.
    CountDown DrawShow(CardDisplayType type, float delay);
    CountDown DrawHide(CardDisplayType type, float delay);
    // Puts the view on its cell, at its usual size.
    void DrawCell();
    CountDown DrawMove(Cell target, float seconds, engine::Ease ease);
    CountDown DrawSlideIn(Cell from);
    // Shows `c` by dissolving into it.
    CountDown DrawReplace(engine::Color edge = DissolveEdge);
    // Burns away. The view is hidden already, as far as rules are concerned.
    CountDown DrawBurning(float seconds, engine::Color edge = DissolveEdge);
    // Brings everything in line with what the view is to show, at once; after a match was caught up.
    void ResetDisplay();

    // ---- Where it is ---------------------------------------------------------------------------------------------

    // The middle of a cell; also of the ring of cells around the board.
    static engine::Vec2 Grid2Screen(Cell cell);
    engine::Vec2 LocalPos() const;
    void LocalPos(engine::Vec2 position);
    engine::Vec2 WorldPos() const;
    // The same once it has come to its cell.
    engine::Vec2 CellPos() const;
    // Of a part of the view.
    virtual engine::Vec2 WorldPos(Spot::Part part) const;
    // None while the view has never been shown.
    engine::Object* object() const { return object_.Get(); }
    engine::Object* content() const { return contentUI.Get(); }

    void SetAddSortLayer(SortFlag flag) { Sort(currentLayer | 1u << (flag - 1)); }
    void ResetSortLayer(SortFlag flag) { Sort(currentLayer & ~(1u << (flag - 1))); }

    // ---- What changes on it --------------------------------------------------------------------------------------

    void RefreshValue(bool isAnimate);
    // Its number stands so far from the usual corner, in units of the card. Until the number comes anew.
    void ShiftValue(engine::Vec2 way);
    virtual void UpdateTagIcon(bool doAnimation);
    void RefreshTagTurn() { UpdateTagIcon(false); }
    void SetFreezeEffect();
    void SetDollEffect();

    // Unseen while the card is shown large elsewhere. The run does not notice.
    void Lift(bool lifted) {
        if (object_) object_->SetAlpha(lifted ? 0.0f : 1.0f);
    }
    // Marked as a target of the player's choice, above everything else. Icon type 1 is a frame alone.
    void SetSelect(int iconType);
    void ResetSelect();
    // While a weapon is aimed: an arrow on this view and marks on the targets, which close in as `pro` nears 1.
    void OnAttack(MoveDir dir, float pro, const std::vector<ViewPtr>& targets);
    void StopAttack();

    // ---- Movements that nobody waits for -------------------------------------------------------------------------

    // A hit: the card is thrown about and flashes.
    void Shake();
    void Flash(engine::Color color);
    void Bounce();
    // The card throws itself at a place. Ends when it is there; the way back takes as long again.
    CountDown Lunge(engine::Vec2 worldTarget, float seconds = 0.15f);
    // Back to its usual size, for instance after a drag.
    void ResetScale();

  protected:
    // Makes the object when it is needed first.
    bool Draws();
    virtual const char* Template() const { return "SceneCardView"; }
    virtual int BaseLayer() const { return 10; }
    virtual void DrawPicture();
    // All parts that play no role while the card is hidden.
    virtual void DropParts();

    engine::Ref<engine::Object> contentUI, shadow;
    engine::Ref<engine::Image> cardBgUI, picUI;

  private:
    // Each picture of the view, and what it showed at some moment.
    using Pictures = std::vector<std::pair<engine::Image*, engine::SpritePtr>>;

    void Sort(unsigned flags);
    void SetGray(bool on);
    // `color`: of the card that is seen.
    void DrawBorder(engine::Color color);
    CountDown PlayDisplayAnimation(bool show, CardDisplayType type, float delay);
    void DisplayCompleted();
    // Brings everything that still comes, goes or burns to its end.
    void FinishDisplay();
    bool Has(SortFlag flag) const;
    void RefreshMaterials();
    // Turns each picture into what it shows now, or burns it.
    CountDown Dissolve(const Pictures& before, engine::Color edge, bool burn, float seconds);
    Pictures Shown() const;
    void Breathe();

    engine::Ref<engine::Object> cardLayer_, object_;
    const char* template_ = nullptr;
    unsigned currentLayer = 0;
    // The card has changed since it was drawn.
    bool outdated = true;
    // Pictures that burn or dissolve.
    int dissolving = 0;
    engine::Tween _displayTween;
    engine::Tween _shakeTween, _moveTween;

    std::unique_ptr<CardValue> value;
    std::unique_ptr<CardQuality> quality;
    std::unique_ptr<TagBox> tagIconBox;
    std::unique_ptr<CardBorder> border;
    std::unique_ptr<CardSelectBorder> selectBorder;
    std::unique_ptr<ParticlePart> cardStun, freezeEffect, dollEffect;
    std::unique_ptr<Arrow> arrow;
    std::vector<std::unique_ptr<Attack>> attacks;
};

}  // namespace duskvale
