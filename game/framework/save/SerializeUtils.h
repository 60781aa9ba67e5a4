#pragma once
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"

namespace duskvale {

// The one way in which objects become text for files and peers. What reads throws when the text does not fit.
class SerializeUtils {
  public:
    // Compact JSON. Malformed UTF-8 inside a text is replaced, so that one bad name never costs a whole save.
    static std::string JsonSerialize(const engine::Json& object);
    static engine::Json JsonDeserialize(std::string_view text);
    // Changes the members that the text names.
    template <class T>
    static void JsonPopulate(std::string_view text, T& object) {
        engine::FromJson(JsonDeserialize(text), object);
    }

    // The same in binary form, as Base64: shorter where there are many numbers.
    template <class T>
    static std::string BinarySerialize(const T& object) {
        return JsonToBinary(engine::ToJson(object));
    }
    template <class T>
    static T BinaryDeserialize(std::string_view text) {
        return engine::FromJson<T>(BinaryToJson(text));
    }

    // A text under a key of 8 characters.
    static std::string DesEncryption(std::string_view text, std::string_view key);
    static std::string DesDecode(std::string_view text, std::string_view key);

  private:
    static std::string JsonToBinary(const engine::Json& object);
    static engine::Json BinaryToJson(std::string_view text);
};

}  // namespace duskvale
