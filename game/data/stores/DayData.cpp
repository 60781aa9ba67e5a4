#include "game/data/stores/DayData.h"

#include "game/framework/time/TimeUtil.h"

namespace duskvale {

int DayData::GetData(const std::string& key) {
    CheckDay();
    const auto found = data.find(key);
    return found == data.end() ? 0 : found->second;
}

void DayData::SetData(const std::string& key, int value) {
    CheckDay();
    data[key] = value;
}

void DayData::CheckDay() {
    const int today = TimeUtil::GetNowDay();
    if (today == lastDay) return;
    lastDay = today;
    data.clear();
}

void DayData::Members(engine::JsonMembers& json) {
    json("lastDay", lastDay);
    json("data", data);
}

}  // namespace duskvale
