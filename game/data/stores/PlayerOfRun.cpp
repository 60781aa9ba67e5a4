#include "game/data/stores/PlayerOfRun.h"

#include "game/data/config/CardTables.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/data/stores/UserRoleData.h"

namespace duskvale {

GameStartResult WithPlayer(GameStartResult start) {
    PlayerFacts& player = start.player;
    // A match comes with those by which the server plays it.
    if (start.gameMode != GameMode::PvP)
        for (int id : UserCardsData::GetAllUserCardIds()) player.cardLevels[id] = UserCardsData::GetUserCardLv(id);
    if (const auto& roles = UserRoleData::Instance) {
        for (const auto& [id, role] : roles->roles) player.roleLevels[id] = role->lv;
    }
    for (const auto& [id, monster] : CardTables::AllMonsters()) {
        if (UserMonsterData::GetSoul(id) > 0) player.souls.insert(id);
        if (UserMonsterData::CheckUnlock(id)) player.monsters.insert(id);
    }
    player.fragments = UserJiYiPartData::Owned();
    const auto& user = UserInfoData::Instance;
    if (user && start.gameMode == GameMode::DailyChallenge) {
        for (StartRoleInfo& role : start.roleInfos) {
            role.roleBorder = user->roleBorder;
            role.avatar = user->avatar;
            role.avatarBorder = user->avatarBorder;
        }
    }
    return start;
}

}  // namespace duskvale
