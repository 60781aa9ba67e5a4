#include "game/net/LoginFlow.h"

#include "engine/base/Log.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/net/NetHost.h"
#include "game/net/Outbox.h"
#include "game/net/RequestNumbers.h"
#include "game/net/SendEventLogic.h"
#include "game/net/platform/Platform.h"
#include "game/net/platform/PlatformCallBack.h"
#include "game/protocol/Requests.h"

namespace duskvale {

static const ResetWithPlayer reset(LoginFlow::hasData);

void LoginFlow::InitPlayerData() {
    DataManager::LoadLocalData();
    PlayerPrefsTools::InitSaveNode<Outbox>("outbox");
    PlayerPrefsTools::InitSaveNode<RequestNumbers>("requestNumbers");
    // First, so that the data that follows already counts them.
    Outbox::SendAgain();
    WaitForData();
    SendEventLogic::SyncPlayerData();
    SendEventLogic::Ask(Requests::GetLotteryData{});
}

void LoginFlow::WaitForData() {
    constexpr int patienceSeconds = 15;
    if (!hasData) NetHost::Now().OpenWait(patienceSeconds, "请稍后...");
}

void LoginFlow::Logout() {
    constexpr int patienceMs = 5000;
    NetHost::Now().OpenWait(0, "正在退出...");
    const int logouts = PlatformCallBack::logouts;
    if (Platform::Now) Platform::Now->Logout();
    FM::Delay(patienceMs, [logouts] {
        if (PlatformCallBack::logouts != logouts) return;
        engine::Log::Warning("平台没有回应退出");
        PlatformCallBack::Logout();
    });
}

}  // namespace duskvale
