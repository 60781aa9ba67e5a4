#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/TimeUtil.h"
#include "game/ui/summon/ChouKaManager.h"

using namespace duskvale;

TEST(Lottery, CountsTheDrawsOfToday) {
    constexpr std::int64_t day = 24 * 3600 * 1000;
    engine::Clock::Hold(1'700'000'000'000);
    EXPECT_EQ(ChouKaManager::FreeCount(), 0) << "nothing is known yet";
    EXPECT_EQ(ChouKaManager::GetBiChu().first, 0);
    ChouKaManager::lotteryFreeTimes = 2;
    ChouKaManager::maxCount = 30;
    EXPECT_EQ(ChouKaManager::FreeCount(), 2);
    const struct {
        std::int64_t ago;
        int used, left, today;
    } cases[] = {{0, 1, 1, 4}, {0, 2, 0, 4}, {0, 5, 0, 4}, {day, 2, 2, 0}};
    for (const auto& each : cases) {
        SCOPED_TRACE(&each - cases);
        auto draws = std::make_shared<UserLotteryVo>();
        draws->lastDraw = TimeUtil::NetTimeToLocalDateTime(TimeUtil::GetNowTime() - each.ago);
        draws->todayFree = each.used;
        draws->curCount = 4;
        draws->drawCount = 7;
        ChouKaManager::userLotteryVo = draws;
        EXPECT_EQ(ChouKaManager::FreeCount(), each.left);
        EXPECT_EQ(ChouKaManager::GetCurrentCount().first, each.today);
        EXPECT_EQ(ChouKaManager::GetBiChu().first, 23);
    }
    Session::EndPlayer();
    EXPECT_EQ(ChouKaManager::FreeCount(), 0);
    engine::Clock::Reset();
}
