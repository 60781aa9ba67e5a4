#include "game/data/goods/HunHuoManager.h"

#include <algorithm>
#include <cstdlib>

#include "game/data/Constants.h"
#include "game/framework/base/EM.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/protocol/records/LoginRecords.h"

namespace duskvale {

void HunHuoManager::Init() {
    autoResumeTime = TimeUtil::GetNowTime();
    FM::RegisterUpdate({&count, "Recover", Recover});
}

void HunHuoManager::UpdateData(const HunHuoDataVo& data) {
    count = data.now;
    max = data.max;
    freeCountUsed = data.adUseTimes;
    prvTime = TimeUtil::LocalTimeToUtcLong(data.lastTime);
    EM::Send(Constants::GameEvent::RefreshHunhuo);
}

void HunHuoManager::Recover() {
    constexpr std::int64_t pauseMs = 1000;
    const std::int64_t now = TimeUtil::GetNowTime();
    const auto& config = DuskvaleGameConfig::Now;
    if (count >= max || std::abs(now - autoResumeTime) < pauseMs || !config || config->hunHuoInterval <= 0) return;
    autoResumeTime = now;
    std::int64_t next = prvTime;
    const int points = TimeUtil::CalRecoverNum(prvTime, config->hunHuoInterval * pauseMs, 1, next);
    prvTime = next;
    if (points > 0) Add(std::min(max - count, points));
}

void HunHuoManager::Add(int points) {
    const bool wasFull = count >= max;
    count += points;
    // The first point after a full bar takes a whole interval.
    if (wasFull != (count >= max)) prvTime = TimeUtil::GetNowTime();
    EM::Send(Constants::GameEvent::RefreshHunhuo);
}

void HunHuoManager::Reset() {
    FM::CancelUpdate({&count, "Recover", Recover});
    max = 100;
    count = freeCountUsed = 0;
    prvTime = autoResumeTime = 0;
}

}  // namespace duskvale
