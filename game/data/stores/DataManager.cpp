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
int VersionOf() {
    return Store::Instance ? Store::Instance->version : 0;
}

template <class... Stores>
void Forget() {
    (Stores::Instance.reset(), ...);
}

}  // namespace

SaveDataVersion DataManager::netVersion;

void DataManager::LoadLocalData() {
    PlayerPrefsTools::InitSaveNode<UserLocalData>("local");
    PlayerPrefsTools::InitSaveNode<UserInfoData>("user");
    PlayerPrefsTools::InitSaveNode<UserCardsData>("card");
    PlayerPrefsTools::InitSaveNode<UserGoodsData>("goods");
    PlayerPrefsTools::InitSaveNode<AchieveData>("achieve");
    PlayerPrefsTools::InitSaveNode<UserMonsterData>("monster");
    PlayerPrefsTools::InitSaveNode<UserJiYiPartData>("jiyi");
    PlayerPrefsTools::InitSaveNode<UserRoleData>("role");
    PlayerPrefsTools::InitSaveNode<ChapterData>("cdata");
    PlayerPrefsTools::InitSaveNode<UserFuWenData>("fuwen");
    PlayerPrefsTools::InitSaveNode<UserCollectInfo>("collect");
    PlayerPrefsTools::InitSaveNode<DayRewardData>("drd");
    PlayerPrefsTools::InitSaveNode<MallData>("mall");
    PlayerPrefsTools::InitSaveNode<CardSetData>("cardSet");
    PlayerPrefsTools::InitSaveNode<SoulData>("soul");
}

SaveDataVersion DataManager::LocalVersions() {
    SaveDataVersion versions;
    versions.userInfoVersion = VersionOf<UserInfoData>();
    versions.cardInfoVersion = VersionOf<UserCardsData>();
    versions.chapterInfoVersion = VersionOf<ChapterData>();
    versions.gameGoodsVersion = VersionOf<UserGoodsData>();
    versions.achieveVersion = VersionOf<AchieveData>();
    versions.monsterVersion = VersionOf<UserMonsterData>();
    versions.jyPartVersion = VersionOf<UserJiYiPartData>();
    versions.roleInfoVersion = VersionOf<UserRoleData>();
    versions.fuWenVersion = VersionOf<UserFuWenData>();
    versions.collectVersion = VersionOf<UserCollectInfo>();
    versions.cardSetVersion = VersionOf<CardSetData>();
    return versions;
}

void DataManager::Reset() {
    Forget<UserLocalData, UserInfoData, UserCardsData, UserGoodsData, AchieveData, UserMonsterData, UserJiYiPartData,
           UserRoleData, ChapterData, UserFuWenData, UserCollectInfo, DayRewardData, MallData, CardSetData, SoulData>();
    UserMonsterData::BossCount = UserMonsterData::NormalCount = 0;
    SoulData::bossCount = SoulData::normalCount = 0;
    netVersion = {};
}

}  // namespace duskvale
