#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/data/records/CardSetNode.h"

namespace duskvale {

// The player's standing in matches.
struct UserPvpInfo {
    // 1 to 5; anything else is none.
    int tier = 0;
    int star = 0;
    int tierRank = 0;
    int allRank = 0;
    int maxRank = 0;
    int maxTier = 0;
    int maxStar = 0;
    int winWeek = 0;
    int winTotal = 0;
    int winWeekRate = 0;
    // In percent.
    int winRate = 0;
    int winStreak = 0;
    int winMaxStreak = 0;
    int exp = 0;
    int upgradeExp = 0;
    int lstRole = 0;
    int lstCardSet = 0;
    std::shared_ptr<CardSetNode> lastCardSet;
    // The cards played most, first the most frequent.
    std::vector<int> popularCards;

    void Members(engine::JsonMembers& json) {
        json("tier", tier);
        json("star", star);
        json("tierRank", tierRank);
        json("allRank", allRank);
        json("maxRank", maxRank);
        json("maxTier", maxTier);
        json("maxStar", maxStar);
        json("winWeek", winWeek);
        json("winTotal", winTotal);
        json("winWeekRate", winWeekRate);
        json("winRate", winRate);
        json("winStreak", winStreak);
        json("winMaxStreak", winMaxStreak);
        json("exp", exp);
        json("upgradeExp", upgradeExp);
        json("lstRole", lstRole);
        json("lstCardSet", lstCardSet);
        json("lastCardSet", lastCardSet);
        json("popularCards", popularCards);
    }
};

// How a match has ended.
struct UserPvpGameResult {
    UserPvpInfo info;
    bool win = false;
    int rounds = 0;

    void Members(engine::JsonMembers& json) {
        json("userPvpVo", info);
        json("win", win);
        json("rounds", rounds);
    }
};

// One side of a past match.
struct UserPvpReportInfo {
    int tier = 0;
    int star = 0;
    int roleId = 0;
    int maxHp = 0;
    int armor = 0;
    int avatar = 0;
    int avatarBorder = 0;
    std::string nickName;
    std::vector<int> cardIds;

    void Members(engine::JsonMembers& json) {
        json("tier", tier);
        json("star", star);
        json("roleId", roleId);
        json("maxHp", maxHp);
        json("armor", armor);
        json("avatar", avatar);
        json("avatarBorder", avatarBorder);
        json("nickName", nickName);
        json("cardIds", cardIds);
    }
};

// A past match.
struct UserPvpReportResult {
    UserPvpReportInfo me;
    UserPvpReportInfo op;
    bool win = false;

    void Members(engine::JsonMembers& json) {
        json("me", me);
        json("op", op);
        json("win", win);
    }
};

}  // namespace duskvale
