#pragma once
#include <set>
#include <string>
#include <vector>

#include "tools/balance/Journey.h"
#include "tools/balance/PlayedRun.h"

namespace duskvale::balance {

// How the journeys went, day by day and place by place.
void PrintJourneys(const std::vector<Journey>& journeys);

// The runs of one kind of player at a place.
struct PlaceRuns {
    Place place;
    Mind mind;
    std::vector<PlayedRun> runs;
};
// One line a place, and what is met there and nowhere.
void PrintPlaces(const std::vector<PlaceRuns>& cells);

// What the tables hold and `met` doesn't: see PlayedRun.
void PrintNeverMet(const std::set<std::string>& met);

}  // namespace duskvale::balance
