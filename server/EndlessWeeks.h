#pragma once
#include <cstdint>

namespace duskvale::server {

class Catalogue;
class Player;
struct Call;

// After each endless run: what the player's best runs come to at the end of the week.
void NoteEndlessWeek(Player& player, const Catalogue& catalogue, std::int64_t now);

// The player's place, from 1, on the endless board as it stood when the week ended; 0 for none.
int EndlessPlace(const Call& call, int week);

}  // namespace duskvale::server
