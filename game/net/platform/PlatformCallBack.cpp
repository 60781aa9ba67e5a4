#include "game/net/platform/PlatformCallBack.h"

#include <cstring>

#include "engine/base/Log.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/net/LoginFlow.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/Platform.h"

namespace duskvale {
namespace {

constexpr const char* ageLimit =
    "你当前为未成年账号，已被纳入防沉迷系统。根据国家相关规定，周五、周六、周日及法定节假日 20 点 - 21 "
    "点之外为健康保护时段。当前时间段无法游玩，请合理安排时间。";
constexpr const char* durationLimit =
    "你当前为未成年账号，已被纳入防沉迷系统。根据国家相关规定，周五、周六、周日及法定节假日 20 点 - 21 "
    "点之外为健康保护时段。你今日游戏时间还剩余0分钟，请注意适当休息。";
constexpr const char* realNameNeeded =
    "尊敬的玩家，本游戏根据国家新闻出版署《关于进一步严格管理切实防止未成年人沉迷网络游戏的通知》玩家必须进行实名认证"
    "才能进行游戏。";

}  // namespace

int PlatformCallBack::logouts = 0;
static const ResetWithGame reset(PlatformCallBack::logouts);

void PlatformCallBack::PlatformInitSuc() {
    engine::Log::Info("平台初始化成功");
    NetHost::Now().CloseWait();
    NetHost::Now().OpenWait(15, "正在登录...");
    if (Platform::Now) Platform::Now->Login();
}

void PlatformCallBack::LoginSuc(const std::string& ids) {
    const std::size_t cut = ids.find(separator);
    if (cut == std::string::npos || cut == 0) return LoginFail("平台登录信息不完整");
    GlobalData::NowPlatformUserId = ids.substr(0, cut);
    GlobalData::NowSessionId = ids.substr(cut + std::strlen(separator));
    engine::Log::Info("用户平台登录成功:" + GlobalData::NowPlatformUserId);
    SendEventLogic::LoginServer();
}

void PlatformCallBack::LoginFail(const std::string& message) {
    engine::Log::Info("用户平台登录失败:" + message);
    NetHost::Now().StartFailed(message.empty() ? "登录失败，请重试。" : message, [] {
        if (Platform::Now) Platform::Now->Login();
    });
}

void PlatformCallBack::AgeCheckResult(const std::string& result) {
    NetHost& host = NetHost::Now();
    host.CloseWait();
    engine::Log::Info("防沉迷验证结果:" + result);
    if (result == "suc") return LoginFlow::InitPlayerData();
    if (result == "ageLimit" || result == "durationLimit") {
        // The logout closes everything, so it waits until the player has read why.
        return host.Ask(result == "ageLimit" ? ageLimit : durationLimit, false, [](bool) { LoginFlow::Logout(); });
    }
    host.Ask(result == "userCancel" ? realNameNeeded : "实名验证出现错误，请再次尝试", true, [](bool) {
        if (Platform::Now) Platform::Now->CheckAge();
    });
}

void PlatformCallBack::Logout() {
    ++logouts;
    if (GlobalData::Instance) {
        GlobalData::Instance->nowUserId.reset();
        GlobalData::Instance->Save();
    }
    // Nothing more is asked in his name. The rest ends when his screens have gone.
    GlobalData::NowPlatformUserId.clear();
    GlobalData::NowSessionId.clear();
    NetEventManager::LoginToken.clear();
    if (NetEventManager::sender) NetEventManager::sender->Clear();
    NetHost::Now().BackToTitle();
}

}  // namespace duskvale
