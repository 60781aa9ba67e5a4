#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "game/data/config/Enums.h"
#include "game/data/config/LevelConfig.h"
#include "game/protocol/records/RewardItemVo.h"

// The daily challenges: hand-made puzzle runs of the table "challengeCfg".
namespace duskvale {

enum class GoalType { KillMonster = 1, UseCard = 2, CardCount = 3, Step = 4, HpVal = 5 };

// How a goal compares its number. In JSON by name; a number is also read.
struct ComparerType {
    enum Value : int { Eq = 0, Gt = 1, Lt = 2, GtAndEq = 3, LtAndEq = 4 };
    Value value = Eq;
    operator Value() const { return value; }
};
void to_json(engine::Json& out, const ComparerType& comparer);
void from_json(const engine::Json& in, ComparerType& comparer);

struct GameGoalNode {
    GoalType type = GoalType::KillMonster;
    int id = 0;
    ComparerType comparer;
    int num = 0;
    // With the placeholders "{now}" and "{num}".
    std::string remark;
    void Members(engine::JsonMembers& json) {
        json("type", type);
        json("id", id);
        json("comparer", comparer);
        json("num", num);
        json("remark", remark);
    }
};

struct ChallengeRole {
    int roleId = 0;
    std::optional<int> maxHp;
    std::optional<int> nowHp;
    std::optional<int> armor;
    std::optional<int> handCardCount;
    void Members(engine::JsonMembers& json) {
        json("roleId", roleId);
        json("maxHp", maxHp);
        json("nowHp", nowHp);
        json("armor", armor);
        json("handCardCount", handCardCount);
    }
};

struct DailyCardNode {
    // A CardDataType: monster or card.
    int dataType = 0;
    int dataId = 0;
    // A weight; negative: placed so many times on the first board.
    int score = 0;
    int max = 0;
    // Row and column.
    std::optional<std::vector<int>> pos;
    void Members(engine::JsonMembers& json) {
        json("dataType", dataType);
        json("dataId", dataId);
        json("score", score);
        json("max", max);
        json("pos", pos);
    }
};

struct DailyChallengeCfg {
    int id = 0;
    int initMonsterCount = 0;
    std::vector<DailyCardNode> cardNodes;
    // Absent: the store of record 1.
    std::optional<std::vector<DailyCardNode>> storeNodes;
    // Card id to its level in this challenge.
    std::map<int, int> cardLv;
    MoveEndAddCardWay addCardWay = MoveEndAddCardWay::None;
    ChallengeRole role;
    std::vector<int> playerPos;
    // Reported when won; 0 for none.
    int achieveId = 0;
    int chapterId = 0;
    std::vector<GameGoalNode> gameGoals;
    // Goals that must be met; 0 for all.
    int goalsNeed = 0;
    std::string banner;
    std::vector<RewardItemVo> rewards;
    std::string name;
    // The goal window shows the progress of each goal.
    bool showDetail = true;
    std::string remark;
    std::map<PlayerPropertyType, int> playerProperty;
    // Card ids, as texts, that the hand starts with.
    std::vector<std::string> initHc;
    std::map<std::string, std::string> extendCfg;

    int Id() const { return id; }
    LvConfigVo GetLvCfgVo() const { return LvConfigVo::CreateDailyCfg(*this); }
    StoreCfgVo GetStoreCfg() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("initMonsterCount", initMonsterCount);
        json("card", cardNodes);
        json("store", storeNodes);
        json("lv", cardLv);
        json("addWay", addCardWay);
        json("role", role);
        json("pos", playerPos);
        json("achieveId", achieveId);
        json("chapterId", chapterId);
        json("gameGoals", gameGoals);
        json("goalsNeed", goalsNeed);
        json("banner", banner);
        json("rewards", rewards);
        json("name", name);
        json("showDetail", showDetail);
        json("remark", remark);
        json("pp", playerProperty);
        json("initHc", initHc);
        json("extendCfg", extendCfg);
    }
};

}  // namespace duskvale
