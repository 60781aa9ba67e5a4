#include "game/net/NetTables.h"

#include "engine/base/Log.h"
#include "game/data/Constants.h"
#include "game/net/ReceiveEventLogic.h"
#include "game/protocol/Codes.h"

namespace duskvale {

std::map<std::string, HttpEventConfig> NetTables::Routes() {
    namespace Names = Constants::SendEventName;
    constexpr bool token = true;
    constexpr bool mask = true;
    return {
        {Names::Login, {"loginZone", "POST", !token, mask}},
        {Names::LoginAccount, {"loginAccount", "POST", !token, mask}},
        {Names::SyncPlayerData, {"sd/syncData", "GET", token, mask}},
        {Names::AchieveData, {"sd/achieveStat", "GET", token, !mask}},
        {Names::HunHuo, {"sd/hunhuo", "GET", token, !mask}},
        {Names::GameStart, {"gameStart", "PUT", token, mask}},
        {Names::RoleUpgrade, {"roleUpgrade", "POST", token, mask}},
        {Names::CardUpgrade, {"cardUpgrade", "POST", token, mask}},
        {Names::AdClick, {"ad/click", "POST", token, !mask}},
        {Names::AdShow, {"ad/show", "POST", token, !mask}},
        {Names::AdReward, {"ad/reward", "GET", token, !mask}},
        {Names::JiYiPart, {"jyPart", "POST", token, mask}},
        {Names::GotSoul, {"soul", "POST", token, mask}},
        {Names::CollectReward, {"collectReward", "POST", token, mask}},
        {Names::GameOver, {"gameOver", "POST", token, !mask}},
        {Names::AchieveComplete, {"achieveComplete", "POST", token, !mask}},
        {Names::FuWenMerge, {"merge", "POST", token, mask}},
        {Names::FuWenEquip, {"equipFuWen", "POST", token, mask}},
        {Names::CardScore, {"sd/cardScore", "GET", token, !mask}},
        {Names::SoulReward, {"getSoulReward", "POST", token, mask}},
        {Names::SycSoulReward, {"sycSoulReward", "POST", token, mask}},
        {Names::TaskData, {"taskData", "POST", token, mask}},
        {Names::MallData, {"sd/mallData", "GET", token, mask}},
        {Names::RefreshMall, {"refreshMall", "POST", token, mask}},
        {Names::BuyGoods, {"buyGoods", "POST", token, mask}},
        {Names::ReceiveTaskReward, {"receiveTaskReward", "POST", token, mask}},
        {Names::UpdateAdornment, {"adornment", "POST", token, mask}},
        {Names::UpdateNickname, {"nickname", "POST", token, mask}},
        {Names::LoginCode, {"loginCode", "GET", !token, mask}},
        {Names::BindCode, {"bindCode", "GET", token, mask}},
        {Names::BindPhoneNo, {"bindPhone", "POST", token, mask}},
        {Names::TodayChallenge, {"sd/todayChallenge", "GET", token, mask}},
        {Names::RefreshStore, {"refreshStore", "POST", token, mask}},
        {Names::RankData, {"sd/rank", "POST", token, !mask}},
        {Names::InitRankData, {"sd/rankInit", "GET", token, !mask}},
        {Names::GuideComplete, {"guide", "POST", token, !mask}},
        {Names::GuideStepComplete, {"guideStep", "POST", token, !mask}},
        {Names::EditCardSet, {"cardset", "POST", token, mask}},
        {Names::NodeReward, {"nodeReward", "POST", token, mask}},
        {Names::PostAge, {"age", "POST", token, !mask}},
        {Names::ChangeCardSet, {"changeCardSet", "POST", token, mask}},
        {Names::SendChouKa, {"lottery", "POST", token, !mask}},
        {Names::UnlockRole, {"unlockRole", "POST", token, mask}},
        {Names::LotteryData, {"sd/lottery", "GET", token, !mask}},
        {Names::UpgradeFuWen, {"fuWenUpgrade", "POST", token, mask}},
        {Names::FuWenHuiShou, {"fuWenRetrieve", "POST", token, mask}},
        {Names::PvpReport, {"pvpReport", "POST", token, mask}},
        {Names::ReceiveActiveReward, {"receiveActiveReward", "GET", token, mask}},
        {Names::GetUserSupplyRewardData, {"getUserActiveStatus", "GET", token, mask}},
        {Names::GetZones, {"getZones", "GET", token, mask}},
        {Names::MailList, {"mail/list", "GET", token, mask}},
        {Names::ReadMail, {"mail/read", "POST", token, mask}},
        {Names::MailGoods, {"mail/reward", "POST", token, mask}},
        {Names::DelMail, {"mail/del", "POST", token, mask}},
    };
}

void NetTables::RegisterHandlers() {
    namespace Codes = Constants::ReceiveEventCode;
    using Logic = ReceiveEventLogic;
    // Services whose screens register their own handler; until then their answers are only noted.
    const auto later = [](const NetEventData& event) {
        if (event.code != 0) return Logic::DoErrorCodeHandle(event);
        engine::Log::Warning("事件尚未处理:" + std::to_string(event.eventCode));
    };
    const auto errorOnly = [](const NetEventData& event) {
        if (event.code != 0) Logic::DoErrorCodeHandle(event);
    };
    const auto nothing = [](const NetEventData&) {};
    const std::pair<int, NetEventManager::Handler> handlers[] = {
        {NetEventData::Refusal, Logic::LoginExpired},
        {Codes::OtherLogined, Logic::OtherLogined},
        {Codes::LoginResult, Logic::LoginResult},
        {Codes::UpgradeCardResult, later},
        {Codes::MergeResult, nothing},
        {Codes::CheckCodeSendSuc, Logic::CheckCodeSendSuc},
        {Codes::RankData, later},
        {Codes::TodayChallenge, later},
        {Codes::StoreRefreshResult, later},
        {Codes::BuyGoodsResult, later},
        {Codes::UnlockRoleResult, errorOnly},
        {Codes::ChouKaReceived, later},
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
        {Codes::LotteryData, later},
        {Codes::UserMailList, later},
        {Codes::MailInfo, later},
        {Codes::MailRewardResult, later},
        {Codes::MailDelResult, later},
        {Codes::FuWenUpgradeResult, errorOnly},
        {Codes::UserGoodsChangeResult, Logic::GoodsInfoChange},
        {Codes::SyncDataResult, Logic::SyncPlayerDataResult},
        {Codes::RewardResult, Logic::RewardResult},
        {Codes::RoleUpgradeResult, Logic::RoleUpgradeResult},
        {Codes::GameStart, Logic::GameStart},
        {Codes::AdCheckResult, later},
        {Codes::GameOver, Logic::GameOver},
        {Codes::GetSoulReward, later},
        {Codes::CardScore, later},
        {Codes::DayTaskStatusChange, Logic::DayTaskStatusChange},
        {Codes::WeekTaskStatusChange, Logic::WeekTaskStatusChange},
        {Codes::LoginTaskStatusChange, Logic::LoginTaskStatusChange},
        {Codes::MallChange, Logic::MallChange},
        {Codes::UserShenMiMallChange, Logic::UserShenMiMallChange},
        {Codes::MTimeChange, Logic::MTimeChange},
        {Codes::SoulProduceChange, Logic::SoulProduceChange},
        {Codes::PvpReport, later},
        {Codes::UserHuanShiMallChange, Logic::UserHuanShiMallChange},
        {Codes::UserLiBaoMallChange, Logic::UserLiBaoMallChange},
        {Codes::UserActiveRewardChange, later},
        {Codes::OrderWaitPay, nothing},
        {Codes::Zones, Logic::Zones},
        {Codes::UserInfo, Logic::SyncUserInfo},
        {Codes::TokenError, Logic::OtherLogined},
    };
    for (const auto& [code, handler] : handlers) NetEventManager::RegisterEvent(code, handler);
}

void NetTables::NetInit(engine::HttpClient& client) {
    HttpEventSender::Init(Constants::server, Routes(), client, ReceiveEventLogic::RequestEnded);
    RegisterHandlers();
}

}  // namespace duskvale
