#pragma once
#include <functional>
#include <vector>

#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/RewardItemVo.h"

namespace duskvale {

// A reward of the collection book.
struct CollectionCfg {
    enum Type { Fragments = 1, Monsters = 2, Achievements = 3 };
    int id = 0;
    // What is counted.
    int type = 0;
    int num = 0;
    RewardItemVo reward;

    int Id() const { return id; }

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("type", type);
        json("num", num);
        json("reward", reward);
    }
};

class CollectionCfgManager {
  public:
    static const OrderedMap<int, CollectionCfg>& Init();
    static int GetCount();
    static const CollectionCfg* GetCfg(int id);
    // In table order.
    static std::vector<const CollectionCfg*> GetAllByType(int type);
    // Whether a reward of the type is due at that count and not yet claimed.
    static bool HasNewReward(int type, int count, const std::function<bool(int id)>& isClaimed);
};

}  // namespace duskvale
