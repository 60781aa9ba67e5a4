#pragma once
#include <string>
#include <vector>

#include "game/data/stores/PlayerStore.h"

namespace duskvale {

struct AchievementsChanged {
    static constexpr const char* Name = "achieveChange";
};

struct AchievementCompleted {
    static constexpr const char* Name = "achieveComplete";
    int id = 0;
};

// The achievements that the player has completed.
class AchieveData : public PlayerStore<AchieveData> {
  public:
    static bool AchieveStat(int id);
    static int GetCompleteCount();

    // One bit for each id.
    static void Update(const std::string& flags, int version);
    static void AchieveComplete(const std::vector<int>& ids, int version);

    void LoadSuc() override;
    void Members(engine::JsonMembers& json) override;

  private:
    std::vector<int> _achieveState;
};

}  // namespace duskvale
