#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/protocol/records/CardSetNode.h"
#include "game/protocol/records/RunStart.h"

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

// Why a match is over. Earlier servers do not tell.
enum class MatchEnd { Untold = 0, Fall = 1, LastRound = 2, GivenUp = 3 };

// How a match has ended.
struct UserPvpGameResult {
    UserPvpInfo info;
    bool win = false;
    int rounds = 0;
    MatchEnd end = MatchEnd::Untold;

    void Members(engine::JsonMembers& json) {
        json("userPvpVo", info);
        json("win", win);
        json("rounds", rounds);
        json("end", end);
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
    // By which the server knows what was done in it; 0 if that is not kept.
    int record = 0;

    void Members(engine::JsonMembers& json) {
        json("me", me);
        json("op", op);
        json("win", win);
        json("record", record);
    }
};

// A role as both sides of a match see it.
struct PlayerStateVo {
    std::int16_t handCard = 0;
    std::int16_t maxHp = 0;
    std::int16_t nowHp = 0;
    std::int16_t armor = 0;

    void Members(engine::JsonMembers& json) {
        json("handCard", handCard);
        json("maxHp", maxHp);
        json("nowHp", nowHp);
        json("armor", armor);
    }
};

enum class PvpActionType {
    Game_Start = 0,
    Player_Move = 1,
    Player_Use_Card = 2,
    Player_Time_Out = 3,
    Player_Attack = 4,
    Turn_End = 5,
    Game_Over = 9
};

// Something that one side of a match has done.
struct PvpActionVo {
    // Counts the match's actions from 1; -1 for the end of a turn.
    int ser = 0;
    PvpActionType type = PvpActionType::Game_Start;
    // User ids. The server names the next player, if any; a player does so only for a move and the end of a turn.
    int actionPlayer = 0;
    int nextPlayer = 0;
    // Cells: row and column of each.
    using Cells = std::vector<std::vector<int>>;
    Cells target;
    // What was chosen on the way, question by question: cells counted row by row, or places in a list. Where there are
    // none, the cells after the first tell it.
    std::vector<std::vector<int>> choices;
    // The card that was played.
    int card = 0;
    int cardLv = 0;
    int cardExVal = 0;
    bool cardRoast = false;
    // When the running turn ends, in Unix milliseconds; told by the server.
    long long timeout = 0;
    // The roles in the order of the start record.
    PlayerStateVo owner;
    PlayerStateVo guest;
    // The steps in the run's history.
    int step = 0;
    // With the end of a turn: how the sender's board stands after the action of that number.
    int after = 0;
    std::string digest;

    void Members(engine::JsonMembers& json) {
        json("ser", ser);
        json("type", type);
        json("actionPlayer", actionPlayer);
        json("nextPlayer", nextPlayer);
        // The ends of turns and of the match are sent without a list, all others with one, even if it is empty.
        const bool isEnd = type == PvpActionType::Turn_End || type == PvpActionType::Game_Over;
        std::optional<Cells> cells = isEnd ? std::nullopt : std::optional(target);
        json.OrNull("target", cells);
        target = cells.value_or(Cells());
        auto chosen = choices.empty() ? std::nullopt : std::optional(choices);
        json("choices", chosen);
        choices = chosen.value_or(std::vector<std::vector<int>>());
        json("card", card);
        json("cardLv", cardLv);
        json("cardExVal", cardExVal);
        json("timeout", timeout);
        json("owner", owner);
        json("guest", guest);
        json("step", step);
        if (type == PvpActionType::Player_Use_Card) json("cardRoast", cardRoast);
        if (type != PvpActionType::Turn_End) return;
        json("after", after);
        json("digest", digest);
    }
};

// A match as one of its players sees it: one that goes on, for a player who has come back, or a past one.
struct PvpNetReconnectVo {
    GameStartResult startResult;
    int randomSer = 0;
    std::map<int, std::string> cardStatus;
    std::optional<PvpActionVo> lstAction;
    // All of them, from the first.
    std::vector<PvpActionVo> actions;

    void Members(engine::JsonMembers& json) {
        json("startResult", startResult);
        json("randomSer", randomSer);
        json("cardStatus", cardStatus);
        json("lstAction", lstAction);
        json("actions", actions);
    }
};

// Asks for an opponent.
struct PvpMatchReq {
    int roleId = 0;
    int cardSet = 0;
    // The digest of the configuration bundle by which the game plays. Empty from one that doesn't tell.
    std::string tables;

    void Members(engine::JsonMembers& json) {
        json("roleId", roleId);
        json("cardSet", cardSet);
        json("tables", tables);
    }
};

}  // namespace duskvale
