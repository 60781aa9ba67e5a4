#pragma once
#include <stdexcept>
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// Who plays on this machine: made at the first start and kept in the save folder, readable by its owner alone. Without
// it the player's progress cannot be opened, so there are two copies, and each mends the other.
struct LocalAccount {
    std::string userId;
    // Proves to the server that the account is this machine's. A secret.
    std::string sessionId;
    std::string deviceId;
    // Tells a damaged file.
    std::string digest;

    // Both copies held something else. They have been put aside, so that the next Load makes a new account.
    struct Damaged : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    // Read once a login. Throws when there is neither an account nor room for a new one.
    static const LocalAccount& Load();

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("sessionId", sessionId);
        json("deviceId", deviceId);
        json("digest", digest);
    }
};

}  // namespace duskvale
