#pragma once

namespace duskvale::server {

struct Call;

// Delivers what is due, and answers the list of the player's letters.
void SendLetters(Call& call);

}  // namespace duskvale::server
