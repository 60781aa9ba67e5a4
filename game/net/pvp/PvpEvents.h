#pragma once
#include <optional>

#include "game/protocol/records/PvpRecords.h"

namespace duskvale {

// What the link of live matches tells the lobby of matches and the run.

// The player's standing is there, or is another one.
struct PvpStandingChanged {
    static constexpr const char* Name = "pvpStandingChanged";
};

struct PvpMatchFound {
    static constexpr const char* Name = "pvpMatchFound";
    GameStartResult start;
};

// No opponent is looked for any more.
struct PvpMatchCancelled {
    static constexpr const char* Name = "pvpMatchCancelled";
};

// Something that a player of the match has done, in the order of the server.
struct PvpActionCame {
    static constexpr const char* Name = "pvpActionCame";
    PvpActionVo action;
};

// The player is back in a match that has gone on.
struct PvpMatchResumed {
    static constexpr const char* Name = "pvpMatchResumed";
    PvpNetReconnectVo match;
};

struct PvpMatchOver {
    static constexpr const char* Name = "pvpMatchOver";
    // None when the server has not told it in time: it is in the reports later.
    std::optional<UserPvpGameResult> result;
};

// The server holds no match with the player: it has started again, or could not count it. Also told to who has none.
struct PvpMatchLost {
    static constexpr const char* Name = "pvpMatchLost";
};

}  // namespace duskvale
