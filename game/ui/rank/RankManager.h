#pragma once
#include <functional>
#include <utility>
#include <vector>

#include "game/protocol/records/RankRecords.h"

namespace duskvale {

struct NetEventData;

enum class GameRankType { Default, Endless, Pvp };

// The server's leaderboards, as far as they were asked for. A page stays fresh for half an hour.
class RankManager {
  public:
    // The places that were asked for, as far as there are so many players, and the player's own entry, whose place and
    // score are -1 where he has none. No list when the server cannot be reached.
    using Receiver = std::function<void(const std::vector<RankVo>* list, const RankVo& self)>;

    // `board` is a RankType, or the chapter for GameRankType::Endless. The answer may come at once.
    static void GetRankData(int board, const Receiver& callback, int start, int end, GameRankType type);
    static void GetEndlessRankData(int chapter, const Receiver& callback, int start, int end) {
        GetRankData(chapter, callback, start, end, GameRankType::Endless);
    }
    static int KeyOf(int board, GameRankType type) { return type == GameRankType::Endless ? EndlessKey(board) : board; }
    static int EndlessKey(int chapter) { return chapter << 16; }
    // The board is to be asked for again: the player has a new result.
    static void SetRankOld(int key);
    // The board has no place `end`.
    static bool CheckEnd(int key, int end);

    // The window with the general boards, those of an endless floor, or that of the matches.
    static void OpenRank();
    static void OpenLevelRankPanel(int chapter, int floor);
    static void OpenPvpRankPanel();

    // The rank of a match score, and the stars in it.
    static std::pair<int, int> GetPvpTierAndStar(int score);

    // The server's answer.
    static void RankData(const NetEventData& event);
};

}  // namespace duskvale
