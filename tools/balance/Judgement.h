#pragma once

namespace duskvale::balance {

constexpr double lost = -1000;

// How good the run's position is, about in HP. Only what a player sees on the board.
// With `plans` the judge also looks at the way that is left: a level wants its steps, and emptied cells stay empty.
double Judge(bool plans);

}  // namespace duskvale::balance
