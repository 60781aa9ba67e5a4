#pragma once
#include <optional>

#include "game/rules/Fwd.h"

namespace duskvale {

// How far a role sees. Some monsters bring darkness over the board, and then it needs light.
class Sight {
  public:
    static constexpr int everything = 4;

    // In steps from cell to cell; none while it is not dark.
    static std::optional<int> Of(const RoleCard& role);
    static bool Reaches(const RoleCard& role, Cell cell);
    // A card whose targets all lie in the dark is not played.
    static bool AllowsCard(const RolePtr& role, const NormalCard& card);
    // The role says that it sees nothing to aim at.
    static void Complain(const RolePtr& role);
};

}  // namespace duskvale
