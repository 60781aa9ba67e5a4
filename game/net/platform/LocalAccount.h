#pragma once
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// Who plays on this machine: made at the first start and kept in the save folder, readable by its owner alone.
struct LocalAccount {
    std::string userId;
    // Proves to the server that the account is this machine's. A secret.
    std::string sessionId;
    std::string deviceId;

    // Throws when the file cannot be read or written: a new account in its place would lose the player's progress.
    static LocalAccount Load();

    void Members(engine::JsonMembers& json) {
        json("userId", userId);
        json("sessionId", sessionId);
        json("deviceId", deviceId);
    }
};

}  // namespace duskvale
