#include "game/net/GameServerManagement.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"
#include "game/framework/time/FM.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"

namespace duskvale {
namespace {

// The server's own clock may be a little behind.
constexpr std::int64_t reserveSeconds = 5;

// When each closed zone is expected to open, on the monotonic clock.
std::map<int, std::int64_t> openTimes;

}  // namespace

std::vector<ZoneStatusVo> GameServerManagement::serverList;
static const ResetWithGame reset(GameServerManagement::serverList, openTimes);

void GameServerManagement::UpdateServerList(std::vector<ZoneStatusVo> zones) {
    NetHost::Now().CloseWait();
    serverList = std::move(zones);
    NetHost::Now().ShowLogin(false);
    openTimes.clear();
    for (const ZoneStatusVo& zone : serverList) {
        if (zone.status != static_cast<int>(ServerStatus::Unavailable)) continue;
        openTimes[zone.zoneId] = engine::Clock::MonotonicMs() + (zone.openTime + reserveSeconds) * 1000;
    }
    StopWatch();
    if (!serverList.empty()) FM::RegisterUpdate({&serverList, "Watch", Watch});
}

const ZoneStatusVo* GameServerManagement::GetCurrentServerInfo() {
    if (serverList.empty()) {
        engine::Log::Info("服务器列表为空");
        return nullptr;
    }
    for (const ZoneStatusVo& zone : serverList) {
        if (zone.isCurrent) return &zone;
    }
    return &serverList.front();
}

const ZoneStatusVo* GameServerManagement::GetServerInfo(int zoneId) {
    for (const ZoneStatusVo& zone : serverList) {
        if (zone.zoneId == zoneId) return &zone;
    }
    engine::Log::Info(serverList.empty() ? "服务器列表为空" : "不存在的服务器id:" + std::to_string(zoneId));
    return nullptr;
}

void GameServerManagement::ChangeServer(int zoneId) {
    NetHost::Now().OpenWait(0, "");
    std::vector<ZoneStatusVo> zones = serverList;
    for (ZoneStatusVo& zone : zones) zone.isCurrent = zone.zoneId == zoneId;
    UpdateServerList(std::move(zones));
}

void GameServerManagement::Watch() {
    if (!NetEventManager::LoginToken.empty()) return;  // the player is in his zone
    const std::int64_t now = engine::Clock::MonotonicMs();
    const bool isDue =
        std::any_of(openTimes.begin(), openTimes.end(), [now](const auto& entry) { return entry.second <= now; });
    if (!isDue) return;
    openTimes.clear();
    StopWatch();
    // Its answer brings a new list.
    SendEventLogic::LoginServer();
}

void GameServerManagement::StopWatch() {
    FM::CancelUpdate({&serverList, "Watch", [] {}});
}

}  // namespace duskvale
