#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/data/config/AttributeValues.h"
#include "game/data/config/LevelAttributes.h"

namespace duskvale {

// A playable character of the table "role".
struct RoleVo {
    int id = 0;
    std::string res;
    // One value a role level each.
    std::vector<int> maxHp;
    std::vector<int> handCardCount;
    std::vector<int> armor;
    std::vector<int> fuWenSlotCount;
    std::string remark;
    std::string nameKey;
    // The behaviour's class, by its name in RoleClasses().
    std::string className;
    // Role fragments needed to unlock it.
    int unlockNeed = 0;
    int conditionParam1 = 0;
    LevelAttributes attrJson;

    int Id() const { return id; }

    template <class T>
    AttributeValue<T> GetAttrCfg(std::string_view name, int level) const {
        return attrJson.Get<T>(name, level);
    }
    int GetIntAttr(std::string_view name, int level) const { return attrJson.Get<int>(name, level); }
    double GetDoubleAttr(std::string_view name, int level) const { return attrJson.Get<double>(name, level); }
    const std::vector<InitTagVo>* GetTagsAttr(std::string_view name, int level) const {
        return attrJson.Get<std::vector<InitTagVo>>(name, level);
    }

    int GetMaxHp(int level) const;
    int GetArmor(int level) const;
    int GetHandCardCount(int level) const;

    // A copy that answers the given numbers at every level: a run's role has the numbers of its start record.
    RoleVo CreateNew(std::optional<int> maxHp, std::optional<int> armor, std::optional<int> handCardCount) const;

    void Members(engine::JsonMembers& json);
};

}  // namespace duskvale
