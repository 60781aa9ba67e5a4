#pragma once
#include <memory>
#include <vector>

#include "game/board/SceneCardManager.h"
#include "game/framework/base/Callback.h"

namespace duskvale {

class AttackAim;

// The board within a window, as its template carries it (cardsPanel.json). All that a board does is the same; only the
// finger feels another one: the role follows it at a measured pace, and an armed role draws an arrow, which strikes
// once it reaches the next cell. A tap does nothing.
class CardsPanel : public SceneCardManager {
  public:
    CardsPanel(engine::Object& cardLayer, engine::Object& veil);
    ~CardsPanel() override;

    void ReadFinger() override;
    void Frame() override;

  protected:
    void DrawCleared() override;
    void DrawAim(SceneRoleCard& view, MoveDir dir, float pro, const std::vector<ViewPtr>& targets) override;
    void EndAim(SceneRoleCard& view) override;

  private:
    // In a match: how much of the turn is left, on the role whose turn it is.
    void ShowTurnTime();
    void TouchBegin();
    void TouchMove();
    void TouchEnd();
    // Fixes the drag to an axis, and faces the role that way. None where it may not go.
    void SetMoveDir(MoveDir dir);
    // By a quick slanting swipe: the one of its two ways that is open.
    MoveDir SlideDir(engine::Vec2 way) const;

    enum class Touch { Free, Refused, Held };
    Touch touch = Touch::Free;
    double startTouchTime = 0;
    // In pixels, y upwards.
    engine::Vec2 startTouchPos, lastTouchPos;
    MoveDir moveDir = MoveDir::None;
    // How much of the way the role, or its arrow, has been drawn.
    float pulled = 0;

    // It stands still from a move until the next turn's time is known.
    bool isTimeRunning = true;

    engine::Ref<engine::Object> atkArrow;
    std::vector<std::unique_ptr<AttackAim>> attackAims;
    Lifetime life;
};

}  // namespace duskvale
