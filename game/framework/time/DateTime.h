#pragma once
#include <compare>
#include <cstdint>
#include <string>

#include "engine/base/JsonFwd.h"

namespace duskvale {

// A local date and time: `TimeUtil::serverOffset` tells whose calendar that is. The default is the "no date" of saves
// and peers: the first of year 1.
struct DateTime {
    std::int32_t year = 1, month = 1, day = 1;
    std::int32_t hour = 0, minute = 0, second = 0, millisecond = 0;

    auto operator<=>(const DateTime&) const = default;

    // Whether the calendar and the clock have such a time.
    bool IsValid() const;

    // "2000-01-31T08:05:09", with ".123" behind it where there are milliseconds.
    std::string ToString() const;
    // Reads the same, the date alone too, and moves a time with "Z" or an offset to local time. Throws else.
    static DateTime Parse(const std::string& text);

    friend void to_json(engine::Json& out, const DateTime& time);
    friend void from_json(const engine::Json& in, DateTime& time);
};

}  // namespace duskvale
