#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/framework/base/OrderedMap.h"

namespace duskvale {

// A memory fragment: one part of a story.
struct JiYiPartCfg {
    enum Source { Monster = 1, Store = 3, RuneMerge = 4 };
    int id = 0;
    // The story, and the number within it.
    int jiYiGroup = 0;
    int partNo = 0;
    std::string res;
    int sourceType = 0;
    // For monsters their ids separated by ","; else "chapter", "chapter_node" or "chapter_node_level".
    std::string originConfig;
    std::string originRemark;
    std::string remark;
    std::optional<int> grid;

    int Id() const { return id; }
    std::string Name() const;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("jiYiGroup", jiYiGroup);
        json("partNo", partNo);
        json("res", res);
        json("sourceType", sourceType);
        json("originConfig", originConfig);
        json("originRemark", originRemark);
        json("remark", remark);
        json("grid", grid);
    }
};

class JiYiCfgManager {
  public:
    static const OrderedMap<int, JiYiPartCfg>& Init();
    static const JiYiPartCfg* GetCfg(int id);
    static const JiYiPartCfg* GetCfg(int group, int partNo);
    // By part number.
    static std::vector<const JiYiPartCfg*> GetAllByGroup(int group);
    static int GetPartCount();
    static const JiYiPartCfg* GetMonsterPart(int monsterId);
    // What the store sells at the level, else at the node, else in the chapter; empty when nothing.
    static const std::vector<const JiYiPartCfg*>& GetStorePart(int chapter, int node, int level);
    static std::vector<const JiYiPartCfg*> GetParts(int chapter, int node);
    static const JiYiPartCfg* GetPart(int chapter, int node, int level);
    static const std::vector<const JiYiPartCfg*>& GetFuWenMerge();
};

}  // namespace duskvale
