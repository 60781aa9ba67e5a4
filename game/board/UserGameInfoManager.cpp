/*
 * Routes four kinds of role change to the panel of the role they concern. Init stores the lookup
 * and registers the listeners; each event then asks GetUserGameInfoPanel for the panel and calls
 * the matching setter on it.
 */
#include "game/board/UserGameInfoManager.h"

#include "game/framework/base/EM.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {
namespace {

UserGameInfoManager::Panels panelOf;

template <class Change>
void Listen(const Lifetime& life, void (UserGameInfoPanel::*show)(const Change&)) {
    EM::Add<Change>(life, [show](const Change& change) {
        const auto role = std::dynamic_pointer_cast<RoleCard>(CardPtr(change.roleCard));
        UserGameInfoPanel* panel = role ? UserGameInfoManager::GetUserGameInfoPanel(*role) : nullptr;
        if (!panel) return;
        // Set before the fast-mode return, so the panel follows the newest role object even while
        // it shows nothing.
        panel->role = role;
        // It shows the outcome when the match has been caught up.
        if (BaseMapData::isFastMode) return;
        (panel->*show)(change);
    });
}

}  // namespace

void UserGameInfoManager::Init(Panels panels) {
    panelOf = std::move(panels);
    // The listeners of the last time end with it.
    static std::unique_ptr<Lifetime> life;
    life = std::make_unique<Lifetime>();
    Listen(*life, &UserGameInfoPanel::SetHp);
    Listen(*life, &UserGameInfoPanel::SetMaxHp);
    Listen(*life, &UserGameInfoPanel::SetHc);
    Listen(*life, &UserGameInfoPanel::SetDoll);
}

UserGameInfoPanel* UserGameInfoManager::GetUserGameInfoPanel(const RoleCard& role) {
    if (!panelOf) return nullptr;
    // Compared by dataId, not by address, so another object for the same role still counts as the
    // local player.
    const bool isMe = RoleCard::Me && RoleCard::Me->dataId == role.dataId;
    return panelOf(isMe);
}

}  // namespace duskvale
