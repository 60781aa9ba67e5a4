#include "game/data/stores/DataManager.h"

#include "game/data/stores/AchieveData.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/ChapterData.h"
#include "game/data/stores/DayRewardData.h"
#include "game/data/stores/MallData.h"
#include "game/data/stores/SoulData.h"
#include "game/data/stores/UserCardsData.h"
#include "game/data/stores/UserCollectInfo.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/data/stores/UserJiYiPartData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/data/stores/UserRoleData.h"

namespace duskvale {
namespace {

template <class Store>
void Load(const char* name) {
    PlayerPrefsTools::InitSaveNode<Store>(name);
}
template <class Store>
int Version() {
    return Store::Instance ? Store::Instance->version : 0;
}

struct Row {
    const char* name;  // of its save
    void (*load)(const char* name);
    int (*version)();
    int SaveDataVersion::*block;  // where the server is told the version; none: it always sends this block whole
};
template <class Store>
constexpr Row Of(const char* name, int SaveDataVersion::*block = nullptr) {
    return {name, Load<Store>, Version<Store>, block};
}

using Block = SaveDataVersion;
constexpr Row stores[] = {
    Of<UserLocalData>("local"),
    Of<UserInfoData>("user", &Block::userInfoVersion),
    Of<UserCardsData>("card", &Block::cardInfoVersion),
    Of<UserGoodsData>("goods", &Block::gameGoodsVersion),
    Of<AchieveData>("achieve", &Block::achieveVersion),
    Of<UserMonsterData>("monster", &Block::monsterVersion),
    Of<UserJiYiPartData>("jiyi", &Block::jyPartVersion),
    Of<UserRoleData>("role", &Block::roleInfoVersion),
    Of<ChapterData>("cdata", &Block::chapterInfoVersion),
    Of<UserFuWenData>("fuwen", &Block::fuWenVersion),
    Of<UserCollectInfo>("collect", &Block::collectVersion),
    Of<DayRewardData>("drd"),
    Of<MallData>("mall"),
    Of<CardSetData>("cardSet", &Block::cardSetVersion),
    Of<SoulData>("soul"),
};

}  // namespace

SaveDataVersion DataManager::netVersion;
static const ResetWithPlayer reset(DataManager::netVersion);

void DataManager::LoadLocalData() {
    for (const Row& store : stores) store.load(store.name);
}

SaveDataVersion DataManager::LocalVersions() {
    SaveDataVersion versions;
    for (const Row& store : stores)
        if (store.block) versions.*store.block = store.version();
    return versions;
}

bool DataManager::IsPlayable() {
    return UserInfoData::Instance && UserRoleData::Instance && !UserRoleData::Instance->roles.empty() &&
           ChapterData::Instance && ChapterData::Instance->ChapterNodeLockState(1, 1, LevelDifficultyMode::Normal) &&
           CardSetData::GetNowUse();
}

}  // namespace duskvale
