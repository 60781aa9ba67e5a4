#pragma once
#include <concepts>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/JsonFwd.h"
#include "engine/base/Ref.h"
#include "engine/draw/Material.h"
#include "engine/scene/Object.h"

namespace engine {

class NamedAssets;

// Reads the members of one component from a template. A component lists them once:
//     void Describe(Fields& f) override {
//         f("sprite", sprite)("color", color)("mode", mode, {"Stretched", "Sliced"});
//     }
// Colours are "#RRGGBB", "#RRGGBBAA" or [r, g, b, a] from 0 to 1 and beyond; vectors [x, y]; sprites and materials
// names; enumerations names in the order of their values; a std::vector is a list. A part of the template is
// named by its path, looked for below the component's object and then below each object above it; "." is the
// component's own object. A part that the template does not name is the object below that is called like the member, at
// any depth: Describe() ends at the first one that is missing, unless the component can do without it and says so with
// Optional. All other members that the template leaves out, and those with a wrong value, keep what they had.
class Fields {
  public:
    // `assets` may be none: then naming one is an error.
    Fields(Object& object, const Json& members, NamedAssets* assets)
        : object_(object), json_(members), assets_(assets) {}
    // Finds parts by their names alone, and logs which one is missing.
    explicit Fields(Object& object);

    template <class T>
    Fields& operator()(std::string_view name, T& value) {
        static_assert(!std::is_enum_v<T>, "name the values: f(name, value, {\"First\", \"Second\"})");
        return Take(name, [&](const Json& json) {
            T read = value;
            Read(json, read);
            value = std::move(read);
        });
    }
    // A part that the component needs. Throws where it is missing, so that nobody uses what is not there.
    template <class T>
    Fields& operator()(std::string_view name, Ref<T>& value) {
        Optional(name, value);
        if (!value) Lack(name, typeid(T));
        return *this;
    }
    // A part that the component can do without.
    template <class T>
    Fields& Optional(std::string_view name, Ref<T>& value) {
        if (IsNamed(name)) return Take(name, [&](const Json& json) { Read(json, value); });
        if constexpr (std::same_as<T, Object>) {
            if (Object* found = FindByName(name, [](Object&) { return true; })) value = found;
        } else {
            Object* found = FindByName(name, [](Object& object) { return object.Get<T>() != nullptr; });
            if (found) value = found->template Get<T>();
        }
        return *this;
    }
    template <class E>
    requires std::is_enum_v<E> Fields& operator()(std::string_view name, E& value,
                                                  std::initializer_list<std::string_view> names) {
        return Take(name, [&](const Json& json) { value = static_cast<E>(Choice(json, names)); });
    }
    // Anything else. `read` may throw: what it says is reported.
    template <std::invocable<const Json&> F>
    Fields& operator()(std::string_view name, F&& read) {
        return Take(name, read);
    }

    // For raw values that name a sprite: an unknown one is reported and gives the placeholder.
    SpritePtr FindSprite(const std::string& name);

    struct Problem {
        std::string member, text;
    };
    // What was wrong, unknown members included. To be asked after Describe().
    std::vector<Problem> Problems() const;

  private:
    Fields& Take(std::string_view name, const std::function<void(const Json&)>& read);
    static int Choice(const Json& json, std::initializer_list<std::string_view> names);
    Object& Find(const Json& path) const;
    bool IsNamed(std::string_view member) const;
    Object* FindByName(std::string_view name, bool (*hasPart)(Object&)) const;
    [[noreturn]] void Lack(std::string_view part, const std::type_info& type);
    [[noreturn]] static void NoSuchPart(const Json& path);

    static void Read(const Json& json, bool& value);
    static void Read(const Json& json, int& value);
    static void Read(const Json& json, float& value);
    static void Read(const Json& json, std::string& value);
    static void Read(const Json& json, Vec2& value);
    static void Read(const Json& json, Color& value);
    void Read(const Json& json, SpritePtr& value);
    void Read(const Json& json, MaterialPtr& value) const;
    template <class T>
    void Read(const Json& json, Ref<T>& value) const {
        Object& found = Find(json);
        if constexpr (std::same_as<T, Object>)
            value = found;
        else if (T* part = found.template Get<T>())
            value = part;
        else
            NoSuchPart(json);
    }
    template <class T>
    void Read(const Json& json, std::vector<T>& value) {
        value.clear();
        EachOf(json, [&](const Json& item) { Read(item, value.emplace_back()); });
    }
    static void EachOf(const Json& list, const std::function<void(const Json&)>& visit);

    Object& object_;
    const Json& json_;
    NamedAssets* assets_;
    bool onlyNames_ = false, isWhole_ = true;
    std::vector<std::string_view> taken_;  // the last one is being read
    std::vector<Problem> problems_;
};

// Reads the forms above outside of components too.
Color ReadColor(const Json& json);
Vec2 ReadVec2(const Json& json);

}  // namespace engine
