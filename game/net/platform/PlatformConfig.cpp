#include "game/net/platform/PlatformConfig.h"

#include <openssl/evp.h>

#include <array>
#include <memory>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "engine/base/Log.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"

#ifndef DUSKVALE_CHANNEL_KEY
#define DUSKVALE_CHANNEL_KEY "duskvale-channel"
#endif

namespace duskvale {
namespace {

constexpr std::size_t block = 16;
std::optional<PlatformConfig> loaded;
const ResetWithGame reset(loaded);

// AES-128 in ECB mode with PKCS7 padding, as the resources are made.
std::string Cipher(const std::string& input, bool encrypt) {
    if (PlatformConfig::keyText.size() != block) throw std::invalid_argument("the channel key needs 16 characters");
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    const auto* key = reinterpret_cast<const unsigned char*>(PlatformConfig::keyText.data());
    const auto* data = reinterpret_cast<const unsigned char*>(input.data());
    std::string output(input.size() + block, '\0');
    auto* out = reinterpret_cast<unsigned char*>(output.data());
    int done = 0;
    int rest = 0;
    if (EVP_CipherInit_ex(context.get(), EVP_aes_128_ecb(), nullptr, key, nullptr, encrypt) != 1 ||
        EVP_CipherUpdate(context.get(), out, &done, data, static_cast<int>(input.size())) != 1 ||
        EVP_CipherFinal_ex(context.get(), out + done, &rest) != 1) {
        throw std::invalid_argument("the channel settings cannot be deciphered");
    }
    output.resize(static_cast<std::size_t>(done + rest));
    return output;
}

std::string ToBase64(const std::string& bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
    text.resize(static_cast<std::size_t>(length));
    return text;
}

std::string FromBase64(const std::string& text) {
    std::string bytes(text.size() / 4 * 3 + 3, '\0');
    const int length =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
                        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    if (length < 0) throw std::invalid_argument("the channel settings are no Base64");
    // The decoder counts the padding as zero bytes.
    const std::size_t padding = text.size() - (text.find_last_not_of('=') + 1);
    bytes.resize(static_cast<std::size_t>(length) - padding);
    return bytes;
}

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
    return Cipher(FromBase64(stored), false);
}

std::optional<std::string> PlatformConfig::Encrypt(const std::string& plain) {
    if (plain.empty()) return std::nullopt;
    return ToBase64(Cipher(plain, true));
}

}  // namespace duskvale
