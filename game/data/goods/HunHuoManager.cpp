#include "game/data/goods/HunHuoManager.h"

#include <algorithm>
#include <cstdlib>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/TimeUtil.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/protocol/records/LoginRecords.h"

namespace duskvale {
namespace {

struct Recovery {
    std::int64_t autoResumeTime = 0;  // of the last look

    Recovery() {
        FM::RegisterUpdate({this, "Recover", [this] { Recover(); }});
    }
    ~Recovery() {
        FM::CancelUpdate({this, "Recover", [] {}});
    }

    void Recover() {
        constexpr std::int64_t pauseMs = 1000;
        const std::int64_t now = TimeUtil::GetNowTime();
        const auto& config = DuskvaleGameConfig::Now;
        const int count = HunHuoManager::count, max = HunHuoManager::max;
        if (count >= max || std::abs(now - autoResumeTime) < pauseMs || !config || config->hunHuoInterval <= 0) return;
        autoResumeTime = now;
        std::int64_t next = HunHuoManager::prvTime;
        const int points = TimeUtil::CalRecoverNum(next, config->hunHuoInterval * pauseMs, 1, next);
        HunHuoManager::prvTime = next;
        if (points > 0) HunHuoManager::Add(std::min(max - count, points));
    }
};
PerPlayer<Recovery> recovery;

}  // namespace

int HunHuoManager::max = 100;
int HunHuoManager::count = 0;
int HunHuoManager::freeCountUsed = 0;
int HunHuoManager::diamondAds = 0;
int HunHuoManager::bought = 0;
std::int64_t HunHuoManager::prvTime = 0;
static const ResetWithPlayer reset(HunHuoManager::max, HunHuoManager::count, HunHuoManager::freeCountUsed,
                                   HunHuoManager::diamondAds, HunHuoManager::bought, HunHuoManager::prvTime);

void HunHuoManager::Init() {
    recovery->autoResumeTime = TimeUtil::GetNowTime();
}

void HunHuoManager::UpdateData(const HunHuoDataVo& data) {
    count = data.now;
    max = data.max;
    freeCountUsed = data.adUseTimes;
    diamondAds = data.diamondAds;
    bought = data.bought;
    TimeUtil::serverOffset = data.utcOffset;
    prvTime = TimeUtil::LocalTimeToUtcLong(data.lastTime);
    EM::Send(StaminaChanged{});
}

void HunHuoManager::Add(int points) {
    const bool wasFull = count >= max;
    count += points;
    // The first point after a full bar takes a whole interval.
    if (wasFull != (count >= max)) prvTime = TimeUtil::GetNowTime();
    EM::Send(StaminaChanged{});
}

}  // namespace duskvale
