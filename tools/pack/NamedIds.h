#pragma once
#include <map>
#include <string>
#include <string_view>
#include <utility>

namespace duskvale::pack {

// The names of an enum's values from 0 to 999, by value. A compiler writes the value of a template as its name, or as
// a cast "(Type)5" when it has none.
template <class Enum>
std::map<int, std::string> NamesOf() {
    std::map<int, std::string> names;
    const auto add = [&names]<auto id>() {
        std::string_view text = __PRETTY_FUNCTION__;
        text.remove_prefix(text.find("id = ") + 5);
        text = text.substr(0, text.find_first_of(";]"));
        if (!text.starts_with('(')) names[id] = text.substr(text.rfind(':') + 1);
    };
    [&]<int... values>(std::integer_sequence<int, values...>) {
        (add.template operator()<static_cast<Enum>(values)>(), ...);
    }
    (std::make_integer_sequence<int, 1000>());
    return names;
}

}  // namespace duskvale::pack
