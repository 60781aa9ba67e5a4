#pragma once
#include <functional>
#include <memory>
#include <string>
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

    // When a kind of rune acts: 0 never, 2 only when the role is set up.
    enum Trigger { Never = 0, AtRoleInit = 2 };
    static inline std::function<int(int runeId)> TriggerType = [](int) { return Never; };
    // For the rest of the run the role carries this rune in place of its own of the same kind.
    static inline std::function<void(RoleCard& role, const std::shared_ptr<FuWenData>& rune)> TempRuneUpgrade =
        [](RoleCard&, const auto&) {};
    static inline std::function<std::string(const FuWenData& rune)> Describe = [](const FuWenData&) { return ""; };
};

}  // namespace duskvale
