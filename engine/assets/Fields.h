#pragma once
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Geometry.h"
#include "engine/base/Handle.h"
#include "engine/base/JsonFwd.h"
#include "engine/draw/Sprite.h"

namespace engine {

class Object;

// Reads the members of one component from a template. A component lists them once:
//     void Describe(Fields& f) override { f("sprite", sprite)("color", color); }
// Colours are "#RRGGBB" or "#RRGGBBAA", vectors [x, y], objects and components the path of an object in the template.
// Unknown names and values of a wrong type are reported with file and line, and leave the member as it was.
class Fields {
  public:
    virtual ~Fields() = default;
    Fields& operator()(std::string_view name, bool& value);
    Fields& operator()(std::string_view name, int& value);
    Fields& operator()(std::string_view name, float& value);
    Fields& operator()(std::string_view name, std::string& value);
    Fields& operator()(std::string_view name, Vec2& value);
    Fields& operator()(std::string_view name, Color& value);
    Fields& operator()(std::string_view name, Ref<Object>& value);
    Fields& operator()(std::string_view name, SpritePtr& value);
    // Anything else: the raw value goes to `read`, during the call. What it throws is reported like a wrong value.
    Fields& operator()(std::string_view name, const std::function<void(const Json&)>& read);
    // A choice by the names of its values, in their order.
    template <class E>
    requires std::is_enum_v<E> Fields& operator()(std::string_view name, E& value,
                                                  std::initializer_list<const char*> names) {
        int number = static_cast<int>(value);
        Choice(name, number, names);
        value = static_cast<E>(number);
        return *this;
    }
    // For raw values that name a sprite; reports an unknown one, and then gives the placeholder.
    SpritePtr FindSprite(const std::string& name);
    // A part on another object of the template, found when all of them exist.
    template <class T>
    requires std::is_base_of_v<Tracked, T> Fields& operator()(std::string_view name, Ref<T>& value);

  private:
    void Choice(std::string_view name, int& value, std::initializer_list<const char*> names);
};

}  // namespace engine
