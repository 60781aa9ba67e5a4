#include <algorithm>
#include <optional>

#include "engine/base/Clock.h"
#include "game/data/config/Cfgm.h"
#include "game/data/stores/DataManager.h"
#include "game/data/stores/UserMonsterData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/net/GameServerManagement.h"
#include "game/net/HttpEventSender.h"
#include "game/net/LoginFlow.h"
#include "game/net/NetEvents.h"
#include "game/net/NetHost.h"
#include "game/net/Outbox.h"
#include "game/net/Payload.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/Platform.h"
#include "game/net/platform/PlatformCallBack.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

constexpr int adultAge = 18;

// What keeps one player's login going.
struct Renewal {
    // Puts the game in step again after lost requests.
    std::weak_ptr<FM::TimeSp> recovery;
    // Before the next try. It grows until the request that was lost last is answered: others may be all the while, and
    // windows ask again after each try.
    static constexpr int firstPauseMs = 1500;
    int pauseMs = firstPauseMs;
    const HttpEventConfig* lost = nullptr;
    // When an expired login was renewed, on the monotonic clock.
    std::optional<std::int64_t> renewed;

    ~Renewal() { FM::DelDelay(recovery.lock()); }
};
PerPlayer<Renewal> renewal;

void EnterAccount(const LoginResult& result) {
    NetEventManager::LoginToken = result.token;
    GlobalData& device = *GlobalData::Instance;
    device.nowUserId = result.userId;
    AccountInfo account;
    account.userId = result.userId;
    account.account = result.account;
    account.birthday = result.birthday;
    device.accounts[result.userId] = account;
    PlayerPrefsTools::Save(device, true);
    // Nothing of the player before may be left; his own stores are loaded after the age check. One who only renews his
    // login may be in the middle of a run, which goes on with what it has.
    const std::optional<std::int32_t> before = PlayerPrefsTools::NowUser();
    if (before != result.userId) Session::EndPlayer();
    // What waits in his name would go out in the new one's.
    if (before && before != result.userId && NetEventManager::sender) NetEventManager::sender->Clear();
    PlayerPrefsTools::ResetNowUser(result.userId);
    DataManager::netVersion = result.dataVersion;
    DuskvaleGameConfig::Now = result.cfg;
    NetHost::Now().LoggedIn(result);
}

// Puts the game in step again, a little later, and once for any number of lost requests.
void Recover(int leastPauseMs) {
    constexpr int longestMs = 30000;
    if (!renewal->recovery.expired()) return;
    const int pauseMs = std::max(leastPauseMs, renewal->pauseMs);
    renewal->pauseMs = std::min(2 * renewal->pauseMs, longestMs);
    renewal->recovery = FM::Delay(pauseMs, [] {
        if (!NetEventManager::LoginToken.empty()) {
            Outbox::SendAgain();
            LoginFlow::WaitForData();
            // Changes may have been lost with the answers, so the versions that the game holds prove nothing.
            SendEventLogic::SyncPlayerData(true);
        } else if (!GlobalData::NowPlatformUserId.empty()) {
            SendEventLogic::LoginServer();
        }
    });
}

// The start needs the zones, and nothing else would ask for them again.
void CheckZones(RequestEnd end) {
    if (!GameServerManagement::serverList.empty() || GlobalData::NowPlatformUserId.empty()) return;
    NetHost::Now().StartFailed(end == RequestEnd::Failed ? "游戏服务器无法保存数据。请检查磁盘空间，然后重试。"
                               : end == RequestEnd::Lost ? "无法连接游戏服务器。请检查网络，然后重试。"
                                                         : "暂时没有可用的区服，请稍后重试。",
                               SendEventLogic::LoginServer);
}

}  // namespace

void ReceiveEventLogic::DoErrorCodeHandle(const NetEventData& event) {
    namespace Status = Constants::ReplyStatus;
    NetHost& host = NetHost::Now();
    if (event.code == Status::LoginFailed) {
        host.Tip("自动登录失败");
        GlobalData::Instance->nowUserId.reset();
        GlobalData::Instance->Save();
        host.ShowLogin(true);
    } else if (event.code == Status::SoulKnown) {
        engine::Log::Warning("重复收集的怪物之魂:" + event.data);
        UserMonsterData::AddSoul(engine::FromJson<int>(engine::Json::parse(event.data)));
    } else if (event.code == Status::GoodsMissing) {
        host.Tip("物品数量不足");
    } else if (event.code == Status::StaminaMissing) {
        SendEventLogic::Ask(Requests::GetHunHuo{});
        host.Tip("魂火数量不足");
    } else if (!event.msg.empty()) {
        host.Tip(event.msg);
    }
}

