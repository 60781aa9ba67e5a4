#include "game/data/stores/UserRoleData.h"

namespace duskvale {

UserRoleData::Role UserRoleData::GetUserRoleData(int roleId) {
    const Role* role = Instance ? Instance->roles.Get(roleId) : nullptr;
    return role ? *role : nullptr;
}

void UserRoleData::Reset(const std::vector<UserRoleDataVo>& roles, int version) {
    Loaded().roles.clear();
    Update(roles, version);
}

void UserRoleData::Update(const std::vector<UserRoleDataVo>& roles, int version) {
    UserRoleData& store = Loaded();
    for (const UserRoleDataVo& role : roles) store.roles[role.roleId] = std::make_shared<UserRoleDataVo>(role);
    store.Changed<UserRolesChanged>(version);
}

void UserRoleData::Members(engine::JsonMembers& json) {
    json("roles", roles);
    json("version", version);
}

}  // namespace duskvale
