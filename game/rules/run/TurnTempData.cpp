#include "game/rules/run/TurnTempData.h"

#include "game/framework/base/Session.h"

namespace duskvale {

TurnTempData::Marks TurnTempData::marks;
static const ResetWithRun reset(TurnTempData::marks);

bool TurnTempData::AddData(Purpose purpose, const std::string& subKey) {
    return marks[purpose].insert(subKey).second;
}

void TurnTempData::RemoveData(Purpose purpose, const std::string& subKey) {
    marks[purpose].erase(subKey);
}

bool TurnTempData::CheckData(Purpose purpose, const std::string& subKey) {
    return marks[purpose].contains(subKey);
}

int TurnTempData::AddBtfsAttack(int dataId) {
    AddData(BtfsAttack, std::to_string(dataId));
    return static_cast<int>(marks[BtfsAttack].size());
}

void TurnTempData::Clear() {
    for (auto& purpose : marks) purpose.clear();
}

}  // namespace duskvale
