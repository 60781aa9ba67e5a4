#include <gmock/gmock.h>

#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/net/StatisticsData.h"
#include "tests/net/AchievementRecorder.h"

namespace duskvale {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(StatisticsData, AccountCountersEarnAchievementsAFrameLater) {
    AchievementRecorder reports;
    StatisticsData::ResetData({{"Diamonds_ad", 60}, {"yjk_soul", 900}});
    FM::Update();
    EXPECT_THAT(reports.Take(), IsEmpty()) << "only changes are checked";
    StatisticsData::UpdateData({{"Diamonds_ad", 40}, {"yjk_soul", 0}, {"other", 5}});
    EXPECT_THAT(reports.Take(), IsEmpty());
    FM::Update();
    EXPECT_THAT(reports.Take(), ElementsAre(103, 100));
    StatisticsData::UpdateData({{"Diamonds_ad", 9900}, {"yjk_soul", 601}});
    FM::Update();
    EXPECT_THAT(reports.Take(), ElementsAre(103, 104, 105, 100, 101, 102));
    EXPECT_EQ(StatisticsData::nowData["other"], 5);
    StatisticsData::Clear();
    Session::EndGame();
}

}  // namespace
}  // namespace duskvale
