/*
 * Reads loosely typed JSON values as strict numbers or lists, where a number may also come as
 * text. Whole and Real throw std::invalid_argument, quoting the start of the value, when it does
 * not fit; IntList puts 0 for an entry that it can't read. IntListText writes the form that
 * IntList reads back.
 */
#include "engine/base/Record.h"

#include <charconv>
#include <cmath>

namespace engine::record {

std::string Text(const Json& json) {
    return json.is_string() ? json.get<std::string>() : json.dump();
}

std::int64_t Whole(const Json& json, std::int64_t min, std::int64_t max) {
    std::int64_t value = 0;
    bool good = false;
    if (json.is_number_unsigned()) {
        // Values above the signed maximum are refused before the conversion, which would change
        // them.
        good = json.get<std::uint64_t>() <= static_cast<std::uint64_t>(std::numeric_limits<std::int64_t>::max());
        value = good ? json.get<std::int64_t>() : 0;
    } else if (json.is_number_integer()) {
        good = true;
        value = json.get<std::int64_t>();
    } else if (json.is_number_float()) {
        const double real = json.get<double>();
        // Below 9e15 a double holds whole numbers exactly. 3.0 passes as 3, 3.5 fails, and so does
        // NaN, as its comparisons are false.
        good = std::abs(real) < 9e15 && std::trunc(real) == real;
        value = good ? static_cast<std::int64_t>(real) : 0;
    } else if (json.is_string()) {
        const auto& text = json.get_ref<const std::string&>();
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        // The number must use up the whole text: "12" passes, while "12a", " 12" and "" fail.
        good = error == std::errc() && end == text.data() + text.size();
    }
    if (!good || value < min || value > max)
        throw std::invalid_argument("a whole number is needed, not " + json.dump().substr(0, 60));
    return value;
}

double Real(const Json& json) {
    if (json.is_number()) return json.get<double>();
    if (json.is_string()) {
        const auto& text = json.get_ref<const std::string&>();
        double value = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error == std::errc() && end == text.data() + text.size()) return value;
    }
    throw std::invalid_argument("a number is needed, not " + json.dump().substr(0, 60));
}

std::vector<int> IntList(const Json& json) {
    std::vector<int> list;
    const std::string text = Text(json);
    // Without this the loop would read an empty text as one entry, 0.
    if (text.empty()) return list;
    // The <= admits an empty entry after a last comma: "3,,x," gives 3, 0, 0, 0.
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find(',', begin), text.size());
        int value = 0;
        auto [stop, error] = std::from_chars(text.data() + begin, text.data() + end, value);
        list.push_back(error == std::errc() && stop == text.data() + end ? value : 0);
        begin = end + 1;
    }
    return list;
}

std::string IntListText(const std::vector<int>& list) {
    std::string text;
    for (int value : list) text += (text.empty() ? "" : ",") + std::to_string(value);
    return text;
}

}  // namespace engine::record
