#pragma once
#include <concepts>
#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "engine/base/JsonFwd.h"

// A class lists the members that are saved or sent once, next to its fields:
//
//     struct Deck {
//         int id = 0;
//         std::vector<int> cards;
//
//         void Members(engine::JsonMembers& json) {
//             json("id", id);
//             json("c", cards);
//         }
//     };
//
// and this one list writes it and reads it: ToJson(deck), FromJson<Deck>(json), FromJson(json, deck).
//
// A derived class lists its own members and calls its base's Members; where Members is virtual, a whole family is
// written and read through its base, and a static FromJson(const Json&) of the base may choose the class to make. A
// static WriteReference(Json&, Class*) may write a pointer to it in short; where it answers false, the whole is
// written. Members may be numbers, flags, texts, enums, optionals, shared pointers, lists, maps (keys become texts) and
// other classes with members; a type with a JSON form of its own brings the usual to_json and from_json.
//
// The header only names the JSON type, so that the many card headers stay quick to compile.
namespace engine {

class JsonMembers;

template <class T>
void WriteJson(Json& out, const T& value);

// Fills the value. Members that the JSON lacks, or holds as null, stay as they are; members that the value lacks are
// ignored. Throws when something does not fit its type.
template <class T>
void FromJson(const Json& in, T& value);

template <class T>
T FromJson(const Json& in) {
    T value{};
    FromJson(in, value);
    return value;
}

template <class T, class Result = Json>
Result ToJson(const T& value) {
    Result out;
    WriteJson(out, value);
    return out;
}

// Wraps a yes-or-no member that is true exactly when its JSON value, as text, is "1".
struct Flag {
    bool& value;
};
void to_json(Json& out, const Flag& flag);
void from_json(const Json& in, Flag& flag);

// Wraps a list of integers that is one text, separated by ","; what is no number reads as 0.
struct IntText {
    std::vector<int>& value;
};
void to_json(Json& out, const IntText& list);
void from_json(const Json& in, IntText& list);

// Wraps a whole number that makes sense only between two others, both included. Any other value is refused.
struct Within {
    int& value;
    int least;
    int most;
};
void to_json(Json& out, const Within& number);
void from_json(const Json& in, Within& number);

// The steps that need the whole JSON type. Numbers are also read from texts, as tables and peers spell them both ways.
namespace json {
void Set(Json& out, bool value);
void Set(Json& out, std::int64_t value);
void Set(Json& out, std::uint64_t value);
void Set(Json& out, double value);
void Set(Json& out, const std::string& value);
void SetNull(Json& out);
void SetList(Json& out);
void SetObject(Json& out);
void Copy(Json& out, const Json& value);
Json& Append(Json& list);
Json& Member(Json& object, const std::string& key);

bool IsNull(const Json& in);
const Json* Find(const Json& object, const char* key);
bool GetFlag(const Json& in);
std::int64_t GetInteger(const Json& in, std::int64_t min, std::int64_t max);
std::uint64_t GetUnsigned(const Json& in);
double GetNumber(const Json& in);
std::string GetText(const Json& in);
std::int64_t KeyToInteger(const std::string& key, std::int64_t min, std::int64_t max);
void EachItem(const Json& list, const std::function<void(const Json&)>& read);
void EachMember(const Json& object, const std::function<void(const std::string&, const Json&)>& read);
void ExpectObject(const Json& in);
// Adds the member's name to the error that is being handled.
[[noreturn]] void Rethrow(const char* key);
}  // namespace json

class JsonMembers {
  public:
    // For writing into an object, or for reading from one.
    JsonMembers(Json& target, const std::type_info& owner) : target(&target), owner(owner) {}
    JsonMembers(const Json& source, const std::type_info& owner) : source(&source), owner(owner) {}

    // A member that is written unless it is absent (an empty pointer or optional), and read when the key is there.
    template <class T>
    void operator()(const char* key, T&& value) {
        if (source) {
            Read(key, value);
        } else if (!IsAbsent(value)) {
            WriteOnly(key, value);
        }
    }

    // As above, but written as null while it is absent.
    template <class T>
    void OrNull(const char* key, T& value) {
        if (source) {
            Read(key, value);
        } else {
            WriteOnly(key, value);
        }
    }

    // A value that others may read but that never comes back.
    template <class T>
    void WriteOnly(const char* key, const T& value) {
        if (!source) Write(key, [&value](Json& out) { WriteJson(out, value); });
    }

    // A member behind a setter, for classes that react to the change.
    template <class T, std::invocable<T> Setter>
    void Property(const char* key, const T& value, Setter set) {
        if (!source) {
            if (!IsAbsent(value)) WriteOnly(key, value);
        } else if (json::Find(*source, key)) {
            T read = value;
            Read(key, read);
            set(std::move(read));
        }
    }

    bool IsReading() const { return source != nullptr; }

  private:
    template <class T>
    static bool IsAbsent(const T& value) {
        if constexpr (requires { value == nullptr; }) {
            return value == nullptr;
        } else if constexpr (requires { value.has_value(); }) {
            return !value.has_value();
        } else {
            return false;
        }
    }

    template <class T>
    void Read(const char* key, T& value) {
        const Json* found = json::Find(*source, key);
        if (!found) return;
        try {
            if (!json::IsNull(*found)) {
                FromJson(*found, value);
            } else if constexpr (requires { value.reset(); }) {
                value.reset();
            }
        } catch (const std::exception&) {
            json::Rethrow(key);
        }
    }

