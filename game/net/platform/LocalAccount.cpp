#include "game/net/platform/LocalAccount.h"

#include <openssl/rand.h>

#include <array>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/save/SerializeUtils.h"
#include "game/framework/text/Des.h"

namespace duskvale {
namespace {

constexpr const char* files[] = {"account.json", "account.bak"};

PerPlayer<std::optional<LocalAccount>> loaded;

std::string Secret() {
    std::array<unsigned char, 32> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw std::runtime_error("no random numbers for an account");
    std::string text;
    for (const unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

std::string DigestOf(const LocalAccount& account) {
    return Des::Md5(account.userId + " " + account.sessionId + " " + account.deviceId);
}

// None when the file is damaged.
std::optional<LocalAccount> Read(const std::string& text) {
    try {
        LocalAccount account;
        SerializeUtils::JsonPopulate(text, account);
        const bool isWhole = !account.userId.empty() && !account.sessionId.empty();
        if (isWhole && account.digest == DigestOf(account)) return account;
    } catch (const std::exception&) {
    }
    return std::nullopt;
}

void Write(const char* file, const std::string& text) {
    FileUtil::SaveFile(Global::savePath, file, text);
    std::filesystem::permissions(Global::savePath + file,
                                 std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

// Writes the copies that differ.
void Keep(LocalAccount& account, const std::map<const char*, std::string>& texts) {
    account.digest = DigestOf(account);
    const std::string text = SerializeUtils::JsonSerialize(engine::ToJson(account));
    for (const char* file : files) {
        const auto held = texts.find(file);
        if (held != texts.end() && held->second == text) continue;
        try {
            Write(file, text);
        } catch (const std::exception& error) {
            // One copy is enough to play.
            if (texts.empty()) throw;
            engine::Log::Warning(error.what());
        }
    }
}

}  // namespace

const LocalAccount& LocalAccount::Load() {
    if (*loaded) return **loaded;
    std::map<const char*, std::string> texts;
    std::string unreadable;
    for (const char* file : files) {
        try {
            if (auto text = FileUtil::ReadFile(Global::savePath + file)) texts[file] = std::move(*text);
        } catch (const std::exception& error) {
            unreadable = error.what();
        }
    }
    std::optional<LocalAccount> account;
    for (const char* file : files) {
        if (!account && texts.contains(file)) account = Read(texts[file]);
    }
    if (!account) {
        if (!unreadable.empty()) throw std::runtime_error(unreadable);
        for (const auto& [file, text] : texts) {
            std::filesystem::rename(Global::savePath + file, Global::savePath + file + ".damaged");
        }
        if (!texts.empty()) throw Damaged("the account's files are damaged");
        account = LocalAccount{NewGuid(), Secret(), NewGuid(), ""};
    }
    Keep(*account, texts);
    *loaded = std::move(account);
    return **loaded;
}

}  // namespace duskvale
