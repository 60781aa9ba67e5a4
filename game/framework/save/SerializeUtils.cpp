#include "game/framework/save/SerializeUtils.h"

#include "game/framework/text/Cipher.h"

namespace duskvale {

using engine::Json;

std::string SerializeUtils::JsonSerialize(const Json& object) {
    return object.dump(-1, ' ', false, Json::error_handler_t::replace);
}

Json SerializeUtils::JsonDeserialize(std::string_view text) {
    return Json::parse(text);
}

std::string SerializeUtils::JsonToBinary(const Json& object) {
    std::string bytes;
    Json::to_cbor(object, bytes);
    return ToBase64(bytes);
}

Json SerializeUtils::BinaryToJson(std::string_view text) {
    return Json::from_cbor(FromBase64(text));
}

std::string SerializeUtils::DesEncryption(std::string_view text, std::string_view key) {
    return Encipher(Cipher::Des, text, key);
}

std::string SerializeUtils::DesDecode(std::string_view text, std::string_view key) {
    return Decipher(Cipher::Des, text, key);
}

}  // namespace duskvale
