#pragma once

namespace duskvale::server {

struct Call;
class Player;

// The stamina that runs cost. A run that is never reported was not played to its end, for instance because the game was
// killed or the answer to its start was lost: its player gets the stamina back.
void PayRun(Call& call, Player& player, int run, int cost);
// Before a login or another run begins. Returns how much it was.
int GiveBackUnplayedRuns(Call& call, Player& player);
// The report of a run. One that was already given back is paid again.
void SettleRunCost(Call& call, Player& player, int run);

}  // namespace duskvale::server
