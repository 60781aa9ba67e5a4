#include "server/Calendar.h"

#include <chrono>
#include <ctime>

#include "game/framework/time/TimeUtil.h"

namespace duskvale::server {

int DayOf(std::int64_t unixMs) {
    using namespace std::chrono;
    const DateTime time = TimeUtil::NetTimeToLocalDateTime(unixMs);
    const year_month_day date{year(time.year), month(static_cast<unsigned>(time.month)),
                              day(static_cast<unsigned>(time.day))};
    return static_cast<int>(sys_days(date).time_since_epoch().count());
}

constexpr int thursday = 3;  // the first day of all

int WeekOf(std::int64_t unixMs) {
    return (DayOf(unixMs) + thursday) / 7;
}

int WeekdayOf(std::int64_t unixMs) {
    return (DayOf(unixMs) + thursday) % 7;
}

int MonthOf(std::int64_t unixMs) {
    const DateTime time = TimeUtil::NetTimeToLocalDateTime(unixMs);
    return time.year * 12 + time.month;
}

std::int64_t UtcOffsetAt(std::int64_t unixMs) {
    const auto seconds = static_cast<std::time_t>(unixMs / 1000);
    std::tm local{};
    localtime_r(&seconds, &local);
    return std::int64_t{1000} * local.tm_gmtoff;
}

}  // namespace duskvale::server
