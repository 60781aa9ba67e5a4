#include "game/data/stores/AchieveData.h"

#include "game/data/config/CfgManager.h"
#include "game/framework/text/FlagText.h"

namespace duskvale {

bool AchieveData::AchieveStat(int id) {
    return Instance && MarkOf(Instance->_achieveState, id) > 0;
}

int AchieveData::GetCompleteCount() {
    if (!Instance) return 0;
    const std::vector<int>& states = Instance->_achieveState;
    return static_cast<int>(std::count_if(states.begin(), states.end(), [](int state) { return state > 0; }));
}

void AchieveData::Update(const std::string& flags, int version) {
    std::vector<int> states = FlagText::Read(flags);
    states.resize(RoomForIds(CfgManager::GetAllAchieve()));
    AchieveData& store = Loaded();
    store._achieveState = std::move(states);
    store.Changed<AchievementsChanged>(version);
}

void AchieveData::AchieveComplete(const std::vector<int>& ids, int version) {
    AchieveData& store = Loaded();
    for (int id : ids) {
        int* state = PlaceOf(store._achieveState, id);
        if (!state || *state > 0) continue;
        *state = 1;
        EM::Send(AchievementCompleted{id});
    }
    store.Changed<AchievementsChanged>(std::max(store.version, version));
}

void AchieveData::LoadSuc() {
    if (_achieveState.empty()) _achieveState.resize(RoomForIds(CfgManager::GetAllAchieve()));
    PlayerStore::LoadSuc();
}

void AchieveData::Members(engine::JsonMembers& json) {
    json("data", _achieveState);
    json("version", version);
}

}  // namespace duskvale
