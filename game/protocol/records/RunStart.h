#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/protocol/Kinds.h"
#include "game/protocol/records/PlayerRecords.h"

namespace duskvale {

struct GameStartReq {
    GameMode gameMode = GameMode::None;
    int chapter = 0;
    int nodeNo = 0;
    int roleId = 0;
    LevelDifficultyMode difficultyMode = LevelDifficultyMode::Normal;
    int cardSet = 0;

    void Members(engine::JsonMembers& json) {
        json("gameMode", gameMode);
        json("chapter", chapter);
        json("nodeNo", nodeNo);
        json("roleId", roleId);
        json("difficultyMode", difficultyMode);
        json("cardSet", cardSet);
    }
};

// A role as it enters a run.
struct StartRoleInfo {
    int roleId = 0;
    int userId = 0;
    int nowHp = 0;
    int maxHp = 0;
    int armor = 0;
    int handCardCount = 0;
    // The role's level: the two sides of a match must know both.
    int lv = 1;
    int avatar = 0;
    int avatarBorder = 0;
    int roleBorder = 0;
    std::string nickName;
    std::vector<UserRuneVo> runes;
    // The parts of the nickname; the game's own, never sent.
    std::vector<int> names;

    void Members(engine::JsonMembers& json) {
        json("roleId", roleId);
        json("userId", userId);
        json("nowHp", nowHp);
        json("maxHp", maxHp);
        json("armor", armor);
        json("handCardCount", handCardCount);
        json("avatar", avatar);
        json("avatarBorder", avatarBorder);
        json("roleBorder", roleBorder);
        json("nickName", nickName);
        json("lv", lv);
        json("runes", runes);
    }
};

// What the player owns when a run starts, as far as rules ask for it.
struct PlayerFacts {
    std::map<int, int> cardLevels;
    std::map<int, int> roleLevels;
    std::set<int> fragments;
    std::set<int> souls;
    // Monsters that he has met.
    std::set<int> monsters;
};

// How a run starts: the same data gives the same run.
struct GameStartResult {
    int gameId = 0;
    // One for each role.
    std::vector<StartRoleInfo> roleInfos;
    int seed = 0;
    int chapter = 0;
    int mapNo = 0;
    LevelDifficultyMode difficult = LevelDifficultyMode::Normal;
    GameMode gameMode = GameMode::None;
    long long timeout = 0;
    // The cards of the player's deck.
    std::vector<int> cardIds;
    // The game's own; a match alone is sent with what it needs of them.
    PlayerFacts player;

    void Members(engine::JsonMembers& json) {
        json("id", gameId);
        json("roleInfos", roleInfos);
        json("seed", seed);
        json("chapter", chapter);
        json("mapNo", mapNo);
        json("difficult", difficult);
        json("gameMode", gameMode);
        json("timeout", timeout);
        json("cardIds", cardIds);
        // The server plays the match too, and a record of it must play again after the next upgrade.
        if (gameMode == GameMode::PvP) json("cardLevels", player.cardLevels);
    }
};

}  // namespace duskvale
