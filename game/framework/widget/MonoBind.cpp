#include "game/framework/widget/MonoBind.h"

#include <cxxabi.h>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

// "Image" for the class engine::Image.
std::string NameOf(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> text(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                      std::free);
    const std::string name = text ? text.get() : type.name();
    return name.substr(name.rfind(':') + 1);
}

}  // namespace

engine::Object* MonoBind::Find(const char* name, const std::type_info& type, bool (*hasPart)(engine::Object&)) {
    engine::Object* found = root.FindPath(name);
    if (!found) {
        // The root itself may still wait, inactive, for its place.
        for (const auto& child : root.children())
            child->Walk(
                [&](engine::Object& each) {
                    if (!found && each.name == name && hasPart(each)) found = &each;
                },
                hidden == Hidden::Too);
    }
    if (!found) engine::Log::Error(root.name + " " + name + " " + NameOf(type) + " 没找到属性");
    return found;
}

}  // namespace duskvale
