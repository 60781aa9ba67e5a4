#pragma once

namespace duskvale::server {

struct Call;

// With the player's first request of a day: letters for his places on the general boards.
void SendDayPrizes(Call& call);

// Delivers what is due, and answers the list of the player's letters.
void SendLetters(Call& call);

}  // namespace duskvale::server
