#include "game/data/stores/UserFuWenData.h"

#include "engine/base/Log.h"

namespace duskvale {

UserFuWenData::Rune UserFuWenData::GetRuneData(int itemId) {
    const Rune* rune = Instance ? Instance->items.Get(itemId) : nullptr;
    return rune ? *rune : nullptr;
}

std::vector<int> UserFuWenData::GetRoleRunes(int roleId) {
    if (!Instance) return {};
    const auto found = Instance->equips.find(roleId);
    if (found == Instance->equips.end()) return {};
    return {found->second.begin(), found->second.end()};
}

int UserFuWenData::Count(const std::function<bool(const FuWenData&)>& filter) {
    if (!Instance) return 0;
    return static_cast<int>(std::count_if(Instance->items.begin(), Instance->items.end(),
                                          [&filter](const auto& item) { return !filter || filter(*item.second); }));
}

UserFuWenData::Rune UserFuWenData::CreateData(const UserRuneVo& rune) {
    auto data = std::make_shared<FuWenData>();
    data->itemId = rune.id;
    data->rid = rune.roleId;
    data->index = rune.index;
    data->fuWenCfgId = rune.type;
    data->quality = rune.quality;
    data->star = rune.star;
    for (const auto& [property, amount] : rune.property) {
        data->property[static_cast<FuWenData::FuWenProperty>(property)] = amount;
    }
    return data;
}

void UserFuWenData::UpdateAll(const std::vector<UserRuneVo>& runes, int version) {
    UserFuWenData& store = Loaded();
    store.items.clear();
    for (const UserRuneVo& rune : runes) store.items[rune.id] = CreateData(rune);
    store.RebuildEquips();
    store.Changed<RunesChanged>(version);
}

void UserFuWenData::Update(const std::vector<UserRuneVo>& runes, const std::vector<int>& removed, int version) {
    UserFuWenData& store = Loaded();
    for (int itemId : removed) {
        store.items.erase(itemId);
        engine::Log::Info("移除符文" + std::to_string(itemId));
    }
    for (const UserRuneVo& rune : runes) {
        store.items[rune.id] = CreateData(rune);
        engine::Log::Info("添加符文:" + std::to_string(rune.id));
    }
    store.RebuildEquips();
    store.Changed<RunesChanged>(version);
}

void UserFuWenData::LoadSuc() {
    RebuildEquips();
    PlayerStore::LoadSuc();
}

void UserFuWenData::RebuildEquips() {
    equips.clear();
    for (const auto& [itemId, rune] : items) {
        if (rune->rid <= 0) continue;
        if (rune->index < 0 || rune->index >= SlotCount) {
            engine::Log::Warning("rune " + std::to_string(itemId) + " is in a slot that no role has");
            continue;
        }
        equips[rune->rid][static_cast<std::size_t>(rune->index)] = itemId;
    }
}

void UserFuWenData::Members(engine::JsonMembers& json) {
    json("items", items);
    json("version", version);
}

}  // namespace duskvale
