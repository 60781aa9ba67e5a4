#include "game/framework/time/DateTime.h"

#include <chrono>
#include <cstdio>
#include <stdexcept>

#include "engine/base/Json.h"
#include "game/framework/time/TimeUtil.h"

namespace duskvale {
namespace {

// Reads the pieces of a date one after another.
class Reader {
  public:
    explicit Reader(const std::string& text) : text(text) {}

    [[noreturn]] void Fail() const { throw std::invalid_argument("not a date: " + text); }
    bool IsAtEnd() const { return at == text.size(); }

    bool Skip(char character) {
        bool isThere = !IsAtEnd() && text[at] == character;
        at += isThere;
        return isThere;
    }
    void Expect(char character) {
        if (!Skip(character)) Fail();
    }
    std::int32_t Number(int digits) {
        std::int32_t number = 0;
        for (; digits > 0; --digits) {
            if (!IsAtDigit()) Fail();
            number = number * 10 + (text[at++] - '0');
        }
        return number;
    }
    // Thousandths, of any number of digits.
    std::int32_t Fraction() {
        std::int32_t result = Number(1) * 100;
        for (std::int32_t unit = 10; IsAtDigit(); unit /= 10) result += Number(1) * unit;
        return result;
    }

  private:
    bool IsAtDigit() const { return !IsAtEnd() && text[at] >= '0' && text[at] <= '9'; }

    const std::string& text;
    std::size_t at = 0;
};

}  // namespace

bool DateTime::IsValid() const {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    const auto isWithin = [](std::int32_t number, std::int32_t count) { return number >= 0 && number < count; };
    return year > 0 && year < 10000 && date.ok() && isWithin(hour, 24) && isWithin(minute, 60) &&
           isWithin(second, 60) && isWithin(millisecond, 1000);
}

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
    Reader reader(text);
    DateTime time;
    time.year = reader.Number(4);
    reader.Expect('-');
    time.month = reader.Number(2);
    reader.Expect('-');
    time.day = reader.Number(2);
    if (!time.IsValid()) reader.Fail();
    if (reader.IsAtEnd()) return time;

    if (!reader.Skip('T')) reader.Expect(' ');
    time.hour = reader.Number(2);
    reader.Expect(':');
    time.minute = reader.Number(2);
    if (reader.Skip(':')) time.second = reader.Number(2);
    if (reader.Skip('.')) time.millisecond = reader.Fraction();
    if (!time.IsValid()) reader.Fail();
    if (reader.IsAtEnd()) return time;

    // Minutes that the time is ahead of universal time.
    std::int64_t offset = 0;
    if (!reader.Skip('Z')) {
        bool isBehind = reader.Skip('-');
        if (!isBehind) reader.Expect('+');
        offset = reader.Number(2) * 60;
        reader.Skip(':');
        offset += reader.Number(2);
        if (isBehind) offset = -offset;
    }
    if (!reader.IsAtEnd()) reader.Fail();
    const std::chrono::year_month_day date{std::chrono::year(time.year),
                                           std::chrono::month(static_cast<unsigned>(time.month)),
                                           std::chrono::day(static_cast<unsigned>(time.day))};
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
