#pragma once
#include <cstdint>

namespace duskvale::server {

// The local day, week and month of a time in Unix milliseconds, as numbers that grow by one. Weeks begin on Monday.
int DayOf(std::int64_t unixMs);
int WeekOf(std::int64_t unixMs);
// From 0 for Monday to 6.
int WeekdayOf(std::int64_t unixMs);
int MonthOf(std::int64_t unixMs);

// How far the local clock is ahead of UTC then, in milliseconds.
std::int64_t UtcOffsetAt(std::int64_t unixMs);

}  // namespace duskvale::server
