#pragma once

// What the bus tells of the server's answers.
namespace duskvale {

struct RoleUpgraded {
    static constexpr const char* Name = "roleUpgrade";
};

// A code to log in is on its way to the player's phone.
struct CheckCodeSent {
    static constexpr const char* Name = "checkCode";
};

}  // namespace duskvale
