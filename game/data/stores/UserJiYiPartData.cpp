#include "game/data/stores/UserJiYiPartData.h"

#include "game/data/config/JiYiCfgManager.h"
#include "game/framework/text/FlagText.h"

namespace duskvale {

bool UserJiYiPartData::CheckState(int partId) {
    return Instance && MarkOf(Instance->data, partId) == 1;
}

int UserJiYiPartData::NowCount() {
    return Instance ? static_cast<int>(std::count(Instance->data.begin(), Instance->data.end(), 1)) : 0;
}

std::set<int> UserJiYiPartData::Owned() {
    std::set<int> ids;
    const int room = Instance ? static_cast<int>(Instance->data.size()) : 0;
    for (int id = 0; id < room; ++id) {
        if (CheckState(id)) ids.insert(id);
    }
    return ids;
}

void UserJiYiPartData::UpdateAll(const std::string& flags, int version) {
    std::vector<int> owned = FlagText::Read(flags);
    owned.resize(RoomForIds(JiYiCfgManager::Init()));
    UserJiYiPartData& store = Loaded();
    store.data = std::move(owned);
    store.Changed<FragmentsChanged>(version);
}

void UserJiYiPartData::Update(const std::vector<int>& partIds, int version) {
    UserJiYiPartData& store = Loaded();
    for (int id : partIds) {
        if (int* owned = PlaceOf(store.data, id)) *owned = 1;
    }
    store.Changed<FragmentsChanged>(version);
}

void UserJiYiPartData::LoadSuc() {
    if (data.empty()) data.resize(RoomForIds(JiYiCfgManager::Init()));
    PlayerStore::LoadSuc();
}

void UserJiYiPartData::Members(engine::JsonMembers& json) {
    json("data", data);
    json("version", version);
}

}  // namespace duskvale
