#pragma once
#include <string>
#include <vector>

#include "game/data/config/AttributeValues.h"
#include "game/data/config/LevelAttributes.h"

namespace duskvale {

struct MonsterGroupVo;

// A kind of monster of the table "monster".
struct MonsterVo {
    int id = 0;
    // The name as the designers write it, for errors and a few descriptions.
    std::string monsterName;
    bool hasSoul = false;
    // What cannot hurt it: 0 nothing, 1 weapons, 2 magic, 3 ranged hits, 4 everything.
    int invalidAttackType = 0;
    MonsterType bossType = MonsterType::Normal;
    // 1 hides the kind in the collection.
    int cardHiddenMode = 0;
    std::string nameKey;
    // The behaviour's class, by its name in MonsterClasses().
    std::string className;
    std::string res;
    LevelAttributes attrConfig;
    std::string remark;
    // Possible coin drops: decimal integers separated by ",".
    std::string coins;
    double endlessGrowBase = 0;
    // The endless mode may turn it into a Master.
    bool canBeSuper = false;
    int groupId = 0;
    // Set once the groups are loaded.
    const MonsterGroupVo* monsterGroup = nullptr;
    BorderEffectType borderEffect = BorderEffectType::None;

    int Id() const { return id; }

    template <class T>
    AttributeValue<T> GetAttrCfg(int level, std::string_view name) const {
        return attrConfig.Get<T>(name, level);
    }
    int GetIntAttr(int level, std::string_view name) const { return attrConfig.Get<int>(name, level); }
    double GetDoubleAttr(int level, std::string_view name) const { return attrConfig.Get<double>(name, level); }
    const std::string* GetAttr(int level, std::string_view name) const {
        return attrConfig.Get<std::string>(name, level);
    }
    // Null when absent.
    const std::vector<InitTagVo>* GetTagAttr(int level, std::string_view name) const {
        return attrConfig.Get<std::vector<InitTagVo>>(name, level);
    }
    const std::vector<InitTagVo>* GetInitTag(int level) const { return GetTagAttr(level, "tag"); }
    int GetInitVal(int level) const { return GetIntAttr(level, "val"); }

    // The possible coin drops; [0] when the text is not a list of numbers.
    const std::vector<int>& GetCoinArr() const;

    void Members(engine::JsonMembers& json);

  private:
    mutable std::vector<int> coinArr;
};

}  // namespace duskvale
