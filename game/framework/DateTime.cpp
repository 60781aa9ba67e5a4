#include "game/framework/DateTime.h"

#include <chrono>
#include <cstdio>
#include <regex>
#include <stdexcept>

#include "engine/base/Json.h"
#include "game/framework/TimeUtil.h"

namespace duskvale {

std::string DateTime::ToString() const {
    char text[96];
    std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", year, month, day, hour, minute, second);
    std::string result = text;
    if (millisecond != 0) {
        std::snprintf(text, sizeof text, ".%03d", millisecond);
        result += text;
    }
    return result;
}

DateTime DateTime::Parse(const std::string& text) {
    static const std::regex form(
        R"((\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d)(?::(\d\d)(?:\.(\d{1,9}))?)?(Z|[+-]\d\d:?\d\d)?)?)");
    std::smatch found;
    if (!std::regex_match(text, found, form)) throw std::invalid_argument("not a date: " + text);
    auto number = [&found](std::size_t group) { return found[group].matched ? std::stoi(found[group]) : 0; };
    DateTime time{number(1), number(2), number(3), number(4), number(5), number(6)};
    if (found[7].matched) time.millisecond = std::stoi((found[7].str() + "00").substr(0, 3));

    std::chrono::year_month_day date{std::chrono::year(time.year),
                                     std::chrono::month(static_cast<unsigned>(time.month)),
                                     std::chrono::day(static_cast<unsigned>(time.day))};
    if (!date.ok() || time.hour > 23 || time.minute > 59 || time.second > 59) {
        throw std::invalid_argument("not a date: " + text);
    }
    if (!found[8].matched) return time;

    std::string zone = found[8];
    std::int64_t offset = 0;
    if (zone != "Z") {
        offset = std::stoi(zone.substr(1, 2)) * 60 + std::stoi(zone.substr(zone.size() - 2));
        if (zone[0] == '-') offset = -offset;
    }
    std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count();
    std::int64_t seconds = ((days * 24 + time.hour) * 60 + time.minute - offset) * 60 + time.second;
    return TimeUtil::NetTimeToLocalDateTime(seconds * 1000 + time.millisecond);
}

void to_json(engine::Json& out, const DateTime& time) {
    out = time.ToString();
}

void from_json(const engine::Json& in, DateTime& time) {
    time = in.is_null() ? DateTime() : DateTime::Parse(in.get<std::string>());
}

}  // namespace duskvale
