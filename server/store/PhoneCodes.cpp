#include "server/store/PhoneCodes.h"

#include "engine/base/Log.h"
#include "server/Luck.h"

namespace duskvale::server {
namespace {

constexpr std::int64_t pauseMs = 60'000, lifeMs = 300'000;
constexpr int mostWrong = 5;

std::string NewCode() {
    const std::string digits = std::to_string(Luck(1'000'000));
    return std::string(6 - digits.size(), '0') + digits;
}

}  // namespace

bool PhoneCodes::Send(int player, const std::string& phoneNo, std::int64_t now) {
    std::erase_if(sent, [now](const auto& entry) { return now - entry.second.at >= lifeMs; });
    Sent& entry = sent[{player, phoneNo}];
    if (entry.at != 0 && now - entry.at < pauseMs) return false;
    entry = {NewCode(), now, 0};
    engine::Log::Info("code for the phone ending in " + phoneNo.substr(phoneNo.size() - 4) + ": " + entry.code +
                      " (good for 5 minutes)");
    return true;
}

bool PhoneCodes::Accept(int player, const std::string& phoneNo, const std::string& code, std::int64_t now) {
    const auto found = sent.find({player, phoneNo});
    if (found == sent.end()) return false;
    Sent& entry = found->second;
    if (entry.code.empty() || now - entry.at >= lifeMs) return false;
    const bool isRight = entry.code == code;
    if (isRight || ++entry.wrong >= mostWrong) entry.code.clear();
    return isRight;
}

}  // namespace duskvale::server
