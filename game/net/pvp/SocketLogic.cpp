#include "game/net/pvp/SocketLogic.h"

#include <optional>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/EM.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/pvp/PvpEvents.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/net/pvp/SocketClient.h"
#include "game/protocol/Codes.h"

namespace duskvale {
namespace {

using engine::Log;
namespace Sent = Constants::SocketSendEvent;
namespace Received = Constants::SocketReceiveEvent;

// None for a text that is no such record.
template <class Record>
std::optional<Record> Read(const std::string& text) {
    try {
        const engine::Json json = engine::Json::parse(text);
        if (!json.is_null()) return engine::FromJson<Record>(json);
    } catch (const std::exception& error) {
        Log::Warning(std::string("unreadable message: ") + error.what());
    }
    return std::nullopt;
}

void LoginSuc(const std::string& text) {
    const auto standing = Read<UserPvpInfo>(text);
    if (!standing) return NetHost::Now().Tip("登录失败");
    PvpManagement::OnConnected(*standing);
    Log::Info("成功登陆游戏");
}

void MatchSuc(const std::string& text) {
    const auto start = Read<GameStartResult>(text);
    start ? PvpManagement::MatchSuccess(*start) : NetHost::Now().Tip("游戏开始失败");
}

void Action(const std::string& text) {
    const auto action = Read<PvpActionVo>(text);
    if (!action) return NetHost::Now().Tip("游戏开始失败");
    Log::Info("收到_" + text);
    EM::Send(PvpActionCame{*action});
}

void PvpGameOver(const std::string& text) {
    const auto result = Read<UserPvpGameResult>(text);
    if (!result) return Log::Error("游戏结束数据为Null");
    Log::Info("游戏结束 " + text);
    PvpManagement::ReceiveGameResult(result);
}

void OnGameHistory(const std::string& text) {
    Log::Info("断线重连 " + text);
    if (const auto match = Read<PvpNetReconnectVo>(text)) PvpManagement::MatchResumed(*match);
}

}  // namespace

void SocketSendLogic::Login() {
    SocketClient::Instance->Send(Sent::Login, NetEventManager::LoginToken);
}

void SocketSendLogic::Match(int roleId, int cardSet) {
    SocketClient::Instance->Send(Sent::Match, engine::ToJson(PvpMatchReq{roleId, cardSet, GameConfig::digest}).dump());
}

void SocketSendLogic::CancelMatch() {
    SocketClient::Instance->Send(Sent::CancelMatch, "\"\"");
}

void SocketSendLogic::SendPvpAction(const PvpActionVo& action) {
    const std::string text = engine::ToJson(action).dump();
    Log::Info("发送_" + text);
    if (!SocketClient::Instance->Send(Sent::Action, text)) Log::Warning("发送失败");
}

void SocketSendLogic::HeartBeat(int count) {
    SocketClient::Instance->Send(Sent::HeartBeat, engine::Json::object({{"count", count}}).dump());
    Log::Info("发送心跳 " + std::to_string(count));
}

const std::map<std::int16_t, std::function<void(const std::string&)>> SocketReceiveLogic::EventHandler = {
    {Received::HeartBeat, PvpManagement::HeartBeat},
    {Received::LoginSuc, LoginSuc},
    {Received::GameStart, MatchSuc},
    {Received::Action, Action},
    {Received::GameOver, PvpGameOver},
    {Received::Waiting, [](const std::string&) { Log::Info("等待匹配......."); }},
    {Received::CancelMatchSuc, PvpManagement::MatchCancelled},
    {Received::GameHistory, OnGameHistory},
    {Received::LoginFail, PvpManagement::LoginRefused},
    {Received::GameOvered, [](const std::string&) { PvpManagement::NoMatch(); }},
    {Received::ERROR, [](const std::string& text) { Log::Warning("系统通知错误：" + text); }},
};

void SocketReceiveLogic::ReceiveData(std::int16_t type, const std::string& text) {
    const auto handler = EventHandler.find(type);
    if (handler == EventHandler.end()) return Log::Warning("未处理的消息：" + std::to_string(type));
    handler->second(text);
}

}  // namespace duskvale
