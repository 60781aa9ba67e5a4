#pragma once
#include <vector>

namespace duskvale::server {

class Database;
struct Call;

// What the players' best endless runs came to at the end of each week in which they played, ordered by score.
void PrepareEndlessWeeks(Database& database);

// After each endless run.
void NoteEndlessWeek(const Call& call);

// The weeks in which the player was on the endless road.
std::vector<int> EndlessWeeksOf(const Call& call);

// The player's place, from 1, on the endless board as it stood when the week ended; 0 for none.
int EndlessPlace(const Call& call, int week);

}  // namespace duskvale::server
