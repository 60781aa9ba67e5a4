#pragma once
#include <string>

namespace duskvale {

class HttpEventConfig;
struct NetEventData;
enum class RequestEnd;

// The handlers of the server's answers, one a response code (see NetTables). They put the player's stores in step with
// the server and tell the screens through the event bus or NetHost.
class ReceiveEventLogic {
  public:
    // For envelopes whose status is not 0, unless their handler has words of its own.
    static void DoErrorCodeHandle(const NetEventData& event);
    // What became of a request. When it got no answer, because the server or the network is gone, this sees to it that
    // the game is in step again once they are back.
    static void RequestEnded(const HttpEventConfig& at, const std::string& data, RequestEnd end);

    // Login and sync, in ReceiveLogin.cpp.
    static void LoginResult(const NetEventData& event);
    static void LoginExpired(const NetEventData& event);
    static void OtherLogined(const NetEventData& event);
    static void SyncPlayerDataResult(const NetEventData& event);
    static void Zones(const NetEventData& event);

    // The player's data: whole blocks and changes, in ReceiveData.cpp.
    static void SyncUserInfo(const NetEventData& event);
    static void SyncAchieveData(const NetEventData& event);
    static void AchieveDataChange(const NetEventData& event);
    static void SyncJiYiData(const NetEventData& event);
    static void JiYiDataChange(const NetEventData& event);
    static void SyncMonsterData(const NetEventData& event);
    static void UpdateMonsterData(const NetEventData& event);
    static void SyncCollectData(const NetEventData& event);
    static void CollectUpdate(const NetEventData& event);
    static void SyncGoodsInfo(const NetEventData& event);
    static void GoodsInfoChange(const NetEventData& event);
    static void SyncFuWenData(const NetEventData& event);
    static void UpdateFuWenData(const NetEventData& event);
    static void SyncRoleData(const NetEventData& event);
    static void RoleDataChange(const NetEventData& event);
    static void SyncCardData(const NetEventData& event);
    static void UpdateCardData(const NetEventData& event);
    static void SyncChapterData(const NetEventData& event);
    static void UpdateChapterData(const NetEventData& event);
    static void ResetStatisticsData(const NetEventData& event);
    static void StatisticsDataUpdate(const NetEventData& event);
    static void SyncCardSetData(const NetEventData& event);
    static void CardSetDataUpdate(const NetEventData& event);
    static void SwitchCardSet(const NetEventData& event);

    // Runs, rewards and services, in ReceiveServices.cpp.
    static void GameStart(const NetEventData& event);
    static void GameOver(const NetEventData& event);
    static void RewardResult(const NetEventData& event);
    static void RoleUpgradeResult(const NetEventData& event);
    static void CheckCodeSendSuc(const NetEventData& event);
    static void CardScore(const NetEventData& event);
    static void RefreshHunHuo(const NetEventData& event);
    static void DayTaskStatusChange(const NetEventData& event);
    static void WeekTaskStatusChange(const NetEventData& event);
    static void LoginTaskStatusChange(const NetEventData& event);
    static void UserActiveRewardChange(const NetEventData& event);
    static void SoulProduceChange(const NetEventData& event);
    static void MallChange(const NetEventData& event);
    static void MTimeChange(const NetEventData& event);
    static void UserShenMiMallChange(const NetEventData& event);
    static void UserHuanShiMallChange(const NetEventData& event);
    static void UserLiBaoMallChange(const NetEventData& event);
};

}  // namespace duskvale
