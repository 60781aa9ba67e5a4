#pragma once
#include "game/rules/cards/RoleEvents.h"
#include <functional>

namespace duskvale {

// Shows a role's health, hand and guard beside the board.
class UserGameInfoPanel {
  public:
    virtual ~UserGameInfoPanel() = default;
    virtual void Init(const RolePtr& role) = 0;
    virtual void SetHp(const RoleHpChangeData& change) = 0;
    virtual void SetMaxHp(const RoleMaxHpChangeData& change) = 0;
    virtual void SetHc(const HandCardChangeData& change) = 0;
    virtual void SetDoll(const RoleDollChangeData& change) = 0;

    // The one that it shows. An undone step puts another object in its place.
    RolePtr role;
};

// Brings the events of roles to the panels that show them.
class UserGameInfoManager {
  public:
    // The window of a run has been made. It tells the panel of the local player, or the opponent's; none while there is
    // no such panel.
    using Panels = std::function<UserGameInfoPanel*(bool isMe)>;
    static void Init(Panels panels);
    // None while the role has no panel.
    static UserGameInfoPanel* GetUserGameInfoPanel(const RoleCard& role);
};

}  // namespace duskvale
