#include "game/framework/text/StringData.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace duskvale {

const char StringData::CharArray[65] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz-_";

int StringData::CharIndex(char character) {
    static const std::array<std::int8_t, 256> indices = [] {
        std::array<std::int8_t, 256> table;
        table.fill(-1);
        for (int i = 0; i < 64; ++i) table[static_cast<unsigned char>(CharArray[i])] = static_cast<std::int8_t>(i);
        return table;
    }();
    return indices[static_cast<unsigned char>(character)];
}

namespace {

int RequireIndex(char character) {
    int index = StringData::CharIndex(character);
    if (index < 0) throw std::invalid_argument("a character outside the packed alphabet");
    return index;
}

}  // namespace

StringData& StringData::Append(std::int32_t value, std::int32_t bitLen) {
    if (bitLen > 30) throw std::invalid_argument("int length too large");
    auto bits = static_cast<std::uint32_t>(value);
    while (bitLen > 0) {
        auto shift = static_cast<std::int32_t>(writeIndex % CharBitLen);
        if (shift == 0) nowStr.push_back(CharArray[0]);
        std::int32_t taken = std::min(bitLen, CharBitLen - shift);
        std::uint32_t part = (bits & ((1u << taken) - 1)) << shift;
        nowStr.back() = CharArray[static_cast<std::uint32_t>(RequireIndex(nowStr.back())) | part];
        writeIndex += taken;
        bits >>= taken;
        bitLen -= taken;
    }
    return *this;
}

bool StringData::ReadInt(std::int32_t bitLen, std::int32_t& value) {
    value = 0;
    if (readIndex + bitLen > BitCount()) return false;
    std::uint32_t result = 0;
    for (std::int32_t done = 0; done < bitLen;) {
        auto shift = static_cast<std::int32_t>(readIndex % CharBitLen);
        std::int32_t taken = std::min(bitLen - done, CharBitLen - shift);
        auto index = static_cast<std::uint32_t>(RequireIndex(nowStr[static_cast<std::size_t>(readIndex / CharBitLen)]));
        result |= ((index >> shift) & ((1u << taken) - 1)) << done;
        readIndex += taken;
        done += taken;
    }
    value = static_cast<std::int32_t>(result);
    return true;
}

bool StringData::ReadBool(bool& value) {
    std::int32_t bit;
    bool hasRead = ReadInt(1, bit);
    value = bit != 0;
    return hasRead;
}

}  // namespace duskvale
