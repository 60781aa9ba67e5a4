#include "game/data/config/MapCfg.h"

#include "engine/base/Log.h"
#include "game/data/config/CfgManager.h"

namespace duskvale {

const std::vector<RandomNode>& RandomPlanCfg::GetRandomNode() const {
    static const std::vector<RandomNode> none;
    if (!nodes) {
        engine::Log::Error("刷新分组配置[" + std::to_string(id) + "]没有设置节点");
        return none;
    }
    if (!randomNodes) {
        randomNodes.emplace();
        for (const RandomPlanDetail& entry : *nodes) {
            RandomNode node;
            node.score = entry.score;
            node.cardId = entry.cardId;
            node.cardLv = entry.cardLv;
            node.max = entry.max;
            node.type = planType != 0 ? RandomNode::Card : RandomNode::Monster;
            randomNodes->push_back(std::move(node));
        }
    }
    return *randomNodes;
}

const std::vector<FixedNode>& MapCardCfg::FixedNode() const {
    if (!fixedNodes) {
        fixedNodes.emplace();
        for (const MapInitFixedNode& entry : fixedNode) {
            fixedNodes->push_back({entry.dataType, entry.dataId, entry.dataLv, entry.count,
                                   static_cast<CardGenerateType>(entry.posType), entry.posConfig});
        }
    }
    return *fixedNodes;
}

const std::vector<RandomNode>& MapCardCfg::RandomNodes() const {
    if (!randomNodes) {
        randomNodes.emplace();
        for (const MapCardRandomNode& entry : randomPlans) {
            RandomNode node;
            node.score = entry.score;
            node.max = entry.max;
            if (entry.dataType == PlanType) {
                const RandomPlanCfg* plan = CfgManager::GetPlan(entry.dataId);
                if (!plan) continue;
                node.type = plan->planType != 0 ? RandomNode::Card : RandomNode::Monster;
                node.nodes = plan->GetRandomNode();
            } else {
                node.type = entry.dataType;
                node.cardId = entry.dataId;
                node.cardLv = entry.dataLv;
            }
            randomNodes->push_back(std::move(node));
        }
    }
    return *randomNodes;
}

const StoreCfgVo& MapStoreCfg::ToStoreVo() const {
    if (!store) store = StoreCfgVo::Create(nodes);
    return *store;
}

}  // namespace duskvale
