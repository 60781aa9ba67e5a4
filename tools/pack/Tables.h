#pragma once
#include <filesystem>

#include "engine/base/JsonFwd.h"

namespace duskvale::pack {

class Report;

// Reads the configuration tables, one file each in content/tables, into the object that the server hands out.
// Reported with file and line: columns that no record has, values that do not fit, repeated ids, and everything that
// names a card, monster, tag, goods, text or picture that does not exist.
//
// The files are kinder to their readers than the served object: attributes and settings that the game wants as JSON
// texts stand there as plain JSON, columns at their default may be left out, and chapters, nodes and levels are
// numbered by their place.
engine::Json ReadTables(const std::filesystem::path& content, Report& report);

}  // namespace duskvale::pack
