#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/board/BoardPicture.h"
#include "game/board/Handle.h"
#include "game/board/SceneCardSelect.h"
#include "game/rules/run/Board.h"

namespace duskvale {

class SceneRoleCard;

// A role on its way to the next cell, or one that is about to strike. Only when it has arrived does the run hear of it.
struct MoveTarget {
    RolePtr role;
    PlayerAction action;
    // 0 to 1. A drag has already gone a part of the way.
    float pro = 0;
    CountDown arrived;
    MovieHold hold;
};

// The board in the player's hands: he drags his role, aims his weapon, and taps cards to read about them or to choose
// them. What has been done goes to TurnFlow, the same way as without a picture.
class SceneCardManager : public BoardPicture {
  public:
    // The veil covers what cannot be chosen.
    SceneCardManager(engine::Object& cardLayer, engine::Object& veil);
    ~SceneCardManager() override;

    // One step of the roles that are moving.
    void Frame();
    bool IsMoving() const { return !movedCard.empty(); }

    // The board takes no new gesture now.
    bool CheckHandleDisable() const;
    // The view under a point of the canvas. None for a cell without a living card, unless asked for.
    ViewPtr GetCardByPosition(engine::Vec2 world, bool includeDead) const;

    // The run has raised the level of that kind of card.
    void CardUpgrade(int cardId);
    // In a match: nobody's turn is marked any more.
    void ResetGameMark();
    // The boss's view. Should the player's role stand in its place, the boss gets another one.
    ViewPtr GetBossViewForce(const MonsterPtr& boss);

    SceneCardSelect& select() { return cardSelect; }

    // A guide asks for a move in this direction, and the board takes no other; none at all for None.
    std::optional<MoveDir> limitDir;

  protected:
    std::optional<Pick> Choose(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places) override;
    CountDown DrawWalk(const PlayerAction& action) override;
    CountDown BossIn(const MonsterPtr& boss) override;
    void DrawCleared() override;

  private:
    void ListenToHandle();
    void OnHandleTouch();
    void OnHandleDirChange(MoveDir dir);
    void OnHandleMove(const Handle::MoveParam& drag);
    void OnHandleCancelMove();
    void OnHandleEndMove(const Handle::MoveParam& drag);
    void OnHandleClick(engine::Vec2 world);

    bool IsForbidden(MoveDir dir) const { return limitDir && dir != *limitDir; }
    // The drag along its axis, as a part of the way to the next cell.
    float Progress(const Handle::MoveParam& drag) const;
    void Place(SceneRoleCard& view, MoveDir dir, float pro);
    // Ends when the role has arrived. `pro` is how far the player has drawn it already.
    CountDown Start(const RolePtr& role, const PlayerAction& action, float pro);
    void Step(MoveTarget& move);
    void Complete(const MoveTarget& move);
    void CheckStore();
    SceneRoleCard* RoleView(const RolePtr& role) const;

    engine::Ref<engine::Object> layer;
    std::vector<MoveTarget> movedCard;
    // What the running touch may do, and whether it has drawn the role from its cell.
    bool clickEnable = false, moveEnable = false, isDragged = false;
    SceneCardSelect cardSelect;
    // Gone with the run, and with it whatever was to happen in the next frame.
    Lifetime run;
    Lifetime life;
};

}  // namespace duskvale
