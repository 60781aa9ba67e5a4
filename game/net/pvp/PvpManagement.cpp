#include "game/net/pvp/PvpManagement.h"

#include <array>
#include <cstdint>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/data/stores/CardSetData.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/net/LoginFlow.h"
#include "game/net/NetHost.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/SocketClient.h"
#include "game/net/pvp/SocketLogic.h"
#include "game/protocol/records/DuskvaleGameConfig.h"

namespace duskvale {
namespace {

using engine::Log;

constexpr int loginTimeout = 10000, reconnectDelay = 500, heartBeatInterval = 6000, mostUnanswered = 2;
constexpr int resultTimeout = 10000, cancelTimeout = 10000;

struct State {
    std::optional<UserPvpInfo> prevData, currData;
    MatchEnd lastEnd = MatchEnd::Untold;
    // The connection is to be kept up.
    bool isReconnect = false;
    // On its way, until the login is answered.
    bool connecting = false;
    bool isConnected = false;
    bool isMatching = false;
    // The search was given up while there was no connection to tell it.
    bool isCancelMatching = false;
    int heartFailCount = 0;
    int heartSendCount = 0;
    std::int64_t lastHeartBeatTime = 0;
    std::int64_t startTime = 0;
    FM::Timer reconnect;
    // Runs while a match waits for its result.
    FM::Timer result;
    // Runs while the player waits for the answer to the end of a search.
    FM::Timer patience;
    Lifetime life;
};
PerPlayer<State> state;
const ResetWithGame reset(PvpManagement::showFlame);
const ResetWithPlayer resetMatch(PvpManagement::hasMatch);

void ReConnect();

void Connect() {
    SocketClient::Instance->OnClose = [] {
        state->isConnected = false;
        ReConnect();
    };
    SocketClient::Instance->Connect();
}

void ReConnect() {
    if (!state->isReconnect || state->connecting) return;
    state->connecting = true;
    state->startTime = engine::Clock::MonotonicMs();
    Log::Info("开始重连1");
    SocketClient::Instance->Close();
    state->reconnect = FM::Delay(reconnectDelay, {state->life, [] {
                                                      Log::Info("开始重连2");
                                                      Connect();
                                                  }});
}

// Every frame: a login that stays away is tried again, and a connection that answers nothing is given up.
void Watch() {
    if (!state->isReconnect) return;
    const std::int64_t now = engine::Clock::MonotonicMs();
    if (state->connecting && now - state->startTime > loginTimeout) {
        state->connecting = false;
        ReConnect();
    }
    if (!state->isConnected) return;
    if (state->lastHeartBeatTime != 0 && now - state->lastHeartBeatTime < heartBeatInterval) return;
    state->lastHeartBeatTime = now;
    ++state->heartFailCount;
    SocketSendLogic::HeartBeat(++state->heartSendCount);
    if (state->heartFailCount <= mostUnanswered) return;
    state->isConnected = false;
    ReConnect();
}

void UpdatePvpInfo(const UserPvpInfo& standing) {
    if (state->currData) state->prevData = state->currData;
    state->currData = standing;
    if (UserLocalData::Instance) {
        UserLocalData::Instance->lastUserPvpInfo =
            state->prevData ? std::make_shared<UserPvpInfo>(*state->prevData) : nullptr;
        UserLocalData::Instance->Save();
    }
    EM::Send(PvpStandingChanged());
}

void NobodyAnswers() {
    NetHost::Now().CloseWait();
    NetHost::Now().Tip("对战服务器没有回应，已停止匹配");
}

const UserPvpInfo* Pointer(const std::optional<UserPvpInfo>& standing) {
    return standing ? &*standing : nullptr;
}

}  // namespace

bool PvpManagement::IsAvailable() {
    const auto& settings = DuskvaleGameConfig::Now;
    if (!settings) return false;
    const std::string now = TimeUtil::Now().ToString().substr(std::string("2000-01-01T").size(), 5);
    return now >= settings->pvpOpenStart && now < settings->pvpOpenEnd;
}

bool PvpManagement::IsConnected() {
    return state->isConnected;
}
bool PvpManagement::IsConnecting() {
    return state->isReconnect && !state->isConnected;
}
bool PvpManagement::IsMatching() {
    return state->isMatching;
}
const UserPvpInfo* PvpManagement::CurrData() {
    return Pointer(state->currData);
}
const UserPvpInfo* PvpManagement::PrevData() {
    return Pointer(state->prevData);
}
MatchEnd PvpManagement::LastEnd() {
    return state->lastEnd;
}

void PvpManagement::StartConnect() {
    state->isReconnect = true;
    if (state->connecting) return;
    state->connecting = true;
    state->isConnected = state->isMatching = false;
    state->startTime = engine::Clock::MonotonicMs();
    FM::RegisterUpdate({&state, "Watch", Watch, state->life});
    Connect();
}

void PvpManagement::Disconnected() {
    state->connecting = state->isConnected = state->isReconnect = state->isMatching = state->isCancelMatching = false;
    FM::DelDelay(state->reconnect);
    FM::DelDelay(state->patience);
    SocketClient::Instance->Close();
}

bool PvpManagement::Match() {
    const int roleId = GetRoleId();
    const CardSetData::Deck deck = CardSetData::GetNowUse();
    if (roleId <= 0 || !deck) {
        NetHost::Now().Tip(roleId <= 0 ? "请选择出战角色" : "请选择您的卡组");
        return false;
    }
    state->isCancelMatching = false;
    state->isConnected ? SocketSendLogic::Match(roleId, deck->id) : StartConnect();
    state->isMatching = true;
    return true;
}

void PvpManagement::SendCancelMatch() {
    state->isMatching = false;
    if (state->isConnected) {
        NetHost::Now().OpenWait(0, "");
        FM::DelDelay(state->patience);
        state->patience = FM::Delay(cancelTimeout, {state->life, NobodyAnswers});
        return SocketSendLogic::CancelMatch();
    }
    state->isCancelMatching = true;
    StartConnect();
}

void PvpManagement::SendGameOver() {
    NetHost::Now().OpenWait(resultTimeout / 1000, "");
    FM::DelDelay(state->result);
    state->result = FM::Delay(resultTimeout, {state->life, [] { ReceiveGameResult(std::nullopt); }});
    PvpActionVo defeat;
    defeat.type = PvpActionType::Game_Over;
    SocketSendLogic::SendPvpAction(defeat);
}

int PvpManagement::GetRoleId() {
    return UserLocalData::Instance ? UserLocalData::Instance->lastSelectRoleId : 0;
}

void PvpManagement::UpdateRoleId(int roleId) {
    UserLocalData::Instance->lastSelectRoleId = roleId;
    UserLocalData::Instance->Save();
}

std::string PvpManagement::GetTierName(int tier) {
    static constexpr std::array tierName = {"一段", "二段", "三段", "四段", "梦幻"};
    if (tier >= 1 && tier <= static_cast<int>(tierName.size())) return tierName[static_cast<std::size_t>(tier - 1)];
    Log::Error("段位等级错误, tier = " + std::to_string(tier - 1));
    return "--";
}

void PvpManagement::OnConnected(const UserPvpInfo& standing) {
    // A lost connection has ended the search too.
    FM::DelDelay(state->patience);
    NetHost::Now().CloseWait();
    state->connecting = false;
    state->isConnected = true;
    state->heartFailCount = 0;
    UpdatePvpInfo(standing);
    if (std::exchange(state->isCancelMatching, false)) return SendCancelMatch();
    if (state->isMatching) Match();
}

void PvpManagement::LoginRefused(const std::string& why) {
    // The same login would be refused again.
    Disconnected();
    NetHost::Now().CloseWait();
    NetHost::Now().Tip("连接失败：" + why);
    // A board that nobody plays on would stay, or a lobby without matches.
    LoginFlow::Logout();
}

void PvpManagement::HeartBeat(const std::string& text) {
    state->heartFailCount = 0;
    Log::Info("收到心跳返回 " + text);
}

void PvpManagement::MatchSuccess(const GameStartResult& start) {
    Log::Info("匹配成功");
    // The search may have been given up a moment too late.
    FM::DelDelay(state->patience);
    NetHost::Now().CloseWait();
    state->isMatching = false;
    EM::Send(PvpMatchFound{start});
}

void PvpManagement::MatchResumed(const PvpNetReconnectVo& match) {
    // He may have looked for another one before the link was there.
    state->isMatching = false;
    EM::Send(PvpMatchResumed{match});
}

void PvpManagement::MatchCancelled(const std::string& refusal) {
    FM::DelDelay(state->patience);
    NetHost::Now().CloseWait();
    if (!refusal.empty()) NetHost::Now().Tip(refusal);
    state->isMatching = false;
    EM::Send(PvpMatchCancelled());
}

void PvpManagement::NoMatch() {
    // Who has given up waits for a result that will not come.
    if (state->result) NetHost::Now().CloseWait();
    FM::DelDelay(state->result);
    EM::Send(PvpMatchLost());
}

void PvpManagement::ReceiveGameResult(const std::optional<UserPvpGameResult>& result) {
    FM::DelDelay(state->result);
    NetHost::Now().CloseWait();
    if (result) {
        state->lastEnd = result->end;
        UpdatePvpInfo(result->info);
    }
    EM::Send(PvpMatchOver{result});
    if (!result) NetHost::Now().Tip("结算超时，稍后请在战绩里面查看结果");
}

}  // namespace duskvale
