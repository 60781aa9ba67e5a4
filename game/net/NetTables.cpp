#include "game/net/NetTables.h"

#include "game/framework/base/Release.h"
#include "game/net/HttpEventSender.h"
#include "game/net/ReceiveEventLogic.h"
#include "game/protocol/Codes.h"

namespace duskvale {

static NetTables::Handlers OwnHandlers() {
    namespace Codes = Constants::ReceiveEventCode;
    using Logic = ReceiveEventLogic;
    const auto errorOnly = [](const NetEventData& event) {
        if (event.code != 0) Logic::DoErrorCodeHandle(event);
    };
    const auto nothing = [](const NetEventData&) {};
    return {
        {NetEventData::Refusal, Logic::LoginExpired},
        {Codes::OtherLogined, Logic::OtherLogined},
        {Codes::LoginResult, Logic::LoginResult},
        {Codes::MergeResult, nothing},
        {Codes::CheckCodeSendSuc, Logic::CheckCodeSendSuc},
        {Codes::CardScore, Logic::CardScore},
        {Codes::UnlockRoleResult, errorOnly},
        {Codes::UserAchieveData, Logic::SyncAchieveData},
        {Codes::UserAchieveChange, Logic::AchieveDataChange},
        {Codes::UserJiYiData, Logic::SyncJiYiData},
        {Codes::UserJiYiChange, Logic::JiYiDataChange},
        {Codes::UserMonsterData, Logic::SyncMonsterData},
        {Codes::UserMonsterChange, Logic::UpdateMonsterData},
        {Codes::UserCollectData, Logic::SyncCollectData},
        {Codes::UserCollectChange, Logic::CollectUpdate},
        {Codes::UserGameGoodsData, Logic::SyncGoodsInfo},
        {Codes::HunHuoData, Logic::RefreshHunHuo},
        {Codes::UserFuWenData, Logic::SyncFuWenData},
        {Codes::UserFuWenChange, Logic::UpdateFuWenData},
        {Codes::UserRoleData, Logic::SyncRoleData},
        {Codes::UserRoleChange, Logic::RoleDataChange},
        {Codes::UserCardData, Logic::SyncCardData},
        {Codes::UserCardChange, Logic::UpdateCardData},
        {Codes::UserChapterData, Logic::SyncChapterData},
        {Codes::UserChapterChange, Logic::UpdateChapterData},
        {Codes::UserStatisticsData, Logic::ResetStatisticsData},
        {Codes::UserStatisticsChange, Logic::StatisticsDataUpdate},
        {Codes::UserCardSetData, Logic::SyncCardSetData},
        {Codes::UserCardSetChange, Logic::CardSetDataUpdate},
        {Codes::SwitchCardSet, Logic::SwitchCardSet},
        {Codes::FuWenUpgradeResult, errorOnly},
        {Codes::UserGoodsChangeResult, Logic::GoodsInfoChange},
        {Codes::SyncDataResult, Logic::SyncPlayerDataResult},
        {Codes::RewardResult, Logic::RewardResult},
        {Codes::RoleUpgradeResult, Logic::RoleUpgradeResult},
        {Codes::GameStart, Logic::GameStart},
        {Codes::GameOver, Logic::GameOver},
        {Codes::DayTaskStatusChange, Logic::DayTaskStatusChange},
        {Codes::WeekTaskStatusChange, Logic::WeekTaskStatusChange},
        {Codes::LoginTaskStatusChange, Logic::LoginTaskStatusChange},
        {Codes::UserActiveRewardChange, Logic::UserActiveRewardChange},
        {Codes::MallChange, Logic::MallChange},
        {Codes::UserShenMiMallChange, Logic::UserShenMiMallChange},
        {Codes::MTimeChange, Logic::MTimeChange},
        {Codes::SoulProduceChange, Logic::SoulProduceChange},
        {Codes::UserHuanShiMallChange, Logic::UserHuanShiMallChange},
        {Codes::UserLiBaoMallChange, Logic::UserLiBaoMallChange},
        {Codes::OrderWaitPay, nothing},
        {Codes::Zones, Logic::Zones},
        {Codes::UserInfo, Logic::SyncUserInfo},
        {Codes::TokenError, Logic::OtherLogined},
    };
}

void NetTables::NetInit(engine::HttpClient& client, const Handlers& ofScreens) {
    HttpEventSender::Init(Release::server, client, ReceiveEventLogic::RequestEnded);
    for (const auto& [code, handler] : OwnHandlers()) NetEventManager::RegisterEvent(code, handler);
    for (const auto& [code, handler] : ofScreens) NetEventManager::RegisterEvent(code, handler);
}

}  // namespace duskvale
