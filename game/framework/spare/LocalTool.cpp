#include "game/framework/spare/LocalTool.h"

#include "engine/base/Log.h"
#include "game/framework/base/Global.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/save/SerializeUtils.h"
#include "game/framework/spare/AssetPaths.h"
#include "game/framework/text/Des.h"

namespace duskvale {
namespace {

// Stands in the member "time" while the digest is worked out.
constexpr const char* placeholder = "#-time-#!";
constexpr std::size_t digestLength = 6;

}  // namespace

std::string LocalTool::getK(const std::string& key) {
    return (isEncrypt ? Des::Md5(key + saltText).substr(0, 8) : key) + ".dat";
}

std::string LocalTool::getPath(const std::string& key) {
    return AssetPaths::DataPath() + getK(key);
}

std::string LocalTool::Digest(std::string_view json) {
    return Des::Md5(std::string(json) + saltText).substr(3, digestLength);
}

std::string LocalTool::GetString(const std::string& key) {
    const std::string text = FileUtil::ReadFile(getPath(key)).value_or("");
    return isEncrypt && !text.empty() ? Des::DesDecrypt(text, Des::GetKeyMd5Hash(keyText)) : text;
}

void LocalTool::SetString(const std::string& key, const std::string& text) {
    FileUtil::SaveFile(AssetPaths::DataPath(), getK(key),
                       isEncrypt ? Des::DesEncrypt(text, Des::GetKeyMd5Hash(keyText)) : text);
}

void LocalTool::DeleteKey(const std::string& key) {
    FileUtil::DelFile(getPath(key));
}

void LocalTool::SetJson(const std::string& key, engine::Json object) {
    object["time"] = placeholder;
    object["time"] = Digest(SerializeUtils::JsonSerialize(object));
    SetString(key, SerializeUtils::JsonSerialize(object));
}

engine::Json LocalTool::GetJson(const std::string& key) {
    try {
        const std::string text = GetString(key);
        if (text.empty()) return nullptr;
        engine::Json object = SerializeUtils::JsonDeserialize(text);
        const engine::Json digest = std::exchange(object.at("time"), placeholder);
        return !isCheck || digest == Digest(SerializeUtils::JsonSerialize(object)) ? object : nullptr;
    } catch (const std::exception& error) {
        Failed(key, error);
        return nullptr;
    }
}

void LocalTool::SaveJson(const std::string& name, const engine::Json& object) {
    const std::string json = SerializeUtils::JsonSerialize(object);
    FileUtil::SaveFile(Global::savePath, getK(name), Des::DesEncrypt(json + Digest(json), Des::GetKeyMd5Hash(keyText)));
}

engine::Json LocalTool::ReadJson(const std::string& name) {
    try {
        const std::string stored = FileUtil::ReadFile(Global::savePath + getK(name)).value_or("");
        if (stored.empty()) return nullptr;
        const std::string text = Des::DesDecrypt(stored, Des::GetKeyMd5Hash(keyText));
        const std::size_t length = text.size() - std::min(digestLength, text.size());
        const std::string json = text.substr(0, length);
        if (text.substr(length) == Digest(json)) return SerializeUtils::JsonDeserialize(json);
        engine::Log::Error("数据验证失败");
    } catch (const std::exception& error) {
        Failed(name, error);
    }
    return nullptr;
}

void LocalTool::Failed(const std::string& name, const std::exception& error) {
    engine::Log::Error("load data " + name + " error:" + error.what());
}

}  // namespace duskvale
