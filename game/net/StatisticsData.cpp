#include "game/net/StatisticsData.h"

#include "game/data/ids/AchieveIds.h"
#include "game/framework/base/Integer.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Counters.h"

namespace duskvale {

std::map<std::string, int> StatisticsData::nowData;
static const ResetWithPlayer reset(StatisticsData::nowData);

void StatisticsData::ResetData(std::map<std::string, int> counters) {
    nowData = std::move(counters);
}

void StatisticsData::UpdateData(const std::map<std::string, int>& changes) {
    for (const auto& [name, change] : changes) nowData[name] = Integer(nowData[name]) + change;
    // Checked once the whole update is in.
    if (changes.contains(Counters::AdDiamonds)) FM::Nextframe(CheckAdBoxAchieve);
    if (changes.contains(Counters::SoulHours)) FM::Nextframe(CheckSoulAchieve);
}

void StatisticsData::Clear() {
    nowData.clear();
}

void StatisticsData::CheckAdBoxAchieve() {
    const int count = nowData[Counters::AdDiamonds];
    if (count >= 100) SendEventLogic::AchieveComplete(AchieveIds::AdBoxes100);
    if (count >= 1000) SendEventLogic::AchieveComplete(AchieveIds::AdBoxes1000);
    if (count >= 10000) SendEventLogic::AchieveComplete(AchieveIds::AdBoxes10000);
}

void StatisticsData::CheckSoulAchieve() {
    const int count = nowData[Counters::SoulHours];
    if (count > 300) SendEventLogic::AchieveComplete(AchieveIds::SoulHelp301);
    if (count > 900) SendEventLogic::AchieveComplete(AchieveIds::SoulHelp901);
    if (count > 1500) SendEventLogic::AchieveComplete(AchieveIds::SoulHelp1501);
}

}  // namespace duskvale
