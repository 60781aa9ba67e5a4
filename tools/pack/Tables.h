#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>

#include "engine/base/JsonFwd.h"

namespace duskvale::pack {

class Report;

// What the rest of the content has: every "sprite", "template" and "sound", by these kinds.
using NamesByKind = std::map<std::string, std::set<std::string>>;

// Reads the configuration tables, one file each in content/tables, into the object that the server hands out.
// Reported with file and line: columns that no record has, values that do not fit, repeated ids, and everything that
// names a card, monster, tag, goods, text, picture, effect or sound that does not exist.
//
// The files are kinder to their readers than the served object: attributes and settings that the game wants as JSON
// texts stand there as plain JSON, columns at their default may be left out, and the nodes, levels and endless
// floors of a chapter are numbered by their place.
engine::Json ReadTables(const std::filesystem::path& content, const NamesByKind& names, Report& report);

}  // namespace duskvale::pack
