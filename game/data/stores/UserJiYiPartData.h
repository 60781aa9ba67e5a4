#pragma once
#include <set>
#include <string>
#include <vector>

#include "game/data/stores/PlayerStore.h"

namespace duskvale {

struct FragmentsChanged {
    static constexpr const char* Name = "jiYiChange";
};

// The memory fragments that the player owns.
class UserJiYiPartData : public PlayerStore<UserJiYiPartData> {
  public:
    static bool CheckState(int partId);
    static int NowCount();
    static std::set<int> Owned();

    // One bit for each id.
    static void UpdateAll(const std::string& flags, int version);
    static void Update(const std::vector<int>& partIds, int version);

    void LoadSuc() override;
    void Members(engine::JsonMembers& json) override;

  private:
    std::vector<int> data;
};

}  // namespace duskvale
