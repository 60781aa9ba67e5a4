#include "game/net/SendEventLogic.h"

#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/Constants.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/save/SerializeUtils.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/Outbox.h"
#include "game/net/platform/LocalAccount.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/protocol/records/AdDataVo.h"
#include "game/protocol/records/CardSetNode.h"
#include "game/protocol/records/LoginRecords.h"
#include "game/protocol/records/RunRecords.h"
#include "game/protocol/records/TaskRecords.h"

namespace duskvale {
namespace {

using engine::Json;
namespace Names = Constants::SendEventName;

void Ask(const char* name, const std::string& data = {}) {
    if (Outbox::IsLasting(name)) Outbox::Keep(name, data);
    NetEventManager::SendEvent(name, data);
}

void Ask(const char* name, std::int64_t number) {
    Ask(name, std::to_string(number));
}

void AskJson(const char* name, const Json& data) {
    Ask(name, SerializeUtils::JsonSerialize(data));
}

// What every login tells about the device and its platform account.
LoginVo PlatformLogin() {
    LoginVo login;
    login.channelId = PlatformConfig::Load().ChannelId();
    login.channelUserId = GlobalData::NowPlatformUserId;
    login.deviceId = LocalAccount::Load().deviceId;
    login.versionCode = Tools::VersionToInt(Constants::GameVersion);
    login.sId = GlobalData::NowSessionId;
    return login;
}

bool CheckPhone(const std::string& phoneNo) {
    // 13, 14, 15 and 18 are in use, of 17 those from 172 on.
    const bool isNumber = phoneNo.size() == 11 && phoneNo.find_first_not_of("0123456789") == std::string::npos;
    const std::string_view start = std::string_view(phoneNo).substr(0, 3);
    const bool isInUse =
        isNumber && start[0] == '1' &&
        (std::string_view("3458").find(start[1]) != std::string_view::npos || (start >= "172" && start <= "179"));
    if (isInUse) return true;
    NetHost::Now().Tip("请输入正确的手机号");
    return false;
}

Json Ranks(const std::vector<int>& triples, bool isEndless) {
    constexpr int endlessRank = 4;
    Json list = Json::array();
    for (std::size_t i = 0; i + 2 < triples.size(); i += 3) {
        Json rank = Json::object();
        rank["rankType"] = isEndless ? endlessRank : triples[i];
        if (isEndless) rank["subType"] = triples[i];
        rank["start"] = triples[i + 1];
        rank["end"] = triples[i + 2];
        rank["self"] = 1;
        list.push_back(std::move(rank));
    }
    return list;
}

}  // namespace

void SendEventLogic::LoginServer() {
    LoginVo login = PlatformLogin();
    if (GlobalData::Instance) login.userId = GlobalData::Instance->nowUserId;
    AskJson(Names::LoginAccount, engine::ToJson(login));
}
void SendEventLogic::LoginGameServer(int zoneId) {
    LoginVo login = PlatformLogin();
    login.zoneId = zoneId;
    Login(login);
}
void SendEventLogic::AccountLogin(const std::string& phoneNo, const std::string& code) {
    LoginVo login = PlatformLogin();
    login.loginType = 1;
    login.account = phoneNo;
    login.code = code;
    Login(login);
}
void SendEventLogic::Login(const LoginVo& login) {
    AskJson(Names::Login, engine::ToJson(login));
}
void SendEventLogic::SyncPlayerData(bool whole) {
    AskJson(Names::SyncPlayerData, engine::ToJson(whole ? SaveDataVersion() : DataManager::LocalVersions()));
}
void SendEventLogic::GetLotteryData() {
    Ask(Names::LotteryData);
}
void SendEventLogic::GetHunHuo() {
    Ask(Names::HunHuo);
}

void SendEventLogic::GameStart(const GameStartReq& request) {
    AskJson(Names::GameStart, engine::ToJson(request));
}
void SendEventLogic::GameOver(GameOverReq request, const std::map<std::string, std::string>& gameData) {
    request.gameData = Tools::EncodeStringData(Json(gameData), true);
    AskJson(Names::GameOver, engine::ToJson(request));
}
void SendEventLogic::RefreshStore(int refreshCount) {
    Ask(Names::RefreshStore, refreshCount);
}
void SendEventLogic::AchieveComplete(int achieveId) {
    if (NetHost::Now().IsTutorialRun()) return;
    if (AchieveData::AchieveStat(achieveId)) {
        engine::Log::Info("成就" + std::to_string(achieveId) + "已完成");
        return;
    }
    Ask(Names::AchieveComplete, achieveId);
}
void SendEventLogic::JiYiPartCollect(int partId) {
    Ask(Names::JiYiPart, partId);
}
void SendEventLogic::SoulCollect(int monsterId) {
    Ask(Names::GotSoul, monsterId);
}

void SendEventLogic::RoleUpgrade(int roleId) {
    Ask(Names::RoleUpgrade, roleId);
}
void SendEventLogic::UnlockRole(int roleId) {
    Ask(Names::UnlockRole, roleId);
}
void SendEventLogic::CardUpgrade(int cardId, int level) {
    AskJson(Names::CardUpgrade, Json::array({cardId, level}));
}
void SendEventLogic::FuWenEquip(int roleId, int fuWenId, int slotIndex) {
    AskJson(Names::FuWenEquip, {{"roleId", roleId}, {"fuWenId", fuWenId}, {"slotIndex", slotIndex}});
}
void SendEventLogic::FuWenUpgrade(int itemId) {
    Ask(Names::UpgradeFuWen, itemId);
}
void SendEventLogic::FuWenHuiShou(const std::vector<int>& itemIds) {
    AskJson(Names::FuWenHuiShou, itemIds);
}
void SendEventLogic::EditCardSet(const CardSetNode& set) {
    AskJson(Names::EditCardSet, engine::ToJson(set));
}
void SendEventLogic::SwitchCardSet(int setId) {
    Ask(Names::ChangeCardSet, setId);
}
void SendEventLogic::CollectReward(const std::vector<int>& rewardIds) {
    if (!rewardIds.empty()) AskJson(Names::CollectReward, rewardIds);
}
void SendEventLogic::GetSoulReward() {
    Ask(Names::SoulReward);
}
void SendEventLogic::SycSoulReward() {
    Ask(Names::SycSoulReward);
}
void SendEventLogic::ChouKa(int lotteryId, int count, bool isFree) {
    AskJson(Names::SendChouKa, {{"lotteryId", lotteryId}, {"count", count}, {"f", isFree ? 1 : 0}});
}
void SendEventLogic::ChapterNodeReward(int chapter, int node, int difficult) {
    AskJson(Names::NodeReward, {{"chapter", chapter}, {"node", node}, {"difficult", difficult}});
}
void SendEventLogic::GetTodayChallenge() {
    Ask(Names::TodayChallenge);
}
void SendEventLogic::GetMallData(int version, int mallType) {
    engine::Log::Info("刷新商店数据");
    AskJson(Names::MallData, {{"version", version}, {"mallType", mallType}});
}
void SendEventLogic::RefreshMall(int version) {
    Ask(Names::RefreshMall, version);
}
void SendEventLogic::BuyGoods(int mallGoodsId) {
    Ask(Names::BuyGoods, mallGoodsId);
}

void SendEventLogic::UpdateNickname(const std::string& nickname) {
    Ask(Names::UpdateNickname, nickname);
}
void SendEventLogic::UpdateAdornment(int avatar, int avatarBorder, int roleBorder) {
    AskJson(Names::UpdateAdornment, Json::array({avatar, avatarBorder, roleBorder}));
}
void SendEventLogic::LoginCode(const std::string& phoneNo) {
    if (CheckPhone(phoneNo)) AskJson(Names::LoginCode, Json::object({{"phoneNo", phoneNo}}));
}
void SendEventLogic::BindCode(const std::string& phoneNo) {
    if (CheckPhone(phoneNo)) AskJson(Names::BindCode, Json::object({{"phoneNo", phoneNo}}));
}
void SendEventLogic::BindPhoneNo(const std::string& phoneNo, const std::string& code) {
    if (!CheckPhone(phoneNo)) return;
    if (code.size() != 4 && code.size() != 6) return NetHost::Now().Tip("请输入正确的验证码");
    AskJson(Names::BindPhoneNo, {{"phoneNo", phoneNo}, {"code", code}});
}
void SendEventLogic::RefreshTaskData() {
    engine::Log::Info("刷新任务数据");
    Ask(Names::TaskData);
}
void SendEventLogic::ReceiveTaskReward(const std::string& taskType, int taskId) {
    ReceiveTaskRewardVo request;
    request.taskType = taskType;
    request.taskId = taskId;
    AskJson(Names::ReceiveTaskReward, engine::ToJson(request));
}
void SendEventLogic::ReceiveActiveReward() {
    Ask(Names::ReceiveActiveReward);
}
void SendEventLogic::GetUserSupplyRewardData() {
    Ask(Names::GetUserSupplyRewardData);
}
void SendEventLogic::GuideComplete(std::int64_t guideState) {
    Ask(Names::GuideComplete, guideState);
}
void SendEventLogic::GuideStepComplete(const std::string& guideKey, int step) {
    AskJson(Names::GuideStepComplete, {{"guideKey", guideKey}, {"step", step}});
}
void SendEventLogic::GetMailList() {
    Ask(Names::MailList);
}
void SendEventLogic::ReadMail(int mailId) {
    Ask(Names::ReadMail, mailId);
}
void SendEventLogic::GetMailGoods(const std::vector<int>& mailIds) {
    AskJson(Names::MailGoods, mailIds);
}
void SendEventLogic::DelMail(const std::vector<int>& mailIds) {
    AskJson(Names::DelMail, mailIds);
}
void SendEventLogic::GetRankData(const std::vector<int>& triples) {
    AskJson(Names::RankData, Ranks(triples, false));
}
void SendEventLogic::GetEndlessRankData(const std::vector<int>& triples) {
    AskJson(Names::RankData, Ranks(triples, true));
}
void SendEventLogic::GetPvpReports(int version) {
    Ask(Names::PvpReport, version);
}
void SendEventLogic::AdClick(const AdDataVo& ad) {
    AskJson(Names::AdClick, engine::ToJson(ad));
}
void SendEventLogic::AdShow(const AdDataVo& ad) {
    AskJson(Names::AdShow, engine::ToJson(ad));
}
void SendEventLogic::AdReward(const std::string& busNo, int type, const std::map<std::string, std::string>& extra) {
    Json request = Json(extra);
    if (request.is_null()) request = Json::object();
    request["busNo"] = busNo;
    request["type"] = std::to_string(type);
    AskJson(Names::AdReward, request);
}

}  // namespace duskvale
