#pragma once
#include <string>

namespace duskvale {

struct ChapterDataVo;
enum class GameMode;

// What a player must have done before he may play a mode. The game asks it before it shows the way into a run, and the
// server before it grants one.
struct ModeGate {
    // The chapter in which it is to be done, and whether the player's record of it says so.
    int chapter;
    bool (*isOpen)(const ChapterDataVo& record);
    // Who is to be beaten, where it is not the last boss of the chapter.
    const char* boss = nullptr;

    // Tells a player who is not there yet. The tables know who guards the end of the chapter.
    std::string Hint(const std::string& lastBoss) const;

    // Null for a mode that is open from the start.
    static const ModeGate* Of(GameMode mode);
};

}  // namespace duskvale
