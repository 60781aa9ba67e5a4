#pragma once
#include <vector>

namespace duskvale::server {

class Database;
struct Call;

enum class WeekBoard { Endless, Matches };

// What a player had reached when a week ended in which he played.
struct WeekScore {
    int week = 0;
    // On the endless road the steps of the week's best runs, in matches the stars of all tiers.
    int score = 0;
};

void PrepareWeekScores(Database& database);

// After each run or match; the last one of the week stays.
void NoteWeekScore(Database& database, WeekBoard board, int player, const WeekScore& reached);

// After a run on an endless floor. Answers the score that the player now has in this week.
int NoteEndlessRun(const Call& call, int chapter, int floor, int steps);

std::vector<WeekScore> WeekScoresOf(const Call& call, WeekBoard board);

// The player's place, from 1, on the board as it stood when that week ended; 0 for none.
int PlaceAtEndOf(const Call& call, WeekBoard board, const WeekScore& own);

}  // namespace duskvale::server
