#pragma once

// What the bus tells of the server's answers.
namespace duskvale {

class HttpEventConfig;
enum class RequestEnd;

struct RoleUpgraded {
    static constexpr const char* Name = "roleUpgrade";
    int roleId = 0;
};

// The server has not done what was asked, whatever the reason. Windows that wait for its answer need not any more.
struct RequestFailed {
    static constexpr const char* Name = "requestFailed";
    const HttpEventConfig* at = nullptr;
    RequestEnd end = {};
};

// The game is in step with the server again: after a login, and after answers that got lost. Windows ask again for what
// they lack.
struct PlayerSynced {
    static constexpr const char* Name = "playerSynced";
};

// A code to log in is on its way to the player's phone.
struct CheckCodeSent {
    static constexpr const char* Name = "checkCode";
};

}  // namespace duskvale
