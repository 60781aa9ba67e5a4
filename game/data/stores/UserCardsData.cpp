#include "game/data/stores/UserCardsData.h"

#include "engine/base/Log.h"

namespace duskvale {

int UserCardsData::GetUserCardLv(int cardId) {
    const int* level = Instance ? Instance->_cardLv.Get(cardId) : nullptr;
    return level ? *level : 0;
}

std::vector<int> UserCardsData::GetAllUserCardIds() {
    std::vector<int> ids;
    if (!Instance) return ids;
    for (const auto& [id, level] : Instance->_cardLv) {
        if (level > 0) ids.push_back(id);
    }
    return ids;
}

void UserCardsData::UpdateAll(OrderedMap<int, int> levels, int version) {
    UserCardsData& store = Loaded();
    store._cardLv = std::move(levels);
    store.Changed<CardLevelsChanged>(version);
}

void UserCardsData::Update(const std::vector<std::vector<int>>& changes, int version) {
    UserCardsData& store = Loaded();
    std::vector<int> unlocked;
    for (const std::vector<int>& change : changes) {
        if (change.size() != 2) {
            engine::Log::Error("数据长度不正确");
            continue;
        }
        const int held = GetUserCardLv(change[0]);
        if (held >= change[1]) continue;
        store._cardLv[change[0]] = change[1];
        if (held == 0) unlocked.push_back(change[0]);
    }
    store.Changed<CardLevelsChanged>(std::max(store.version, version));
    if (!unlocked.empty()) EM::Send(CardsUnlocked{unlocked});
}

void UserCardsData::Members(engine::JsonMembers& json) {
    json("data", _cardLv);
    json("version", version);
}

}  // namespace duskvale
