#pragma once
#include <string>
#include <string_view>

#include "engine/base/JsonFwd.h"

namespace engine {

// Every object of a template's JSON remembers under this name where each of its members was written:
// {"size": [10, 10], "@": {"size": "panel.json:3"}}. Overriding a member so overrides its place too.
inline constexpr const char* linesKey = "@";

// Parses a template's text, comments allowed. Throws std::invalid_argument with file and line.
Json ParseTemplate(std::string_view text, const std::string& file);

// "panel.json:3", where the member was written; empty when nobody knows.
std::string PlaceOf(const Json& object, std::string_view member);

}  // namespace engine
