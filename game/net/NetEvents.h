#pragma once

// What the bus tells of the server's answers.
namespace duskvale {

class HttpEventConfig;
enum class RequestEnd;

struct RoleUpgraded {
    static constexpr const char* Name = "roleUpgrade";
};

// The server has not done what was asked, whatever the reason. Windows that wait for its answer need not any more.
struct RequestFailed {
    static constexpr const char* Name = "requestFailed";
    const HttpEventConfig* at = nullptr;
    RequestEnd end = {};
};

// A code to log in is on its way to the player's phone.
struct CheckCodeSent {
    static constexpr const char* Name = "checkCode";
};

}  // namespace duskvale
