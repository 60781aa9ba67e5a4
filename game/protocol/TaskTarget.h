#pragma once

namespace duskvale {

// What a task counts.
enum class TaskTarget {
    EndlessRun = 1,
    DailyChallenge = 2,
    ChapterRun = 3,
    LoginDay = 4,
    Ad = 5,
    DeckEdit = 6,
    SoulHarvest = 7,
    Activity = 8,
    Summon = 9,
    Purchase = 10,
    RuneUpgrade = 11,
    Upgrade = 12,
};

}  // namespace duskvale
