#pragma once

namespace duskvale::pack {

struct WrittenTables;

// Reports numbers that each table may hold by itself, but with which somebody could not win, enter, pay or get his
// reward: a board that deals nothing, a boss's level without its boss, an offer that costs nothing.
void CheckPlayable(WrittenTables& tables);

}  // namespace duskvale::pack
