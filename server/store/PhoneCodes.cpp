#include "server/store/PhoneCodes.h"

#include "engine/base/Log.h"
#include "server/Luck.h"

namespace duskvale::server {
namespace {

constexpr std::int64_t minuteMs = 60'000, lifeMs = 5 * minuteMs;
constexpr int mostWrong = 5;

std::string NewCode() {
    const std::string digits = std::to_string(Luck(1'000'000));
    return std::string(6 - digits.size(), '0') + digits;
}

}  // namespace

bool PhoneCodes::Send(int player, const std::string& phoneNo, std::int64_t now) {
    // Also those from a time when the clock was ahead: nobody could have another until it has come again.
    std::erase_if(sent, [now](const auto& entry) { return now - entry.second.at >= lifeMs || entry.second.at > now; });
    Sent& entry = sent[{player, phoneNo}];
    if (entry.at != 0 && now - entry.at < minuteMs) return false;
    entry = {NewCode(), now};
    engine::Log::Info("code for the phone ending in " + phoneNo.substr(phoneNo.size() - 4) + ": " + entry.code +
                      " (good for 5 minutes)");
    return true;
}

std::string PhoneCodes::Refusal(int player, const std::string& phoneNo, const std::string& code, std::int64_t now) {
    const std::string wrong = "验证码错误或已失效";
    const auto found = sent.find({player, phoneNo});
    if (found == sent.end() || found->second.code.empty() || now - found->second.at >= lifeMs) return wrong;
    std::erase_if(
        tries, [now](const auto& entry) { return now - entry.second.since >= minuteMs || entry.second.since > now; });
    Tries& inAll = tries.try_emplace({player == toLogin, phoneNo}, Tries{now}).first->second;
    // The code stays good, so that a stranger cannot keep its owner waiting for long.
    if (inAll.wrong >= mostWrong) return "输错次数过多，请一分钟后再试";
    if (found->second.code != code) {
        ++inAll.wrong;
        return wrong;
    }
    found->second.code.clear();
    return "";
}

}  // namespace duskvale::server
