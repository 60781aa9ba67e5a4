#include "game/ui/collection/Collected.h"

#include "game/data/config/CfgManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/rules/cards/CardFactory.h"

namespace duskvale {

Collected Collected::Of(CollectionCfg::Type type) {
    switch (type) {
        case CollectionCfg::Fragments:
            return {UserJiYiPartData::NowCount(), JiYiCfgManager::GetPartCount()};
        case CollectionCfg::Monsters:
            return {UserMonsterData::BossCount + UserMonsterData::NormalCount, MonsterManager::GetSoulCount()};
        case CollectionCfg::Achievements:
            return {AchieveData::GetCompleteCount(), static_cast<int>(CfgManager::GetAllAchieve().size())};
    }
    return {};
}

bool HasNewReward(CollectionCfg::Type type) {
    return CollectionCfgManager::HasNewReward(type, Collected::Of(type).now, UserCollectInfo::CheckState);
}

}  // namespace duskvale
