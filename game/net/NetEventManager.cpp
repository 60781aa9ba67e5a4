#include "game/net/NetEventManager.h"

#include <map>

#include "engine/base/Log.h"
#include "game/framework/base/Session.h"
#include "game/net/NetHost.h"

namespace duskvale {
namespace {

PerGame<std::map<int, NetEventManager::Handler>> handlers;

}  // namespace

std::string NetEventManager::LoginToken;
std::unique_ptr<INetEventSender> NetEventManager::sender;
static const ResetWithGame reset(NetEventManager::LoginToken, NetEventManager::sender);

void NetEventManager::SendEvent(const std::string& name, const std::string& data, bool isByItself) {
    if (sender) sender->Send(name, data, isByItself);
}

void NetEventManager::RegisterEvent(int eventCode, Handler handler) {
    (*handlers)[eventCode] = std::move(handler);
}

void NetEventManager::ReceiveEvent(const NetEventData& event) {
    const auto found = handlers->find(event.eventCode);
    if (found == handlers->end()) {
        if (event.code != 0) return NetHost::Now().Tip(event.msg);
        return engine::Log::Error("an answer that nothing takes: " + std::to_string(event.eventCode));
    }
    try {
        // A copy: the handler may register another in its place.
        const Handler handler = found->second;
        handler(event);
    } catch (const std::exception& error) {
        engine::Log::Error("处理事件出现异常:" + std::to_string(event.eventCode) + " " + error.what());
    }
}

}  // namespace duskvale
