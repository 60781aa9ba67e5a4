#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace duskvale {

struct AdDataVo;
struct CardSetNode;
struct GameOverReq;
struct GameStartReq;
struct LoginVo;

// Everything that the game asks of its server, one operation a request. Answers come later, as events of
// ReceiveEventLogic that change the player's stores.
class SendEventLogic {
  public:
    // Login and data.
    static void LoginServer();
    static void LoginGameServer(int zoneId);
    static void AccountLogin(const std::string& phoneNo, const std::string& code);
    static void Login(const LoginVo& login);
    // What is newer on the server than here, or everything.
    static void SyncPlayerData(bool whole = false);
    static void GetLotteryData();
    static void GetHunHuo();

    // Runs. The packed map of the run's numbers is made here from `gameData`.
    static void GameStart(const GameStartReq& request);
    static void GameOver(GameOverReq request, const std::map<std::string, std::string>& gameData);
    static void RefreshStore(int refreshCount);
    static void AchieveComplete(int achieveId);
    static void JiYiPartCollect(int partId);
    static void SoulCollect(int monsterId);

    // Progression and shops.
    static void RoleUpgrade(int roleId);
    static void UnlockRole(int roleId);
    static void CardUpgrade(int cardId, int level);
    // Taking a rune off passes role 0 and slot -1.
    static void FuWenEquip(int roleId, int fuWenId, int slotIndex);
    static void FuWenUpgrade(int itemId);
    static void FuWenHuiShou(const std::vector<int>& itemIds);
    static void EditCardSet(const CardSetNode& set);
    static void SwitchCardSet(int setId);
    static void CollectReward(const std::vector<int>& rewardIds);
    static void GetSoulReward();
    static void SycSoulReward();
    static void ChouKa(int lotteryId, int count, bool isFree);
    static void ChapterNodeReward(int chapter, int node, int difficult);
    static void GetTodayChallenge();
    static void GetMallData(int version, int mallType);
    static void RefreshMall(int version);
    static void BuyGoods(int mallGoodsId);

    // Account, tasks, mail, leaderboards and advertisements.
    static void UpdateNickname(const std::string& nickname);
    static void UpdateAdornment(int avatar, int avatarBorder, int roleBorder);
    static void LoginCode(const std::string& phoneNo);
    static void BindCode(const std::string& phoneNo);
    static void BindPhoneNo(const std::string& phoneNo, const std::string& code);
    static void RefreshTaskData();
    static void ReceiveTaskReward(const std::string& taskType, int taskId);
    static void ReceiveActiveReward();
    static void GetUserSupplyRewardData();
    static void GuideComplete(std::int64_t guideState);
    static void GuideStepComplete(const std::string& guideKey, int step);
    static void GetMailList();
    static void ReadMail(int mailId);
    static void GetMailGoods(const std::vector<int>& mailIds);
    static void DelMail(const std::vector<int>& mailIds);
    // Whole triples: rank type (in endless lists: sub-type), first and last rank.
    static void GetRankData(const std::vector<int>& triples);
    static void GetEndlessRankData(const std::vector<int>& triples);
    static void GetPvpReports(int version);
    static void AdClick(const AdDataVo& ad);
    static void AdShow(const AdDataVo& ad);
    static void AdReward(const std::string& busNo, int type, const std::map<std::string, std::string>& extra = {});
};

}  // namespace duskvale
