#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "game/framework/time/DateTime.h"
#include "game/framework/time/FM.h"

namespace engine {
class Component;
}

namespace duskvale {

class INetTime;

// The network has told the time: TimeUtil has it.
struct TimeSynced {
    static constexpr const char* Name = "syncTimeSuc";
};

// A delay that belongs to a host: Call starts it, and nothing happens if the host is gone by then, or out of the scene.
class DelayNode {
  public:
    DelayNode(WeakOwner host, float seconds) : host(std::move(host)), delay(seconds) {}
    DelayNode(engine::Component* host, float seconds);
    // Runs the action once after the delay, at once when there is none. Ignored when called before.
    void Call(Callback action);

  private:
    WeakOwner host;
    engine::Component* part = nullptr;  // the host, where it belongs to the scene
    float delay;
    bool isStarted = false;
};

// The game's time: its clock, the day numbers of its calendar and its countdown texts. Delays run on a clock that the
// player cannot set back.
class TimeUtil {
  public:
    // Unix milliseconds by the server's clock, which decides, as far as it has told. This device's may be hours wrong.
    static std::int64_t GetNowTime() { return GetNowLocalTime() + serverAhead; }
    // The same by this device's clock.
    static std::int64_t GetNowLocalTime();
    // An answer of the server says its time in Unix seconds. This device's, in milliseconds, was `asked` at the
    // question.
    static void HearServerTime(std::int64_t seconds, std::int64_t asked);
    // Milliseconds.
    static inline std::int64_t serverAhead = 0;
    // How far the server's calendar is ahead of UTC, in milliseconds. While the server has told it, "local" means
    // there, since its days are the player's. Else it means this device's zone.
    static inline std::optional<std::int64_t> serverOffset;
    static DateTime Now() { return GetNetLocalDateTime(); }
    static DateTime GetNetLocalDateTime() { return NetTimeToLocalDateTime(GetNowTime()); }
    // The beginning of that time's day.
    static DateTime DateOf(DateTime time);
    static DateTime NetTimeToLocalDateTime(std::int64_t unixMs);
    static std::int64_t LocalTimeToUtcLong(const DateTime& time);

    // Whole days since Monday, the 4th of July 2022, by the local calendar.
    static std::int32_t GetNowDay();
    static std::int32_t GetNowWeek() { return GetNowDay() / 7; }
    static std::int32_t GetNowWeekDay() { return GetNowDay() % 7; }

    // "05:07", from one hour on "01:05:07".
    static std::string ConvertTime(std::int64_t ms);
    // "04:09", from one hour on "3:04:09"; whole days are not shown.
    static std::string FormatTime(std::int64_t ms);

    // What regrew since `last` at `num` an interval. `next` is the time to pass next time: it keeps what was left of
    // the running interval.
    static std::int32_t CalRecoverNum(std::int64_t last, std::int64_t interval, std::int32_t num, std::int64_t& next);
    static double CalRecoverNum(std::int64_t last, std::int64_t interval, double num, std::int64_t& next);

    // Whole years from the birthday to today.
    static std::int32_t GetAge(const DateTime& birthday);

    // Below 0 when the time of day is before `text` ("HH:mm"), 0 when it is the same minute. -1 for an invalid text.
    static std::int32_t CompareTimeStringWithHourAndMinute(const std::string& text, const DateTime& time);
    static bool IsTimeStringValid(const std::string& text);

    static DelayNode Delay(WeakOwner host, float seconds) { return {std::move(host), seconds}; }
    static DelayNode Delay(engine::Component* host, float seconds) { return {host, seconds}; }
    // FM::Delay in seconds.
    static FM::Timer DelayTime(float seconds, Callback callback);
    static void DelDelay(const FM::Timer& timer) { FM::DelDelay(timer); }

    // Asks the first source on the network for the time, and again a minute after a failure. Nothing does so by itself,
    // and the times above never depend on it.
    static void Init() { SyncTime(); }
    static void SyncTime();
    static const std::array<const INetTime*, 3>& NetTIme();
    // What the network said last, and the device's time then, both in Unix milliseconds; 0 before the first answer.
    static inline std::int64_t lastNetTime = 0, lastLocalTime = 0;
};

}  // namespace duskvale
