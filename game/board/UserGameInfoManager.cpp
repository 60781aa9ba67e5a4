#include "game/board/UserGameInfoManager.h"

#include "game/board/RunScreen.h"
#include "game/data/Constants.h"
#include "game/framework/base/EM.h"

namespace duskvale {
namespace {

template <class Change>
void Listen(std::shared_ptr<void> life, const char* event, void (UserGameInfoPanel::*show)(const Change&)) {
    EM::Add(event, {life, [show](const std::string&, const std::any& payload) {
                        const auto* change = std::any_cast<Change>(&payload);
                        const auto role =
                            change ? std::dynamic_pointer_cast<RoleCard>(CardPtr(change->roleCard)) : nullptr;
                        UserGameInfoPanel* panel = role ? UserGameInfoManager::GetUserGameInfoPanel(*role) : nullptr;
                        if (!panel) return;
                        panel->role = role;
                        (panel->*show)(*change);
                    }});
}

}  // namespace

void UserGameInfoManager::Init() {
    // The listeners of the last time end with it.
    static std::shared_ptr<void> life;
    life = std::make_shared<char>();
    Listen(life, Constants::RoleEvent::RoleHpChange, &UserGameInfoPanel::SetHp);
    Listen(life, Constants::RoleEvent::RoleMaxHpChange, &UserGameInfoPanel::SetMaxHp);
    Listen(life, Constants::RoleEvent::RoleHandCardChange, &UserGameInfoPanel::SetHc);
    Listen(life, Constants::RoleEvent::RoleDollUpdate, &UserGameInfoPanel::SetDoll);
}

UserGameInfoPanel* UserGameInfoManager::GetUserGameInfoPanel(const RoleCard& role) {
    if (!RunScreen::Now) return nullptr;
    const bool isMe = RoleCard::Me && RoleCard::Me->dataId == role.dataId;
    return isMe ? RunScreen::Now->Foot() : RunScreen::Now->Competitor();
}

}  // namespace duskvale
