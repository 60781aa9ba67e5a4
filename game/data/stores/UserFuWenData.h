#pragma once
#include <array>
#include <functional>
#include <map>
#include <vector>

#include "game/data/stores/FuWenData.h"
#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/PlayerRecords.h"

namespace duskvale {

struct RunesChanged {
    static constexpr const char* Name = "userFuWenChange";
};

// The runes that the player owns, and which role carries which.
class UserFuWenData : public PlayerStore<UserFuWenData> {
  public:
    using Rune = std::shared_ptr<FuWenData>;
    static constexpr int SlotCount = 3;

    // By item id.
    OrderedMap<int, Rune> items;

    // Null when it is not owned.
    static Rune GetRuneData(int itemId);
    // The item in each slot, 0 for an empty one; no slots at all when the role carries nothing.
    static std::vector<int> GetRoleRunes(int roleId);
    // All runes, or those that the filter accepts.
    static int Count(const std::function<bool(const FuWenData&)>& filter = nullptr);
    static Rune CreateData(const UserRuneVo& rune);

    static void UpdateAll(const std::vector<UserRuneVo>& runes, int version);
    static void Update(const std::vector<UserRuneVo>& runes, const std::vector<int>& removed, int version);

    void LoadSuc() override;
    void Members(engine::JsonMembers& json) override;

  private:
    void RebuildEquips();

    std::map<int, std::array<int, SlotCount>> equips;
};

}  // namespace duskvale
