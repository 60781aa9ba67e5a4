#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/board/BoardPicture.h"
#include "game/board/Handle.h"
#include "game/board/SceneCardSelect.h"
#include "game/rules/border/Board.h"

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

    // The player's gestures, before anything else in a frame.
    virtual void ReadFinger() { Handle::Frame(); }
    // One step of the roles that are moving.
    virtual void Frame();
    bool IsMoving() const { return !movedCard.empty(); }

    // The board takes no new gesture now.
    bool CheckHandleDisable() const;
    // The view under a point of the canvas. None for a cell without a living card, unless asked for.
    ViewPtr GetCardByPosition(engine::Vec2 world, bool includeDead) const;

    // The run has raised the level of that kind of card.
    void CardUpgrade(int cardId);
    // In a match: marks the role whose turn it is, and no other.
    void ResetGameMark();
    // In a match: what the player tries is for his own turn. Says so when it is another's.
    void TellWhoseTurn() const;
    // The boss's view. Should the player's role stand in its place, the boss gets another one.
    ViewPtr GetBossViewForce(const MonsterPtr& boss);

    SceneCardSelect& select() { return *cardSelect; }

    // A guide asks for a move in this direction, and the board takes no other; none at all for None.
    std::optional<MoveDir> limitDir;

  protected:
    SceneCardManager(engine::Object& cardLayer, std::unique_ptr<SceneCardSelect> select);

    std::optional<Pick> Choose(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places) override;
    CountDown DrawWalk(const PlayerAction& action) override;
    CountDown BossIn(const MonsterPtr& boss) override;
    void DrawCleared() override;

    // Where an armed role aims, for as long as the way to the next cell has come that far.
    virtual void DrawAim(SceneRoleCard& view, MoveDir dir, float pro, const std::vector<ViewPtr>& targets);
    virtual void EndAim(SceneRoleCard& view);
    SceneRoleCard* RoleView(const RolePtr& role) const;
    bool IsForbidden(MoveDir dir) const { return limitDir && dir != *limitDir; }
    // The board may also have begun to move under the finger.
    bool IsRefused(MoveDir dir) const;
    // The opponent stands there, and the player has nothing to strike him with.
    bool LacksWeapon(MoveDir dir) const;
    // A drag along its axis, as a part of the way to the next cell.
    float Progress(const Handle::MoveParam& drag) const;
    // Draws the role so far towards the next cell, or aims its weapon.
    void Pull(SceneRoleCard& view, MoveDir dir, float pro);
    // Strikes or moves that way after a drag that has come so far; goes home where neither is possible.
    void Act(MoveDir dir, float pro);
    void GoHome();

    engine::Object& cardLayer() const { return *layer; }
    // How much of the way a role goes in a frame, and how much larger it is on it.
    float stride = 0.12f, rise = 0.2f;
    // A way that is closed gives only so much.
    float closedWay = 1 / 6.0f;

  private:
    void ListenToHandle();
    void OnHandleTouch();
    void OnHandleDirChange(MoveDir dir);
    void OnHandleMove(const Handle::MoveParam& drag);
    void OnHandleEndMove(const Handle::MoveParam& drag);
    void OnHandleClick(engine::Vec2 world);

    void Place(SceneRoleCard& view, MoveDir dir, float pro);
    // Ends when the role has arrived. `pro` is how far the player has drawn it already.
    CountDown Start(const RolePtr& role, const PlayerAction& action, float pro);
    void Step(MoveTarget& move);
    void Complete(const MoveTarget& move);
    void CheckStore();

    engine::Ref<engine::Object> layer;
    std::vector<MoveTarget> movedCard;
    // What the running touch may do, and whether it has drawn the role from its cell.
    bool clickEnable = false, moveEnable = false, isDragged = false;
    std::unique_ptr<SceneCardSelect> cardSelect;
    Lifetime life;
};

}  // namespace duskvale
