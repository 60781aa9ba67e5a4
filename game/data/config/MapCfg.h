#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "game/data/config/LevelConfig.h"

// The tables "plan", "mapCardCfg" and "mapStoreCfg": what boards and in-run stores are filled from.
namespace duskvale {

struct RandomPlanDetail {
    // Card or monster id.
    int cardId = 0;
    int score = 0;
    int max = 0;
    int cardLv = 0;
    void Members(engine::JsonMembers& json) {
        json("cardId", cardId);
        json("score", score);
        json("max", max);
        json("cardLv", cardLv);
    }
};

// A weighted group of cards or monsters.
struct RandomPlanCfg {
    int UserGroup = 0;
    int id = 0;
    // 0 monsters, else cards; the in-run store takes only plans of type 1.
    int planType = 0;
    std::optional<std::vector<RandomPlanDetail>> nodes;

    int Id() const { return id; }
    const std::vector<RandomNode>& GetRandomNode() const;

    void Members(engine::JsonMembers& json) {
        json("UserGroup", UserGroup);
        json("id", id);
        json("planType", planType);
        json("nodes", nodes);
    }

  private:
    mutable std::optional<std::vector<RandomNode>> randomNodes;
};

struct MapInitFixedNode {
    int dataType = 0;
    int dataId = 0;
    int dataLv = 0;
    int count = 0;
    int posType = 0;
    // Row and column.
    std::vector<int> posConfig;
    void Members(engine::JsonMembers& json) {
        json("dataType", dataType);
        json("dataId", dataId);
        json("dataLv", dataLv);
        json("count", count);
        json("posType", posType);
        json("posConfig", engine::IntText{posConfig});
    }
};

struct MapCardRandomNode {
    // 11: dataId is a plan.
    int dataType = 0;
    int dataId = 0;
    int dataLv = 0;
    int max = 0;
    int score = 0;
    void Members(engine::JsonMembers& json) {
        json("dataType", dataType);
        json("dataId", dataId);
        json("dataLv", dataLv);
        json("max", max);
        json("score", score);
    }
};

// What a board holds.
struct MapCardCfg {
    // The data type of an entry that stands for a whole plan.
    static constexpr int PlanType = 11;

    int id = 0;
    std::vector<MapInitFixedNode> fixedNode;
    std::vector<MapCardRandomNode> randomPlans;

    int Id() const { return id; }
    const std::vector<duskvale::FixedNode>& FixedNode() const;
    const std::vector<RandomNode>& RandomNodes() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("fixedNode", fixedNode);
        json("randomPlans", randomPlans);
    }

  private:
    mutable std::optional<std::vector<duskvale::FixedNode>> fixedNodes;
    mutable std::optional<std::vector<RandomNode>> randomNodes;
};

struct MapStoreDetail {
    int siteIndex = 0;
    // 11: dataId is a plan.
    int dataType = 0;
    int dataId = 0;
    int score = 0;
    void Members(engine::JsonMembers& json) {
        json("siteIndex", siteIndex);
        json("dataType", dataType);
        json("dataId", dataId);
        json("score", score);
    }
};

// What an in-run store offers.
struct MapStoreCfg {
    int id = 0;
    std::vector<MapStoreDetail> nodes;

    int Id() const { return id; }
    const StoreCfgVo& ToStoreVo() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("nodes", nodes);
    }

  private:
    mutable std::optional<StoreCfgVo> store;
};

}  // namespace duskvale
