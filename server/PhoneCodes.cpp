#include "server/PhoneCodes.h"

#include <openssl/rand.h>

#include <stdexcept>

#include "engine/base/Log.h"

namespace duskvale::server {
namespace {

constexpr std::int64_t pauseMs = 60'000, lifeMs = 300'000;
constexpr int mostWrong = 5;

std::string NewCode() {
    constexpr std::uint32_t codes = 1'000'000;
    constexpr std::uint32_t fair = UINT32_MAX - UINT32_MAX % codes;  // beyond it some codes would be more likely
    std::uint32_t random = fair;
    while (random >= fair) {
        if (RAND_bytes(reinterpret_cast<unsigned char*>(&random), sizeof random) != 1)
            throw std::runtime_error("no random numbers for a code");
    }
    const std::string digits = std::to_string(random % codes);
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
