#include "engine/base/JsonMembers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <locale>
#include <sstream>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/TypeName.h"

namespace engine {
namespace {

[[noreturn]] void Fail(const Json& in, const std::string& wanted) {
    // Only the kind is told: the value may be personal and errors reach the log.
    throw std::invalid_argument(std::string("expected ") + wanted + ", found " + in.type_name());
}

std::string Trimmed(const std::string& text) {
    const auto first = text.find_first_not_of(" \t\r\n");
    if (first == std::string::npos) return {};
    return text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1);
}

template <class Number>
bool Parse(const std::string& text, Number& number) {
    std::string trimmed = Trimmed(text);
    if (trimmed.size() > 1 && trimmed[0] == '+' && trimmed[1] != '-') trimmed.erase(0, 1);
    if constexpr (std::is_floating_point_v<Number>) {
        // Not every standard library has the call below for fractions. A point stays one in every language.
        std::istringstream in(trimmed);
        in.imbue(std::locale::classic());
        return in >> std::noskipws >> number && in.eof();
    } else {
        const char* end = trimmed.data() + trimmed.size();
        const auto [stop, error] = std::from_chars(trimmed.data(), end, number);
        return error == std::errc() && stop == end;
    }
}

}  // namespace

void JsonMembers::Write(const char* key, const std::function<void(Json&)>& write) {
    try {
        Json value;
        write(value);
        (*target)[key] = std::move(value);
    } catch (const std::exception& error) {
        Log::Error(TypeName(owner) + "写入[" + key + "]异常:" + error.what());
    }
}

namespace json {

void Set(Json& out, bool value) {
    out = value;
}
void Set(Json& out, std::int64_t value) {
    out = value;
}
void Set(Json& out, std::uint64_t value) {
    out = value;
}
void Set(Json& out, double value) {
    out = value;
}
void Set(Json& out, const std::string& value) {
    out = value;
}
void SetNull(Json& out) {
    out = nullptr;
}
void SetList(Json& out) {
    out = Json::array();
}
void SetObject(Json& out) {
    out = Json::object();
}
void Copy(Json& out, const Json& value) {
    out = value;
}
Json& Append(Json& list) {
    return list.emplace_back(nullptr);
}
Json& Member(Json& object, const std::string& key) {
    return object[key];
}

bool IsNull(const Json& in) {
    return in.is_null();
}

const Json* Find(const Json& object, const char* key) {
    if (!object.is_object()) return nullptr;
    const auto found = object.find(key);
    return found == object.end() ? nullptr : &*found;
}

bool GetFlag(const Json& in) {
    if (in.is_boolean()) return in.get<bool>();
    if (in.is_number()) return in.get<double>() != 0;
    if (in.is_string()) {
        const auto& text = in.get_ref<const std::string&>();
        if (text == "true" || text == "True") return true;
        if (text == "false" || text == "False") return false;
    }
    Fail(in, "a flag");
}

std::int64_t GetInteger(const Json& in, std::int64_t min, std::int64_t max) {
    std::int64_t number = 0;
    if (in.is_number_float()) {
        const double value = in.get<double>();
        // The bounds are exact powers of two, so that the cast below is always defined.
        if (value != std::floor(value) || value < -0x1p63 || value >= 0x1p63) Fail(in, "an integer");
        number = static_cast<std::int64_t>(value);
    } else if (in.is_number_unsigned()) {
        if (in.get<std::uint64_t>() > static_cast<std::uint64_t>(INT64_MAX)) Fail(in, "a smaller integer");
        number = in.get<std::int64_t>();
    } else if (in.is_number_integer()) {
        number = in.get<std::int64_t>();
    } else if (!in.is_string() || !Parse(in.get_ref<const std::string&>(), number)) {
        Fail(in, "an integer");
    }
    if (number < min || number > max) Fail(in, "an integer within its range");
    return number;
}

std::uint64_t GetUnsigned(const Json& in) {
    if (in.is_number_unsigned()) return in.get<std::uint64_t>();
    std::uint64_t number = 0;
    if (in.is_string() && Parse(in.get_ref<const std::string&>(), number)) return number;
    return static_cast<std::uint64_t>(GetInteger(in, 0, INT64_MAX));
}

double GetNumber(const Json& in) {
    double number = 0;
    if (in.is_number()) return in.get<double>();
    if (in.is_string() && Parse(in.get_ref<const std::string&>(), number)) return number;
    Fail(in, "a number");
}

std::string GetText(const Json& in) {
    if (in.is_string()) return in.get<std::string>();
    if (in.is_null()) return {};
    if (in.is_primitive()) return in.dump();
    Fail(in, "a text");
}

std::int64_t KeyToInteger(const std::string& key, std::int64_t min, std::int64_t max) {
    std::int64_t number = 0;
    if (!Parse(key, number) || number < min || number > max) throw std::invalid_argument("expected an integer as key");
    return number;
}

void EachItem(const Json& list, const std::function<void(const Json&)>& read) {
    if (list.is_null()) return;
    if (!list.is_array()) Fail(list, "a list");
    for (const Json& item : list) read(item);
}

void EachMember(const Json& object, const std::function<void(const std::string&, const Json&)>& read) {
    if (object.is_null()) return;
    if (!object.is_object()) Fail(object, "an object");
    for (const auto& [key, value] : object.items()) read(key, value);
}

void ExpectObject(const Json& in) {
    if (!in.is_object()) Fail(in, "an object");
}

void Rethrow(const char* key) {
    try {
        throw;
    } catch (const std::exception& error) {
        throw std::invalid_argument(std::string(key) + ": " + error.what());
    }
}

}  // namespace json

// Written as numbers: readers take "1" alone for yes, so that true would come back as no.
void to_json(Json& out, const Flag& flag) {
    out = flag.value ? 1 : 0;
}

void from_json(const Json& in, Flag& flag) {
    flag.value = in.is_primitive() && json::GetText(in) == "1";
}

void to_json(Json& out, const IntText& list) {
    std::string text;
    for (int number : list.value) {
        if (!text.empty()) text += ',';
        text += std::to_string(number);
    }
    out = text;
}

void from_json(const Json& in, IntText& list) {
    list.value.clear();
    const std::string text = json::GetText(in);
    if (text.empty()) return;
    for (std::size_t begin = 0; begin <= text.size();) {
        const std::size_t end = std::min(text.find(',', begin), text.size());
        int number = 0;
        list.value.push_back(Parse(text.substr(begin, end - begin), number) ? number : 0);
        begin = end + 1;
    }
}

void to_json(Json& out, const Within& number) {
    out = number.value;
}

void from_json(const Json& in, Within& number) {
    if (!in.is_number_integer() || in < number.least || in > number.most) {
        throw std::invalid_argument(in.dump() + " is no whole number from " + std::to_string(number.least) + " to " +
                                    std::to_string(number.most));
    }
    number.value = in.get<int>();
}

}  // namespace engine
