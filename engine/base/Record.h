#pragma once
#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/RecordForms.h"

// Plain records that travel as JSON. A record lists its members once, next to its fields:
//
//     struct Reward {
//         int id = 0;
//         bool isPre = false;
//         template <class V>
//         void Members(V& v) {
//             v("id", id);
//             v("isPre", engine::Flag{isPre});
//         }
//     };
//
// FromJson and ToJson then read and write it, alone or in vectors, maps and optionals. Members that the JSON lacks
// keep their value, JSON members that the record lacks are ignored. Other types go through nlohmann's own from_json.
// Only .cpp files need this header: a record itself includes nothing for it but engine/base/RecordForms.h.

namespace engine {

template <class T>
void FromJson(const Json& json, T& value);
template <class T>
Json ToJson(const T& value);

template <class T>
T FromJson(const Json& json) {
    T value{};
    FromJson(json, value);
    return value;
}

namespace record {

struct AnyVisitor {
    template <class T>
    void operator()(const char*, T&&) {}
};
template <class T>
concept HasMembers = requires(T& t, AnyVisitor& v) {
    t.Members(v);
};
template <class T>
concept MapLike = requires {
    typename T::key_type;
    typename T::mapped_type;
};
template <class T>
concept ListLike = requires(T& t, typename T::value_type x) {
    t.push_back(x);
}
&&!std::same_as<T, std::string>;
template <class T>
inline constexpr bool isOptional = false;
template <class T>
inline constexpr bool isOptional<std::optional<T>> = true;

// The JSON scalar as text: tables spell numbers as numbers or as texts.
std::string Text(const Json& json);
std::int64_t Whole(const Json& json, std::int64_t min, std::int64_t max);
double Real(const Json& json);
std::vector<int> IntList(const Json& json);
std::string IntListText(const std::vector<int>& list);

struct Reader {
    const Json& json;

    template <class T>
    void operator()(const char* name, T&& member) {
        auto found = json.find(name);
        if (found == json.end() || found->is_null()) return;
        try {
            Read(*found, member);
        } catch (const std::exception& e) {
            throw std::invalid_argument(std::string(name) + ": " + e.what());
        }
    }
    template <class T>
    static void Read(const Json& value, T& member) {
        if constexpr (std::same_as<std::remove_cvref_t<T>, Flag>)
            member.value = Text(value) == "1";
        else if constexpr (std::same_as<std::remove_cvref_t<T>, IntText>)
            member.value = IntList(value);
        else
            FromJson(value, member);
    }
};

struct Writer {
    Json json = Json::object();
    bool omitAbsent = false;

    template <class T>
    void operator()(const char* name, T&& member) {
        using U = std::remove_cvref_t<T>;
        if constexpr (std::same_as<U, Flag>)
            json[name] = member.value ? 1 : 0;  // readers take "1" alone for yes, so that true would come back as no
        else if constexpr (std::same_as<U, IntText>)
            json[name] = IntListText(member.value);
        else {
            Json written = ToJson(member);
            if (!omitAbsent || !written.is_null()) json[name] = std::move(written);
        }
    }
};

}  // namespace record

template <class T>
void FromJson(const Json& json, T& value) {
    using namespace record;
    if constexpr (HasMembers<T>) {
        if (!json.is_object()) throw std::invalid_argument("an object is needed, not " + json.dump().substr(0, 60));
        Reader reader{json};
        value.Members(reader);
    } else if constexpr (std::same_as<T, bool>) {
        value = json.is_boolean() ? json.get<bool>() : json.is_number() ? Real(json) != 0 : Text(json) == "true";
    } else if constexpr (std::is_enum_v<T>) {
        value = static_cast<T>(Whole(json, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
    } else if constexpr (std::integral<T>) {
        value = static_cast<T>(Whole(json, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if constexpr (std::floating_point<T>) {
        value = static_cast<T>(Real(json));
    } else if constexpr (std::same_as<T, std::string>) {
        value = Text(json);
    } else if constexpr (std::same_as<T, Json>) {
        value = json;
    } else if constexpr (isOptional<T>) {
        if (json.is_null())
            value.reset();
        else
            FromJson(json, value.emplace());
    } else if constexpr (MapLike<T>) {
        value = T{};
        if (!json.is_object()) throw std::invalid_argument("an object is needed");
        for (const auto& [key, member] : json.items()) {
            typename T::key_type k{};
            FromJson(Json(key), k);
            FromJson(member, value[k]);
        }
    } else if constexpr (ListLike<T>) {
        value.clear();
        if (!json.is_array()) throw std::invalid_argument("a list is needed");
        for (const Json& item : json) value.push_back(FromJson<typename T::value_type>(item));
    } else {
        json.get_to(value);
    }
}

template <class T>
Json ToJson(const T& value) {
    using namespace record;
    if constexpr (HasMembers<T>) {
        Writer writer;
        if constexpr (requires { T::omitAbsent; }) writer.omitAbsent = T::omitAbsent;
        const_cast<T&>(value).Members(writer);  // one list of members serves both ways; the writer changes nothing
        return std::move(writer.json);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<int>(value);
    } else if constexpr (isOptional<T>) {
        return value ? ToJson(*value) : Json();
    } else if constexpr (MapLike<T>) {
        Json json = Json::object();
        for (const auto& [key, member] : value) {
            Json k = ToJson(key);
            json[k.is_string() ? k.get<std::string>() : k.dump()] = ToJson(member);
        }
        return json;
    } else if constexpr (ListLike<T>) {
        Json json = Json::array();
        for (const auto& item : value) json.push_back(ToJson<typename T::value_type>(item));
        return json;
    } else {
        return Json(value);
    }
}

}  // namespace engine
