#include "game/net/platform/LocalAccount.h"

#include <openssl/rand.h>

#include <array>
#include <filesystem>
#include <stdexcept>

#include "engine/base/Json.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Guid.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/save/SerializeUtils.h"

namespace duskvale {
namespace {

constexpr const char* fileName = "account.json";

std::string Secret() {
    std::array<unsigned char, 32> bytes;
    if (RAND_bytes(bytes.data(), bytes.size()) != 1) throw std::runtime_error("no random numbers for an account");
    std::string text;
    for (const unsigned char byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

}  // namespace

LocalAccount LocalAccount::Load() {
    const std::string path = Global::savePath + fileName;
    if (const auto text = FileUtil::ReadFile(path)) {
        return engine::FromJson<LocalAccount>(SerializeUtils::JsonDeserialize(*text));
    }
    const LocalAccount account = {NewGuid(), Secret(), NewGuid()};
    FileUtil::SaveFile(Global::savePath, fileName, SerializeUtils::JsonSerialize(engine::ToJson(account)));
    std::filesystem::permissions(path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    return account;
}

}  // namespace duskvale