    // A member that cannot be written is logged and left out, so that one bad member never costs the whole save.
    void Write(const char* key, const std::function<void(Json&)>& write);

    Json* target = nullptr;
    const Json* source = nullptr;
    const std::type_info& owner;
};

namespace json {
template <class T>
concept WithMembers = requires(T& value, JsonMembers& members) {
    value.Members(members);
};
template <class T>
concept Map = requires {
    typename T::mapped_type;
};
template <class T>
concept List = requires(T& value) {
    typename T::value_type;
    value.begin();
};
template <class T>
concept Pointer = requires {
    typename T::element_type;
};
template <class T>
concept Optional = requires(T& value) {
    value.has_value();
    value.emplace();
};

template <class Key>
std::string KeyText(const Key& key) {
    if constexpr (std::is_enum_v<Key>) {
        return std::to_string(static_cast<std::int64_t>(key));
    } else if constexpr (std::is_integral_v<Key>) {
        return std::to_string(key);
    } else {
        return std::string(key);
    }
}

template <class Key>
Key KeyFromText(const std::string& text) {
    if constexpr (std::is_enum_v<Key>) {
        return static_cast<Key>(KeyFromText<std::underlying_type_t<Key>>(text));
    } else if constexpr (std::is_integral_v<Key>) {
        return static_cast<Key>(KeyToInteger(text, std::numeric_limits<Key>::min(), std::numeric_limits<Key>::max()));
    } else {
        return Key(text);
    }
}
}  // namespace json

template <class T>
void WriteJson(Json& out, const T& value) {
    if constexpr (std::is_same_v<T, Json>) {
        json::Copy(out, value);
    } else if constexpr (json::WithMembers<T>) {
        json::SetObject(out);
        JsonMembers members(out, typeid(value));
        // One list serves both directions and therefore takes the object as changeable; writing changes nothing.
        const_cast<T&>(value).Members(members);
    } else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) {
        json::Set(out, value);
    } else if constexpr (std::is_floating_point_v<T>) {
        json::Set(out, static_cast<double>(value));
    } else if constexpr (std::is_unsigned_v<T>) {
        json::Set(out, static_cast<std::uint64_t>(value));
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
        json::Set(out, static_cast<std::int64_t>(value));
    } else if constexpr (json::Pointer<T> || json::Optional<T>) {
        if constexpr (requires { T::element_type::WriteReference(out, value.get()); }) {
            if (T::element_type::WriteReference(out, value.get())) return;
        }
        if (!value) return json::SetNull(out);
        WriteJson(out, *value);
    } else if constexpr (json::Map<T>) {
        json::SetObject(out);
        for (const auto& [key, item] : value) WriteJson(json::Member(out, json::KeyText(key)), item);
    } else if constexpr (json::List<T>) {
        json::SetList(out);
        for (const typename T::value_type& item : value) WriteJson(json::Append(out), item);
    } else {
        to_json(out, value);
    }
}

template <class T>
void FromJson(const Json& in, T& value) {
    if constexpr (std::is_same_v<T, Json>) {
        json::Copy(value, in);
    } else if constexpr (json::WithMembers<T>) {
        json::ExpectObject(in);
        JsonMembers members(in, typeid(value));
        value.Members(members);
    } else if constexpr (std::is_same_v<T, bool>) {
        value = json::GetFlag(in);
    } else if constexpr (std::is_same_v<T, std::string>) {
        value = json::GetText(in);
    } else if constexpr (std::is_enum_v<T>) {
        value = static_cast<T>(FromJson<std::underlying_type_t<T>>(in));
    } else if constexpr (std::is_floating_point_v<T>) {
        value = static_cast<T>(json::GetNumber(in));
    } else if constexpr (std::is_same_v<T, std::uint64_t>) {
        value = json::GetUnsigned(in);
    } else if constexpr (std::is_integral_v<T>) {
        value = static_cast<T>(json::GetInteger(in, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    } else if constexpr (json::Pointer<T>) {
        using Item = typename T::element_type;
        if constexpr (requires { Item::FromJson(in); }) {
            value = Item::FromJson(in);
        } else if (json::IsNull(in)) {
            value.reset();
        } else {
            value = T(new Item());
            FromJson(in, *value);
        }
    } else if constexpr (json::Optional<T>) {
        value.reset();
        if (!json::IsNull(in)) FromJson(in, value.emplace());
    } else if constexpr (json::Map<T>) {
        value.clear();
        json::EachMember(in, [&value](const std::string& key, const Json& item) {
            auto read = FromJson<typename T::mapped_type>(item);
            if constexpr (json::Pointer<typename T::mapped_type>) {
                if (!read) return;  // a map holds no empty pointers, so that its users need not look for them
            }
            value.insert_or_assign(json::KeyFromText<typename T::key_type>(key), std::move(read));
        });
    } else if constexpr (requires { value.clear(); }) {
        value.clear();
        json::EachItem(
            in, [&value](const Json& item) { value.insert(value.end(), FromJson<typename T::value_type>(item)); });
    } else if constexpr (json::List<T>) {
        // A list of fixed length takes what there is; the rest keeps its defaults.
        std::size_t index = 0;
        json::EachItem(in, [&](const Json& item) {
            if (index < value.size()) FromJson(item, value[index++]);
        });
    } else {
        from_json(in, value);
    }
}

}  // namespace engine
