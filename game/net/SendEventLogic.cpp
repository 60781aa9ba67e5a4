#include "game/net/SendEventLogic.h"

#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/base/Release.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "game/net/HttpEventSender.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/Outbox.h"
#include "game/net/ReceiveEventLogic.h"
#include "game/net/platform/LocalAccount.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

LoginVo PlatformLogin() {
    LoginVo login = SendEventLogic::DeviceLogin();
    login.channelUserId = GlobalData::NowPlatformUserId;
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

Requests::GetRankData Ranks(const std::vector<int>& triples, bool isEndless) {
    constexpr int endlessRank = 4;
    Requests::GetRankData request;
    for (std::size_t i = 0; i + 2 < triples.size(); i += 3) {
        auto& piece = request.pieces.emplace_back();
        piece.rankType = isEndless ? endlessRank : triples[i];
        if (isEndless) piece.subType = triples[i];
        piece.start = triples[i + 1];
        piece.end = triples[i + 2];
    }
    return request;
}

}  // namespace

void SendEventLogic::Send(const HttpEventConfig& at, const std::string& text) {
    if (at.Is(HttpEventConfig::Lasting)) {
        Outbox::Keep(at, text);
        // The run goes on until the screen is covered after a logout, and while a login is renewed. What it still
        // brings is sent after the next login, and nobody waits for it until then.
        if (Outbox::Instance && NetEventManager::LoginToken.empty())
            return ReceiveEventLogic::RequestEnded(at, text, RequestEnd::Refused);
    }
    NetEventManager::SendEvent(at.name, text);
}

LoginVo SendEventLogic::DeviceLogin() {
    LoginVo login;
    login.channelId = PlatformConfig::Load().ChannelId();
    login.deviceId = LocalAccount::Load().deviceId;
    login.versionCode = Tools::VersionToInt(Release::GameVersion);
    return login;
}

void SendEventLogic::LoginServer() {
    LoginVo login = PlatformLogin();
    if (GlobalData::Instance) login.userId = GlobalData::Instance->nowUserId;
    Ask(Requests::LoginAccount{login});
}
void SendEventLogic::LoginGameServer(int zoneId) {
    LoginVo login = PlatformLogin();
    login.zoneId = zoneId;
    Ask(Requests::Login{login});
}
void SendEventLogic::AccountLogin(const std::string& phoneNo, const std::string& code) {
    LoginVo login = PlatformLogin();
    login.loginType = 1;
    login.account = phoneNo;
    login.code = code;
    Ask(Requests::Login{login});
}
void SendEventLogic::SyncPlayerData(bool whole) {
    Ask(Requests::SyncPlayerData{whole ? SaveDataVersion() : DataManager::LocalVersions()});
}

void SendEventLogic::GameOver(GameOverReq report, const std::map<std::string, std::string>& gameData) {
    report.gameData = Tools::EncodeStringData(engine::Json(gameData), true);
    Ask(Requests::GameOver{std::move(report)});
}
void SendEventLogic::AchieveComplete(int achieveId) {
    if (NetHost::Now().IsTutorialRun()) return;
    if (AchieveData::AchieveStat(achieveId)) {
        engine::Log::Info("成就" + std::to_string(achieveId) + "已完成");
        return;
    }
    Ask(Requests::AchieveComplete{achieveId});
}
void SendEventLogic::CollectReward(const std::vector<int>& rewardIds) {
    if (!rewardIds.empty()) Ask(Requests::CollectReward{rewardIds});
}

void SendEventLogic::LoginCode(const std::string& phoneNo) {
    if (CheckPhone(phoneNo)) Ask(Requests::LoginCode{phoneNo});
}
void SendEventLogic::BindCode(const std::string& phoneNo) {
    if (CheckPhone(phoneNo)) Ask(Requests::BindCode{phoneNo});
}
void SendEventLogic::BindPhoneNo(const std::string& phoneNo, const std::string& code) {
    if (!CheckPhone(phoneNo)) return;
    if (code.size() != 4 && code.size() != 6) return NetHost::Now().Tip("请输入正确的验证码");
    Ask(Requests::BindPhoneNo{phoneNo, code});
}

void SendEventLogic::RefreshTaskData() {
    engine::Log::Info("刷新任务数据");
    Ask(Requests::RefreshTaskData{});
}
void SendEventLogic::GetMallData(int version, int mallType) {
    engine::Log::Info("刷新商店数据");
    Ask(Requests::GetMallData{version, mallType});
}
void SendEventLogic::GetRankData(const std::vector<int>& triples) {
    Ask(Ranks(triples, false));
}
void SendEventLogic::GetEndlessRankData(const std::vector<int>& triples) {
    Ask(Ranks(triples, true));
}
void SendEventLogic::AdReward(const std::string& busNo, int type, const std::map<std::string, std::string>& extra) {
    Requests::AdReward request;
    for (const auto& [key, value] : extra) request.texts.insert_or_assign(key, value);
    request.texts.insert_or_assign("busNo", busNo);
    request.texts.insert_or_assign("type", std::to_string(type));
    Ask(request);
}

}  // namespace duskvale
