#include <gtest/gtest.h>

#include <memory>

#include "engine/base/Clock.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/protocol/records/DuskvaleGameConfig.h"

namespace duskvale {
namespace {

class HunHuoTest : public testing::Test {
  protected:
    HunHuoTest() {
        engine::Clock::Hold(now);
        DuskvaleGameConfig::Now = std::make_shared<DuskvaleGameConfig>();
        DuskvaleGameConfig::Now->hunHuoInterval = 300;
        HunHuoManager::Init();
    }
    ~HunHuoTest() override {
        Session::EndGame();
        engine::Clock::Reset();
    }
    static void Pass(int seconds) {
        engine::Clock::Advance(seconds * 1000);
        FM::Update();
    }

    static constexpr std::int64_t now = 1700000000000;
};

TEST_F(HunHuoTest, ComesBackByWholeIntervalsAndKeepsTheRest) {
    HunHuoManager::count = 50;
    HunHuoManager::prvTime = now - 1000000;
    Pass(1);
    EXPECT_EQ(HunHuoManager::count, 53);
    EXPECT_EQ(HunHuoManager::prvTime, now - 100000);
    Pass(198);
    EXPECT_EQ(HunHuoManager::count, 53);
    Pass(1);
    EXPECT_EQ(HunHuoManager::count, 54);
}

TEST_F(HunHuoTest, StopsAtItsMaximumAndBeginsAnewBelowIt) {
    HunHuoManager::count = 99;
    HunHuoManager::prvTime = now - 700000;
    Pass(1);
    EXPECT_EQ(HunHuoManager::count, 100);
    Pass(3000);
    EXPECT_EQ(HunHuoManager::count, 100);
    HunHuoManager::Add(-10);
    Pass(299);
    EXPECT_EQ(HunHuoManager::count, 90);
    Pass(1);
    EXPECT_EQ(HunHuoManager::count, 91);
}

}  // namespace
}  // namespace duskvale
