#pragma once

namespace duskvale {

// How far the player has come, as the entries to the modes ask for it.
bool IsPastNormal(int chapterId);  // the chapter is won at its first difficulty
bool HasEndless(int chapterId);    // its endless floors are open
int MostEndlessSteps();            // of the best run on any floor; 0 before the first

}  // namespace duskvale
