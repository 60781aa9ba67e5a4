#include "game/data/config/JiYiCfgManager.h"

#include <charconv>
#include <map>

#include "engine/base/Log.h"
#include "game/data/LangTools.h"
#include "game/data/config/FromBundle.h"

namespace duskvale {
namespace {

using Part = const JiYiPartCfg*;

struct Index {
    OrderedMap<int, JiYiPartCfg> byId;
    std::map<int, std::map<int, Part>> byGroup;
    std::map<int, Part> byMonster;
    std::map<std::string, std::vector<Part>> byStore;
    std::map<std::string, Part> byOrigin;
    std::vector<Part> runeMerge;
};

// Fragments whose place in the grid the screen is drawn for.
const std::map<int, int> partGrid = {{8, 4},  {9, 1},  {12, 3}, {13, 2}, {17, 0},  {18, 10}, {19, 6},  {21, 15},
                                     {26, 5}, {28, 7}, {29, 8}, {30, 9}, {31, 11}, {37, 14}, {39, 13}, {42, 12}};

void AddMonsters(Index& index, Part part) {
    const std::string& text = part->originConfig;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find(',', begin), text.size());
        int id = 0;
        const auto [stop, error] = std::from_chars(text.data() + begin, text.data() + end, id);
        if (error == std::errc() && stop == text.data() + end) index.byMonster[id] = part;
        begin = end + 1;
    }
}

FromBundle<Index> index(
    [](Index& made) {
        std::vector<JiYiPartCfg> table;
        GameConfig::LoadCfg("jiyi", table);
        for (const JiYiPartCfg& row : table) {
            JiYiPartCfg& part = made.byId.insert_or_assign(row.id, row);
            const std::string id = std::to_string(part.id);
            if (const auto grid = partGrid.find(part.id); grid != partGrid.end()) part.grid = grid->second;
            if (!part.originConfig.empty()) made.byOrigin[part.originConfig] = &part;
            if (!made.byGroup[part.jiYiGroup].emplace(part.partNo, &part).second) {
                engine::Log::Error("碎片" + id + "序号重复");
            }
            if (part.sourceType == JiYiPartCfg::Monster) {
                if (part.originConfig.empty()) engine::Log::Error("怪物掉落的记忆碎片" + id + "没有配置配置怪物id");
                AddMonsters(made, &part);
            } else if (part.sourceType == JiYiPartCfg::Store) {
                if (part.originConfig.empty()) {
                    engine::Log::Error("商店购买碎片" + id + "没有配置配置key");
                } else {
                    made.byStore[part.originConfig].push_back(&part);
                }
            } else if (part.sourceType == JiYiPartCfg::RuneMerge) {
                made.runeMerge.push_back(&part);
            }
        }
    },
    "jiyi");

template <class Map, class Key>
Part Find(const Map& map, const Key& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : found->second;
}

std::string Key(int chapter, int node) {
    return std::to_string(chapter) + "_" + std::to_string(node);
}

}  // namespace

std::string JiYiPartCfg::Name() const {
    return LangTools::GetLocalString("part") + "#" + std::to_string(id);
}

const OrderedMap<int, JiYiPartCfg>& JiYiCfgManager::Init() {
    return index.Get().byId;
}

const JiYiPartCfg* JiYiCfgManager::GetCfg(int id) {
    return Init().Get(id);
}

const JiYiPartCfg* JiYiCfgManager::GetCfg(int group, int partNo) {
    const auto& groups = index.Get().byGroup;
    const auto found = groups.find(group);
    return found == groups.end() ? nullptr : Find(found->second, partNo);
}

std::vector<const JiYiPartCfg*> JiYiCfgManager::GetAllByGroup(int group) {
    std::vector<Part> parts;
    const auto& groups = index.Get().byGroup;
    if (const auto found = groups.find(group); found != groups.end()) {
        for (const auto& [no, part] : found->second) parts.push_back(part);
    }
    return parts;
}

int JiYiCfgManager::GetPartCount() {
    return static_cast<int>(Init().size());
}

const JiYiPartCfg* JiYiCfgManager::GetMonsterPart(int monsterId) {
    return Find(index.Get().byMonster, monsterId);
}

const std::vector<const JiYiPartCfg*>& JiYiCfgManager::GetStorePart(int chapter, int node, int level) {
    static const std::vector<Part> none;
    const auto& stores = index.Get().byStore;
    for (const std::string& key :
         {Key(chapter, node) + "_" + std::to_string(level), Key(chapter, node), std::to_string(chapter)}) {
        if (const auto found = stores.find(key); found != stores.end()) return found->second;
    }
    return none;
}

std::vector<const JiYiPartCfg*> JiYiCfgManager::GetParts(int chapter, int node) {
    std::vector<Part> parts;
    const std::string prefix = Key(chapter, node) + "_";
    for (const auto& [id, part] : Init()) {
        if (part.originConfig.starts_with(prefix)) parts.push_back(&part);
    }
    return parts;
}

const JiYiPartCfg* JiYiCfgManager::GetPart(int chapter, int node, int level) {
    return Find(index.Get().byOrigin, Key(chapter, node) + "_" + std::to_string(level));
}

const std::vector<const JiYiPartCfg*>& JiYiCfgManager::GetFuWenMerge() {
    return index.Get().runeMerge;
}

}  // namespace duskvale
