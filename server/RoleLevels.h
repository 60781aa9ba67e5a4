#pragma once
#include <optional>

#include "game/framework/base/OrderedMap.h"

namespace duskvale {
struct UserRoleDataVo;
}

namespace duskvale::server {

class Catalogue;

// A role's way to its next level.
struct NextLevel {
    // What the player pays, goods id to count.
    OrderedMap<int, int> price;
    // The experience that the role has gathered itself pays first. So much of it goes.
    int gathered = 0;
};
// None at the role's height.
std::optional<NextLevel> NextLevelOf(const Catalogue& catalogue, const UserRoleDataVo& role);

}  // namespace duskvale::server
