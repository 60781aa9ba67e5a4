#pragma once

// The numbers that tables, game and server share, by name.
namespace duskvale {

enum class GameMode { None = 0, Level = 1, EndLess = 2, DailyChallenge = 3, PvP = 4, Count };
enum class LevelDifficultyMode { Normal = 0, Nightmare = 1, Hell = 2 };

enum class GoodsType {
    None = 0,
    Currency = 1,
    Stamina = 2,
    UpgradeMaterial = 3,
    MemoryFragment = 4,
    MonsterSoul = 5,
    Rune = 6,
    RoleFragment = 7,
    TaskScore = 8,
    CardFragment = 9,
    Avatar = 10,
    Border = 11,
    RoleBorder = 12,
};

// What a reward gives: the goods types, and things that are no goods.
enum class RewardType {
    None = 0,
    Currency = 1,
    Stamina = 2,
    UpgradeMaterial = 3,
    MemoryFragment = 4,
    MonsterSoul = 5,
    Rune = 6,
    RoleFragment = 7,
    TaskScore = 8,
    CardFragment = 9,
    Avatar = 10,
    Border = 11,
    RoleBorder = 12,
    Group = 10000,
    UserAttr = 10001,
    Role = 10002,
};

}  // namespace duskvale
