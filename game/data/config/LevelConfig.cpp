#include "game/data/config/LevelConfig.h"

#include <charconv>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/Cfgm.h"

namespace duskvale {
namespace {

bool ParseNumber(std::string_view text, int& number) {
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && stop == text.data() + text.size();
}

}  // namespace

std::vector<IntScoreNode> LvConfigVo::ParseMonsterCount(const std::string& text) {
    std::vector<IntScoreNode> counts;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find(',', begin), text.size());
        const std::string_view entry = std::string_view(text).substr(begin, end - begin);
        begin = end + 1;
        if (entry.empty()) continue;
        const std::size_t colon = std::min(entry.find(':'), entry.size());
        IntScoreNode node(0, 1);
        bool good = ParseNumber(entry.substr(0, colon), node.key);
        if (colon < entry.size()) {
            const std::string_view weight = entry.substr(colon + 1);
            good = good && ParseNumber(weight.substr(0, weight.find(':')), node.score);
        }
        if (good) {
            counts.push_back(node);
        } else {
            engine::Log::Error("怪物数量配置错误:" + text);
        }
    }
    if (counts.empty()) counts.emplace_back(7, 1);
    return counts;
}

void LvConfigVo::ParseFromMapCardConfig(int id) {
    const MapCardCfg* cfg = CfgManager::GetMapCardCfg(id);
    if (!cfg) return;
    mustNodes = cfg->FixedNode();
    for (const RandomNode& node : cfg->RandomNodes()) {
        (node.type == RandomNode::Monster ? monsterNodes : cardNodes).push_back(node);
    }
}

LvConfigVo LvConfigVo::CreateLevelCfg(const ChapterLvCfg& level) {
    LvConfigVo cfg;
    cfg.monsterCountCfg = ParseMonsterCount(level.initMonster);
    cfg.isBossLv = level.isBossLv;
    cfg.autoPass = level.autoPass;
    cfg.ParseFromMapCardConfig(level.mapCardCfg);
    return cfg;
}

LvConfigVo LvConfigVo::CreateEndlessCfg(const EndlessCfg& floor) {
    LvConfigVo cfg;
    cfg.monsterCountCfg = ParseMonsterCount(floor.initMonster);
    cfg.isBossLv = true;
    cfg.ParseFromMapCardConfig(floor.mapCardConfig);
    return cfg;
}

LvConfigVo LvConfigVo::CreatePvpCfg(const PvpMapConfig& map) {
    LvConfigVo cfg;
    cfg.monsterCountCfg = ParseMonsterCount(map.initMonster);
    cfg.ParseFromMapCardConfig(map.mapCardCfg);
    return cfg;
}

LvConfigVo LvConfigVo::CreateDailyCfg(const DailyChallengeCfg& challenge) {
    LvConfigVo cfg;
    cfg.monsterCountCfg = {{challenge.initMonsterCount, 1}};
    for (const DailyCardNode& entry : challenge.cardNodes) {
        if (entry.score < 0) {
            FixedNode node;
            node.dataType = entry.dataType;
            node.dataId = entry.dataId;
            node.count = -entry.score;
            if (entry.pos) node.pos = *entry.pos;
            node.posType = entry.pos ? CardGenerateType::Absolute : CardGenerateType::Random;
            cfg.mustNodes.push_back(std::move(node));
            continue;
        }
        RandomNode node;
        node.score = entry.score;
        node.cardId = entry.dataId;
        node.max = entry.max;
        node.type = entry.dataType;
        if (node.type == RandomNode::Monster) {
            cfg.monsterNodes.push_back(std::move(node));
        } else if (node.type == RandomNode::Card) {
            cfg.cardNodes.push_back(std::move(node));
        } else {
            engine::Log::Error("挑战刷新配置错误，未知的数据类型:" + std::to_string(entry.dataType));
        }
    }
    return cfg;
}

std::vector<RandomNode> LvConfigVo::RandomNodes() const {
    std::vector<RandomNode> nodes = monsterNodes;
    nodes.insert(nodes.end(), cardNodes.begin(), cardNodes.end());
    return nodes;
}

std::string LvConfigVo::ToString() const {
    return engine::ToJson(*this).dump();
}

StoreCfgVo StoreCfgVo::Create(const std::vector<MapStoreDetail>& rows) {
    StoreCfgVo store;
    for (const MapStoreDetail& row : rows) {
        if (row.siteIndex < 0) {
            engine::Log::Error("商店位置配置出现错误:" + std::to_string(row.siteIndex));
            continue;
        }
        // Made even if the row itself is dropped below: the slot counts as configured.
        std::vector<RandomNode>& site = store._cfg[row.siteIndex];
        RandomNode node;
        node.score = row.score;
        node.cardId = row.dataId;
        node.type = row.dataType;
        if (row.dataType == MapCardCfg::PlanType) {
            const RandomPlanCfg* plan = CfgManager::GetPlan(row.dataId);
            if (!plan || plan->planType != RandomNode::Card) continue;
            node.type = RandomNode::Card;
            node.nodes = plan->GetRandomNode();
        }
        site.push_back(std::move(node));
    }
    return store;
}

StoreCfgVo StoreCfgVo::Create(const std::vector<DailyCardNode>& nodes) {
    StoreCfgVo store;
    for (const DailyCardNode& entry : nodes) {
        RandomNode node;
        node.score = entry.score;
        node.cardId = entry.dataId;
        node.type = RandomNode::Card;
        store._cfg[0].push_back(std::move(node));
    }
    return store;
}

std::vector<RandomNode> StoreCfgVo::GetSiteNodes(int site) const {
    if (_cfg.empty()) return {};
    auto next = _cfg.upper_bound(site);
    if (next != _cfg.begin()) --next;
    return next->second;
}

StoreCfgVo DailyChallengeCfg::GetStoreCfg() const {
    if (storeNodes) return StoreCfgVo::Create(*storeNodes);
    const MapStoreCfg* usual = CfgManager::GetMapStoreCfg(1);
    return usual ? usual->ToStoreVo() : StoreCfgVo();
}

}  // namespace duskvale
