#pragma once
#include <vector>

#include "game/data/stores/PlayerStore.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/PlayerRecords.h"

namespace duskvale {

struct UserRolesChanged {
    static constexpr const char* Name = "userRoleChange";
};

// The player's record of every role that he owns.
class UserRoleData : public PlayerStore<UserRoleData> {
  public:
    using Role = std::shared_ptr<UserRoleDataVo>;
    OrderedMap<int, Role> roles;

    // Null when the role is not owned.
    static Role GetUserRoleData(int roleId);

    static void Reset(const std::vector<UserRoleDataVo>& roles, int version);
    static void Update(const std::vector<UserRoleDataVo>& roles, int version);

    void Members(engine::JsonMembers& json) override;
};

}  // namespace duskvale
