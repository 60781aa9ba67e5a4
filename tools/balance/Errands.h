#pragma once

namespace duskvale::balance {

class Account;

// What a player does between his runs beside raising roles and cards.

// Takes what waits for him: of souls, letters, tasks, days, milestones and the supply pass, and an advertisement's
// diamonds.
void TakeRewards(Account& account);

// The best runes go to the roles, the highest first; the others become dust, which raises those in use.
// The number of stars that the runes have gained.
int TendRunes(Account& account);

}  // namespace duskvale::balance
