#pragma once

namespace duskvale {

struct ChapterDataVo;
enum class GameMode;

// What a player must have done before he may play a mode. The game asks it before it shows the way into a run, and the
// server before it grants one.
struct ModeGate {
    // The chapter in which it is to be done, and whether the player's record of it says so.
    int chapter;
    bool (*isOpen)(const ChapterDataVo& record);
    // Tells a player who is not there yet.
    const char* hint;

    // Null for a mode that is open from the start.
    static const ModeGate* Of(GameMode mode);
};

}  // namespace duskvale
