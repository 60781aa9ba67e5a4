#pragma once
#include <string>
#include <typeindex>

namespace engine {

// A class as its code calls it: "engine::Text".
std::string TypeName(std::type_index type);

}  // namespace engine
