#pragma once
#include "game/rules/Fwd.h"

namespace duskvale {

// Something that takes the local player's role out of the player's hands. The newest valid handler moves it whenever
// the board is idle after an operation.
class AutoModeHandler {
  public:
    virtual ~AutoModeHandler() = default;
    virtual bool CheckValid() const = 0;
    // Makes one move.
    virtual void AutoOperate(const RolePtr& roleCard) = 0;

    // Handlers that have become invalid are dropped on the way.
    static AutoModeHandler* NowHandler();
    static void AddHandler(AutoModeHandler* handler);
    static void RemoveHandler(AutoModeHandler* handler);
};

// Madness: a random legal move each turn.
class CrazyAutoMode : public AutoModeHandler {
  public:
    static CrazyAutoMode Instance;
    bool CheckValid() const override;
    void AutoOperate(const RolePtr& roleCard) override;
};

}  // namespace duskvale
