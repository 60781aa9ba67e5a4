#include "game/framework/time/TimeUtil.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <limits>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/NetTime.h"
#include "game/framework/window/UIWait.h"

namespace duskvale {
namespace {

constexpr std::int64_t hourMs = 3600000;

std::int64_t DayNumber(const DateTime& time) {
    using namespace std::chrono;
    year_month_day date{year(time.year), month(static_cast<unsigned>(time.month)),
                        day(static_cast<unsigned>(time.day))};
    return sys_days(date).time_since_epoch().count();
}

template <class... Numbers>
std::string Format(const char* form, Numbers... numbers) {
    char text[96];
    std::snprintf(text, sizeof text, form, static_cast<long long>(numbers)...);
    return text;
}

// How many whole intervals have passed since `last`.
std::int64_t PassedIntervals(std::int64_t last, std::int64_t interval, std::int64_t& next) {
    std::int64_t now = TimeUtil::GetNowTime();
    next = last;
    if (now <= 0 || interval <= 0) return 0;
    if (last <= 0 || now <= last) {
        next = now;
        return 0;
    }
    std::int64_t passed = (now - last) / interval;
    next = last + passed * interval;
    return passed;
}

const ResetWithPlayer reset(TimeUtil::serverOffset);
const ResetWithGame resetClock(TimeUtil::serverAhead);

}  // namespace

std::int64_t TimeUtil::GetNowLocalTime() {
    return engine::Clock::UnixMs();
}

void TimeUtil::HearServerTime(std::int64_t seconds, std::int64_t asked) {
    // It was within that second, and between question and answer. A clock that may be right stays as it is.
    const std::int64_t told = seconds * 1000, least = told - GetNowLocalTime(), most = told + 999 - asked;
    if (seconds > 0 && least <= most) serverAhead = std::clamp(serverAhead, least, most);
}

DateTime TimeUtil::DateOf(DateTime time) {
    time.hour = time.minute = time.second = time.millisecond = 0;
    return time;
}

DateTime TimeUtil::NetTimeToLocalDateTime(std::int64_t unixMs) {
    std::int64_t ms = (unixMs % 1000 + 1000) % 1000;
    auto seconds = static_cast<std::time_t>((unixMs - ms + serverOffset.value_or(0)) / 1000);
    std::tm local{};
    if (serverOffset)
        gmtime_r(&seconds, &local);
    else
        localtime_r(&seconds, &local);
    return {local.tm_year + 1900,         local.tm_mon + 1, local.tm_mday, local.tm_hour, local.tm_min, local.tm_sec,
            static_cast<std::int32_t>(ms)};
}

std::int64_t TimeUtil::LocalTimeToUtcLong(const DateTime& time) {
    std::tm local{};
    local.tm_year = time.year - 1900;
    local.tm_mon = time.month - 1;
    local.tm_mday = time.day;
    local.tm_hour = time.hour;
    local.tm_min = time.minute;
    local.tm_sec = time.second;
    local.tm_isdst = -1;
    const std::time_t seconds = serverOffset ? timegm(&local) : std::mktime(&local);
    return static_cast<std::int64_t>(seconds) * 1000 + time.millisecond - serverOffset.value_or(0);
}

std::int32_t TimeUtil::GetNowDay() {
    return static_cast<std::int32_t>(DayNumber(Now()) - DayNumber(DateTime{2022, 7, 4}));
}

std::string TimeUtil::ConvertTime(std::int64_t ms) {
    std::int64_t hours = ms / hourMs;
    std::int64_t minutes = (ms / 1000 - hours * 3600) / 60;
    std::int64_t seconds = ms / 1000 - ms / 60000 * 60;
    return hours == 0 ? Format("%02lld:%02lld", minutes, seconds)
                      : Format("%02lld:%02lld:%02lld", hours, minutes, seconds);
}

std::string TimeUtil::FormatTime(std::int64_t ms) {
    std::int64_t hours = ms / hourMs % 24;
    std::int64_t minutes = ms / 60000 % 60;
    std::int64_t seconds = ms / 1000 % 60;
    return hours <= 0 ? Format("%02lld:%02lld", minutes, seconds)
                      : Format("%lld:%02lld:%02lld", hours, minutes, seconds);
}

std::int32_t TimeUtil::CalRecoverNum(std::int64_t last, std::int64_t interval, std::int32_t num, std::int64_t& next) {
    // A device that was off for years regrows more than the number can hold.
    double regained = CalRecoverNum(last, interval, static_cast<double>(num), next);
    return static_cast<std::int32_t>(std::clamp<double>(regained, std::numeric_limits<std::int32_t>::min(),
                                                        std::numeric_limits<std::int32_t>::max()));
}

double TimeUtil::CalRecoverNum(std::int64_t last, std::int64_t interval, double num, std::int64_t& next) {
    return static_cast<double>(PassedIntervals(last, interval, next)) * num;
}

std::int32_t TimeUtil::GetAge(const DateTime& birthday) {
    DateTime today = Now();
    bool isBeforeBirthday = today.month < birthday.month || (today.month == birthday.month && today.day < birthday.day);
    return today.year - birthday.year - (isBeforeBirthday ? 1 : 0);
}

bool TimeUtil::IsTimeStringValid(const std::string& text) {
    auto isDigit = [&text](std::size_t at, char highest) { return text[at] >= '0' && text[at] <= highest; };
    return text.size() == 5 && text[2] == ':' && isDigit(0, '2') && isDigit(1, text[0] == '2' ? '3' : '9') &&
           isDigit(3, '5') && isDigit(4, '9');
}

std::int32_t TimeUtil::CompareTimeStringWithHourAndMinute(const std::string& text, const DateTime& time) {
    if (!IsTimeStringValid(text)) {
        engine::Log::Error("时间格式不正确");
        return -1;
    }
    return Format("%02lld:%02lld", time.hour, time.minute).compare(text);
}

FM::Timer TimeUtil::DelayTime(float seconds, Callback callback) {
    return FM::Delay(static_cast<std::int32_t>(seconds * 1000), std::move(callback));
}

const std::array<const INetTime*, 3>& TimeUtil::NetTIme() {
    static const HeaderNetTime header;
    static const QQNetTime seconds;
    static const TaoBaoNetTime milliseconds;
    static const std::array<const INetTime*, 3> sources{&header, &seconds, &milliseconds};
    return sources;
}

void TimeUtil::SyncTime() {
    constexpr int again = 60000;
    static bool inSyncTime = false;
    static const ResetWithGame reset(inSyncTime, lastNetTime, lastLocalTime);
    if (std::exchange(inSyncTime, true)) return;
    UIWait::Open(0, "");
    engine::Log::Info("开始进行时间同步");
    NetTIme().front()->GetNowTime([](std::int64_t time) {
        inSyncTime = false;
        UIWait::Close();
        if (time <= 0) {
            engine::Log::Info("时间同步失败");
            FM::Delay(again, SyncTime);
            return;
        }
        engine::Log::Info("时间同步成功:" + std::to_string(time));
        lastNetTime = time;
        lastLocalTime = GetNowLocalTime();
        EM::Send(TimeSynced{});
    });
}

DelayNode::DelayNode(engine::Component* host, float seconds) : host(host), part(host), delay(seconds) {}

void DelayNode::Call(Callback action) {
    if (isStarted) return;
    if (delay <= 0) {
        action();
        return;
    }
    isStarted = true;
    TimeUtil::DelayTime(delay, {host, [part = part, action = std::move(action)] {
                                    if (!part || part->IsActive()) action();
                                }});
}

}  // namespace duskvale
