#include "game/net/HttpEventSender.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/net/NetHost.h"
#include "game/net/RequestNumbers.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Codes.h"
#include "game/protocol/HttpEventConfig.h"
#include "game/protocol/Requests.h"

namespace duskvale {
namespace {

using engine::Json;
namespace Codes = Constants::ReceiveEventCode;

constexpr int maskSeconds = 15;
constexpr int pauseAfterFailureMs = 1000;
constexpr std::size_t longestLogText = 300;
// No honest answer comes near it, and reading one takes the game's time.
constexpr std::size_t longestAnswer = 4u << 20;

void OpenWait() {
    NetHost::Now().OpenWait(maskSeconds, "请稍后...");
}

// Answers whose texts hold accounts, phone numbers or tokens.
bool IsSecret(int eventCode) {
    return eventCode == Codes::LoginResult || eventCode == Codes::UserInfo;
}

std::string LogText(const std::string& data, bool isSecret) {
    if (isSecret) return "(...)";
    return data.size() <= longestLogText ? data : data.substr(0, longestLogText) + "...";
}

// Names the state that a request carries whole. Empty for all others.
std::string ReplacedState(const HttpEventConfig& at, const std::string& data) {
    if (!at.Is(HttpEventConfig::WholeState)) return {};
    const Json state = Json::parse(data, nullptr, false);
    if (!state.is_object()) return at.name;
    const int id = state.value("id", -1);
    // New ones have no number yet; each is a state of its own.
    return id < 0 ? std::string() : at.name + std::to_string(id);
}

// A state that is set again must reach the server, whatever came before.
bool IsDoneOnce(const HttpEventConfig& at, const std::string& data) {
    return at.Is(HttpEventConfig::Once) && ReplacedState(at, data).empty();
}

// The members of a JSON object as "?a=1&b=2".
std::string Query(const std::string& data) {
    if (data.empty()) return {};
    const Json members = Json::parse(data);
    std::string query;
    for (const auto& [key, value] : members.items()) {
        const std::string text = value.is_string()    ? value.get<std::string>()
                                 : value.is_boolean() ? (value.get<bool>() ? "True" : "False")
                                                      : value.dump();
        query += (query.empty() ? "?" : "&") + engine::UrlEncode(key) + "=" + engine::UrlEncode(text);
    }
    return query;
}

}  // namespace

std::string HttpEventSender::Host;
static const ResetWithGame reset(HttpEventSender::Host);

void HttpEventSender::Init(const std::string& host, engine::HttpClient& client, Ended ended) {
    Host = host;
    NetEventManager::sender = std::make_unique<HttpEventSender>(client, std::move(ended));
}

void HttpEventSender::Send(const std::string& name, const std::string& data, bool isByItself) {
    const HttpEventConfig* at = HttpEventConfig::Find(name);
    if (!at) return engine::Log::Error("没有找到事件:" + name);
    // What they have brought is seen before the data count it.
    if (at == &Requests::SyncPlayerData::at) AskForLostAnswers();
    const bool isAwaited = at->Is(HttpEventConfig::Busy) && !isByItself;
    const auto twin = std::find_if(_waitSend.begin(), _waitSend.end(),
                                   [&](const SendNode& node) { return node.at == at && node.dataStr == data; });
    if (twin == _waitSend.end()) {
        _waitSend.push_back({at, data, isAwaited});
    } else if (isAwaited) {
        twin->isAwaited = true;
    }
    StartSendData();
    // Behind a late one it has not gone out yet.
    if (isAwaited) CoverForWaiting();
}

void HttpEventSender::AskForLostAnswers() {
    for (const auto& [number, request] : *unanswered)
        _waitSend.push_back({.at = &Requests::LostAnswer::at, .dataStr = {}, .requestId = number});
}

void HttpEventSender::CoverForWaiting() const {
    if (std::any_of(_waitSend.begin(), _waitSend.end(), [](const SendNode& node) { return node.isAwaited; }))
        OpenWait();
}

void HttpEventSender::Clear() {
    ++generation;
    _waitSend.clear();
    client.Cancel(transfer);
    _isSending = false;
}

void HttpEventSender::StartSendData() {
    while (!_isSending && !_waitSend.empty()) {
        SendNode node = std::move(_waitSend.front());
        _waitSend.pop_front();
        TrySend(std::move(node));
    }
}

void HttpEventSender::TrySend(SendNode node) {
    const HttpEventConfig& at = *node.at;
    // The player may have asked again meanwhile, and been answered.
    if (&at == &Requests::LostAnswer::at && !unanswered->contains(node.requestId)) return;
    const auto refuse = [&] {
        if (node.isAwaited) NetHost::Now().CloseWait();
        End(node, RequestEnd::Refused);
    };
    const bool needsLogin = !at.Is(HttpEventConfig::NoLogin);
    if (needsLogin && NetEventManager::LoginToken.empty()) {
        engine::Log::Error("用户没有登录");
        return refuse();
    }
    if (Host.rfind("https://", 0) != 0 && !engine::IsLoopbackUrl(Host)) {
        // Tokens and phone numbers must not cross a network in clear.
        engine::Log::Error("服务器地址必须使用https:" + Host);
        NetHost::Now().Tip("服务器地址不安全，无法连接");
        return refuse();
    }

    if (node.requestId.empty()) {
        const auto known = RequestNumbers::Find(at, node.dataStr);
        node.isRepeated = known.has_value();
        node.requestId = known ? *known : NewGuid();
        if (IsDoneOnce(at, node.dataStr)) RequestNumbers::Keep(at, node.dataStr, node.requestId);
    }
    engine::HttpRequest request;
    request.url = Host + at.path;
    request.timeoutSeconds = maskSeconds;
    request.maxBodyBytes = longestAnswer;
    if (needsLogin) request.headers.emplace_back("clientToken", NetEventManager::LoginToken);
    request.headers.emplace_back("requestId", node.requestId);
    const std::string logged = LogText(node.dataStr, at.Is(HttpEventConfig::Secret));
    if (at.method == HttpEventConfig::Get) {
        request.url += Query(node.dataStr);
        engine::Log::Info("发送get:" + Host + at.path + " " + logged);
    } else {
        request.method = "POST";
        request.body = node.dataStr;
        request.headers.emplace_back("Content-Type", "application/json");
        engine::Log::Info("发送post:" + Host + at.path + ",data:" + logged);
    }
    node.isAwaited ? OpenWait() : CoverForWaiting();
    _isSending = true;
    transfer = client.Send(std::move(request), [this, asked = TimeUtil::GetNowLocalTime(),
                                                node = std::move(node)](const engine::HttpResponse& response) {
        TimeUtil::HearServerTime(response.date, asked);
        Receive(node, response);
    });
}

void HttpEventSender::Receive(SendNode node, const engine::HttpResponse& response) {
    const int now = generation;
    const HttpEventConfig& at = *node.at;
    if (node.isAwaited) NetHost::Now().CloseWait();
    if (response.status == 0) {
        engine::Log::Error("发送出现异常:" + response.error);
        if (!isOffline) NetHost::Now().Tip("网络连接失败，请检查网络");
        isOffline = true;
        // They are asked for again once the server is back, and whoever wants something now need not wait for them.
        std::erase_if(_waitSend, [](const SendNode& other) { return other.at == &Requests::LostAnswer::at; });
        End(node, RequestEnd::Lost);
        CoverForWaiting();
        // The others would most likely fail as well, so they wait a little.
        FM::Delay(pauseAfterFailureMs, {life, [this, now] {
                                            if (now != generation) return;
                                            _isSending = false;
                                            StartSendData();
                                        }});
        return;
    }
    isOffline = false;
    if (response.status == 200) {
        isFailing = false;
        Dispatch(node, response.body);
    } else if (response.status == 401) {
        NetEventManager::LoginToken.clear();
        NetEventManager::ReceiveEvent({NetEventData::Refusal, 1, "未登录", ""});
        End(node, RequestEnd::Refused);
    } else if (response.status == 500) {
        engine::Log::Error("错误返回:" + LogText(response.body, false));
        // What nobody waits for is tried again by itself, and says so once.
        if (node.isAwaited || !isFailing) {
            NetHost::Now().Tip("服务器无法保存数据，请检查磁盘空间后重试");
        }
        isFailing = true;
        End(node, RequestEnd::Failed);
    } else if (response.status < 500 && &at == &Requests::LostAnswer::at) {
        // Such as 404: this server cannot tell.
        unanswered->erase(node.requestId);
    } else {
        engine::Log::Error("发送请求失败:" + at.path + ", " + std::to_string(response.status));
        Retry(std::move(node));
    }
    // A handler may have ended the login, and even begun another.
    if (now != generation) return;
    _isSending = false;
    StartSendData();
}

void HttpEventSender::Dispatch(SendNode node, const std::string& body) {
    const int now = generation;
    const Json envelopes = Json::parse(body, nullptr, false);
    if (envelopes.is_null()) engine::Log::Warning("获取返回为空");
    if (!envelopes.is_null() && !envelopes.is_array()) {
        engine::Log::Error("发送出现异常:" + node.at->name + "的返回无法读取");
        End(node, RequestEnd::Lost);
        return;
    }
    const auto holds = [&envelopes](int eventCode) {
        return std::any_of(envelopes.begin(), envelopes.end(), [eventCode](const Json& envelope) {
            return envelope.is_object() && envelope.value("event", Json()) == eventCode;
        });
    };
    RequestEnd end = RequestEnd::Answered;
    if (holds(NetEventData::Refusal)) end = RequestEnd::Denied;
    if (holds(Codes::TokenError) || holds(Codes::OtherLogined)) end = RequestEnd::Refused;
    if (node.at == &Requests::LostAnswer::at && end != RequestEnd::Refused) {
        if (ended) ended(*node.at, node.dataStr, RequestEnd::Answered);
        const auto lost = unanswered->extract(node.requestId);
        // The player has left, or nothing was done: whoever still wants it asks again.
        if (!lost || end == RequestEnd::Denied || envelopes.empty()) return;
        node = lost.mapped();
        node.isRepeated = true;
    }
    if (IsDoneOnce(*node.at, node.dataStr)) {
        // This answers also who has asked again meanwhile.
        const auto isSame = [&node](const SendNode& other) {
            return other.at == node.at && other.dataStr == node.dataStr;
        };
        if (std::erase_if(_waitSend, isSame) > 0) NetHost::Now().CloseWait();
    }
    End(node, end);
    for (const Json& envelope : envelopes) {
        // One that cannot be read must not cost the others.
        try {
            auto event = engine::FromJson<NetEventData>(envelope);
            if (!event.data.empty()) event.data = Tools::DecodeStringData(event.data);
            event.request = node.dataStr;
            engine::Log::Info("事件:" + std::to_string(event.eventCode) +
                              ",具体数据:" + LogText(event.data, IsSecret(event.eventCode)));
            NetEventManager::ReceiveEvent(event);
        } catch (const std::exception& error) {
            engine::Log::Error("发送出现异常:" + node.at->name + "的一个事件无法读取," + error.what());
        }
        if (now != generation) return;
    }
}

void HttpEventSender::Retry(SendNode node) {
    const std::string state = ReplacedState(*node.at, node.dataStr);
    const bool isOutdated = !state.empty() && std::any_of(_waitSend.begin(), _waitSend.end(), [&](const SendNode& n) {
        return ReplacedState(*n.at, n.dataStr) == state;
    });
    if (isOutdated) return;
    if (++node.times <= MaxError) {
        _waitSend.push_back(std::move(node));
    } else {
        if (node.isAwaited) NetHost::Now().Tip("网络连接失败，请检查网络");
        End(node, RequestEnd::Lost);
    }
}

void HttpEventSender::End(const SendNode& node, RequestEnd end) {
    if (end == RequestEnd::Answered || end == RequestEnd::Denied) {
        unanswered->erase(node.requestId);
        RequestNumbers::Answered(node.requestId);
        // The answer may be that of the first time, and tell of belongings as they were then.
        if (node.isRepeated) SendEventLogic::SyncPlayerData(true);
    } else if (!node.requestId.empty() && IsDoneOnce(*node.at, node.dataStr)) {
        unanswered->insert_or_assign(node.requestId, node);
    }
    if (ended) ended(*node.at, node.dataStr, end);
}

}  // namespace duskvale