void ReceiveEventLogic::RequestEnded(const HttpEventConfig& at, const std::string& data, RequestEnd end) {
    if (end != RequestEnd::Answered) {
        if (&at == &Requests::GameStart::at) NetHost::Now().GameStartFailed();
        EM::Send(RequestFailed{&at, end});
    }
    if (&at == &Requests::LoginAccount::at && GameServerManagement::serverList.empty()) {
        // The answer's events come first.
        return FM::Nextframe([end] { CheckZones(end); });
    }
    if (&at == &Requests::SyncPlayerData::at && !LoginFlow::hasData) NetHost::Now().CloseWait();
    if (end == RequestEnd::Refused) return;
    if (end == RequestEnd::Answered || end == RequestEnd::Denied) {
        if (&at == renewal->lost) renewal->pauseMs = Renewal::firstPauseMs;
        if (at.Is(HttpEventConfig::Lasting)) Outbox::Answered(at, data);
    } else if (&at == &Requests::Login::at) {
        // The start button is the way to try again.
        NetHost::Now().ShowLogin(false);
    } else {
        constexpr int failedPauseMs = 10000;
        renewal->lost = &at;
        Recover(end == RequestEnd::Failed ? failedPauseMs : 0);
    }
}

void ReceiveEventLogic::LoginResult(const NetEventData& event) {
    NetHost& host = NetHost::Now();
    host.CloseWait();
    if (event.code != 0) {
        DoErrorCodeHandle(event);
        host.ShowLogin(false);
        return;
    }
    const auto result = PayloadOf<duskvale::LoginResult>(event, "获取登录返回为空");
    if (!result) return;
    engine::Log::Info("登录成功:" + std::to_string(result->userId));
    if (!result->updateUrl.empty()) {
        host.Ask("游戏版本存在更新,请前往更新", false, [url = result->updateUrl](bool) {
            NetHost::Now().ShowLogin(false);
            if (Platform::Now) Platform::Now->ShowUpgrade(url);
        });
        return;
    }
    // The server has gone back to a time before his account and made a new one. No screen may outlive its player.
    const bool isInGame = renewal->renewed && LoginFlow::hasData;
    if (isInGame && PlayerPrefsTools::NowUser() != result->userId) return host.BackToTitle();
    const engine::Json asked = engine::Json::parse(event.request, nullptr, false);
    GlobalData::Instance->isByPhone =
        asked.is_object() && asked.value("loginType", 0) == 1 && result->account != GlobalData::NowPlatformUserId;
    EnterAccount(*result);
    if (result->birthday == DateTime() || TimeUtil::GetAge(result->birthday) < adultAge) {
        host.OpenWait(0, "");
        if (Platform::Now) Platform::Now->CheckAge();
    } else {
        engine::Log::Info("已成年不用重复进行验证");
        PlatformCallBack::AgeCheckResult("suc");
    }
}

// Without it nothing would be answered any more, so a player in the game is logged in again. If that does not hold, he
// goes back to the title.
void ReceiveEventLogic::LoginExpired(const NetEventData& event) {
    constexpr std::int64_t atLeastMs = 60000;
    DoErrorCodeHandle(event);
    const bool isPlaying = PlayerPrefsTools::NowUser() && GlobalData::Instance && GlobalData::Instance->nowUserId;
    if (!NetEventManager::LoginToken.empty() || !isPlaying) return;
    // The platform would log in its own account in place of a phone's.
    const bool isByPhone = GlobalData::Instance->isByPhone;
    const ZoneStatusVo* zone = isByPhone ? nullptr : GameServerManagement::GetCurrentServerInfo();
    const std::int64_t now = engine::Clock::MonotonicMs();
    if (!zone || (renewal->renewed && now < *renewal->renewed + atLeastMs))
        return NetHost::Now().LoginEnded("登录已失效", [] { NetHost::Now().BackToTitle(); });
    renewal->renewed = now;
    SendEventLogic::LoginGameServer(zone->zoneId);
}

void ReceiveEventLogic::OtherLogined(const NetEventData& event) {
    // Whatever it says, the login has ended.
    const engine::Json reason = engine::Json::parse(event.data, nullptr, false);
    const std::string why = reason.is_object() ? engine::FromJson<TokenError>(reason).msg : "登录已失效";
    NetHost::Now().LoginEnded(why, [why] {
        for (const int delayMs : {0, 300, 600}) NetHost::Now().Tip(why, delayMs);
        LoginFlow::Logout();
    });
}

void ReceiveEventLogic::SyncPlayerDataResult(const NetEventData& event) {
    if (event.code != 0) return DoErrorCodeHandle(event);
    LoginFlow::hasData = true;
    NetHost::Now().SyncPlayerDataOver();
    EM::Send(PlayerSynced{});
}

void ReceiveEventLogic::Zones(const NetEventData& event) {
    if (const auto zones = PayloadOf<std::vector<ZoneStatusVo>>(event)) GameServerManagement::UpdateServerList(*zones);
}

}  // namespace duskvale
