#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/config/Enums.h"

namespace duskvale {

// A status effect of the table "tag".
struct TagVo {
    std::string tagId;
    // The behaviour's class, by its name in TagFactory.cpp.
    std::string tagClass;
    TagType tagType = TagType::Nerf;
    std::string nameKey;
    std::string tagName;
    std::string res;
    // Switches, 1 for yes.
    int showIcon = 0;
    int showDetail = 0;
    int canPurify = 0;
    int keepInHand = 0;
    // Lower ones act first.
    int callSort = 0;

    const std::string& Id() const { return tagId; }

    void Members(engine::JsonMembers& json) {
        json("tagId", tagId);
        json("tagClass", tagClass);
        json("tagType", tagType);
        json("nameKey", nameKey);
        json("tagName", tagName);
        json("res", res);
        json("showIcon", showIcon);
        json("showDetail", showDetail);
        json("canPurify", canPurify);
        json("keepInHand", keepInHand);
        json("callSort", callSort);
    }
};

// How a monster group takes harm and healing of one nature.
struct NatureFactorCfg {
    double hurt = 1;
    double resume = 1;

    void Members(engine::JsonMembers& json) {
        json("hurt", hurt);
        json("resume", resume);
    }
};

// A family of monsters of the table "monsterGroup".
struct MonsterGroupVo {
    int id = 0;
    std::string groupName;
    // JSON text: nature (name or number) to its factors.
    std::string natureCfg;
    // Tags that never stick to these monsters.
    std::vector<std::string> immuneTags;

    int Id() const { return id; }
    // 1 for a nature that is not configured.
    double GetHurtFactor(NatureType nature) const;
    double GetResumeFactor(NatureType nature) const;
    const NatureFactorCfg* GetNatureFactorCfg(NatureType nature) const;
    void ParseNatureCfg() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("groupName", groupName);
        json("natureConfig", natureCfg);
        json("immuneTags", immuneTags);
    }

  private:
    mutable bool natureParsed = false;
    mutable std::unordered_map<NatureType, NatureFactorCfg> nature;
};

}  // namespace duskvale
