#include "game/net/RequestNumbers.h"

#include <algorithm>

#include "game/framework/text/Des.h"
#include "game/framework/time/TimeUtil.h"

namespace duskvale {
namespace {

// Some requests hold what is nobody's business.
std::string SubjectOf(const HttpEventConfig& at, const std::string& data) {
    return Des::Md5(at.name + data);
}

// Whoever asks much later, or on the next day, means another, such as that day's gift. By the calendar, since the
// device may have slept meanwhile.
bool IsRecent(std::int64_t asked) {
    constexpr std::int64_t memoryMs = 600000;
    const auto dayOf = [](std::int64_t ms) { return TimeUtil::DateOf(TimeUtil::NetTimeToLocalDateTime(ms)); };
    const std::int64_t now = TimeUtil::GetNowTime();
    return now - asked < memoryMs && dayOf(asked) == dayOf(now);
}

}  // namespace

std::optional<std::string> RequestNumbers::Find(const HttpEventConfig& at, const std::string& data) {
    if (!Instance) return std::nullopt;
    const std::string subject = SubjectOf(at, data);
    for (const Request& held : Instance->requests)
        if (held.subject == subject && IsRecent(held.asked)) return held.number;
    return std::nullopt;
}

void RequestNumbers::Keep(const HttpEventConfig& at, const std::string& data, const std::string& number) {
    // Before the player's stores are loaded there is nothing to keep it with.
    if (!Instance) return;
    std::erase_if(Instance->requests,
                  [&](const Request& held) { return held.number == number || !IsRecent(held.asked); });
    Instance->requests.push_back({SubjectOf(at, data), number, TimeUtil::GetNowTime()});
    Instance->Save();
    PlayerPrefsTools::SaveSoon();
}

void RequestNumbers::Answered(const std::string& number) {
    if (!Instance) return;
    const auto removed = std::erase_if(Instance->requests, [&](const Request& held) { return held.number == number; });
    if (removed == 0) return;
    Instance->Save();
    PlayerPrefsTools::SaveSoon();
}

void RequestNumbers::Members(engine::JsonMembers& json) {
    json("requests", requests);
}

}  // namespace duskvale
