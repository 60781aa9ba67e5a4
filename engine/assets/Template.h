#pragma once
#include <functional>
#include <memory>
#include <string_view>

#include "engine/base/JsonFwd.h"

namespace engine {

class NamedAssets;
class Object;

// Templates as designers write them: content/templates/README.md tells how. Whatever is wrong in one is logged with
// its file and line and shows a placeholder.

// A template with all the pieces that it uses put in. `find` gives the JSON of a piece by its name, as ParseTemplate()
// returned it, or none. `complete` becomes false when a piece was missing: it may be there the next time.
Json JoinPieces(const Json& source, const std::function<const Json*(std::string_view name)>& find, bool& complete);

// A new object from a whole template, in no scene yet. Throws when a component lacks a part that it needs.
std::unique_ptr<Object> BuildTemplate(const Json& whole, NamedAssets& assets);

// What shows where something is missing.
void ShowMissing(Object& object, NamedAssets& assets);

}  // namespace engine
