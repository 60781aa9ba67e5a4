#include "game/net/platform/PlatformConfig.h"

#include <array>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "engine/base/Log.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/text/Cipher.h"

#ifndef DUSKVALE_CHANNEL_KEY
#define DUSKVALE_CHANNEL_KEY "duskvale-channel"
#endif

namespace duskvale {
namespace {

std::optional<PlatformConfig> loaded;
const ResetWithGame reset(loaded);

}  // namespace

std::string PlatformConfig::keyText = DUSKVALE_CHANNEL_KEY;

const PlatformConfig& PlatformConfig::Load() {
    if (loaded) return *loaded;
    loaded.emplace();
    const std::string* stored = RM::GetText("Platform");
    if (!stored) return *loaded;
    try {
        PlatformConfig read;
        read.Read(*stored);
        loaded = read;
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("渠道配置无法读取:") + error.what());
    }
    return *loaded;
}

void PlatformConfig::Read(const std::string& stored) {
    const std::string plain = Decrypt(stored).value_or("");
    std::array<std::string, 4> fields;
    std::size_t start = 0;
    for (std::size_t i = 0; i < fields.size(); ++i) {
        // The last field is JSON and may itself hold the separator.
        const std::size_t end = i + 1 < fields.size() ? plain.find('|', start) : plain.size();
        if (end == std::string::npos) throw std::invalid_argument("four fields are needed");
        fields[i] = plain.substr(start, end - start);
        start = end + 1;
    }
    _channelId = std::stoi(fields[0]);
    _canAccount = fields[1] == "1";
    _showContractUs = fields[2] == "1";
    _paramData = engine::FromJson<std::map<std::string, std::string>>(engine::Json::parse(fields[3]));
}

std::optional<std::string> PlatformConfig::GetString(const std::string& key) const {
    const auto found = _paramData.find(key);
    return found == _paramData.end() ? std::nullopt : std::optional(found->second);
}

std::optional<std::string> PlatformConfig::Decrypt(const std::string& stored) {
    if (stored.empty()) return std::nullopt;
    return Decipher(Cipher::Aes, stored, keyText);
}

std::optional<std::string> PlatformConfig::Encrypt(const std::string& plain) {
    if (plain.empty()) return std::nullopt;
    return Encipher(Cipher::Aes, plain, keyText);
}

}  // namespace duskvale
