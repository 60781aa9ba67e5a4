#include "game/framework/text/FlagText.h"

#include "game/framework/text/StringData.h"

namespace duskvale {

std::vector<int> FlagText::Read(const std::string& text, int bitsPerId) {
    std::vector<int> values;
    StringData stream(text);
    for (std::int32_t value = 0; stream.ReadInt(bitsPerId, value);) values.push_back(value);
    return values;
}

std::string FlagText::Write(const std::vector<int>& values, int bitsPerId) {
    StringData stream;
    for (int value : values) stream.Append(value, bitsPerId);
    return stream.ToString();
}

}  // namespace duskvale
