#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "game/data/stores/FuWenData.h"

namespace duskvale {

class RoleCard;

// What the runes do to a role when it is set up. The room of the runes fills this in; without it they do nothing.
struct RuneRules {
    using Step = std::function<void(RoleCard& role, const std::vector<std::shared_ptr<FuWenData>>& runes)>;

    // For a role that enters a run, and for one that is only shown.
    static inline Step RoleInit = [](RoleCard&, const auto&) {};
    static inline Step RoleShow = [](RoleCard&, const auto&) {};
};

}  // namespace duskvale
