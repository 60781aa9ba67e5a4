#pragma once
#include <string>
#include <vector>

#include "game/data/stores/PlayerStore.h"

namespace duskvale {

struct CollectRewardsChanged {
    static constexpr const char* Name = "CollectRewardChange";
};

// The rewards of the collection book that the player has taken.
class UserCollectInfo : public PlayerStore<UserCollectInfo> {
  public:
    static bool CheckState(int rewardId);

    // One bit for each id.
    static void UpdateAll(const std::string& flags, int version);
    static void Update(const std::vector<int>& rewardIds, int version);

    void Members(engine::JsonMembers& json) override;

  private:
    std::vector<int> _nowData;
};

}  // namespace duskvale
