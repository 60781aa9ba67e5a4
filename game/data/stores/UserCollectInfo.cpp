#include "game/data/stores/UserCollectInfo.h"

#include "game/framework/text/FlagText.h"

namespace duskvale {

bool UserCollectInfo::CheckState(int rewardId) {
    return Instance && MarkOf(Instance->_nowData, rewardId) == 1;
}

void UserCollectInfo::UpdateAll(const std::string& flags, int version) {
    std::vector<int> taken = FlagText::Read(flags);
    UserCollectInfo& store = Loaded();
    store._nowData = std::move(taken);
    store.Changed<CollectRewardsChanged>(version);
}

void UserCollectInfo::Update(const std::vector<int>& rewardIds, int version) {
    if (rewardIds.empty()) return;
    UserCollectInfo& store = Loaded();
    for (int id : rewardIds) {
        if (int* taken = PlaceOf(store._nowData, id)) *taken = 1;
    }
    store.Changed<CollectRewardsChanged>(version);
}

void UserCollectInfo::Members(engine::JsonMembers& json) {
    json("_nowData", _nowData);
    json("version", version);
}

}  // namespace duskvale
