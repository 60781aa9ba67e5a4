#pragma once
#include <cstddef>
#include <cstdint>
#include <string>

namespace duskvale {

// A stream of bits written as text, six bits a character, the least significant bit first. Saves, the tables that
// the server hands out and its replies are made of it. A character outside the alphabet makes reading throw.
class StringData {
  public:
    static constexpr std::int32_t CharBitLen = 6;
    // The character of each index. The server's must be the same.
    static const char CharArray[65];
    // The index of a character; -1 for one outside the alphabet.
    static int CharIndex(char character);

    StringData() = default;
    // For reading a text.
    explicit StringData(std::string text) : nowStr(std::move(text)) {}

    // Appends the low `bitLen` bits; at most 30.
    StringData& Append(std::int32_t value, std::int32_t bitLen);
    StringData& Append(bool value) { return Append(value ? 1 : 0, 1); }

    // False, with a value of 0, when fewer bits are left. Nothing is read then.
    bool ReadInt(std::int32_t bitLen, std::int32_t& value);
    bool ReadBool(bool& value);
    bool HasData(std::int32_t len) const { return len + readIndex < BitCount(); }

    const std::string& ToString() const { return nowStr; }

  private:
    std::int64_t BitCount() const { return static_cast<std::int64_t>(nowStr.size()) * CharBitLen; }

    std::string nowStr;
    std::int64_t writeIndex = 0;
    std::int64_t readIndex = 0;
};

}  // namespace duskvale
