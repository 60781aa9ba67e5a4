#pragma once
#include <filesystem>
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "tools/pack/SpriteTable.h"

namespace duskvale::pack {

class Store;

// Draws the sprites that the store doesn't hold yet, on all processors.
void DrawSprites(const std::vector<const SpriteRecipe*>& recipes, Store& store, Report& report);

// Arranges drawn sprites on pages, writes the pages into `folder` and returns their part of the bundle's index.
// `apart`: each on a page of its own.
engine::Json WriteSprites(const std::vector<SpriteRecipe>& recipes, const std::filesystem::path& folder, Store& store,
                          bool apart);

// Writes each drawn sprite as a PNG of its own.
void WritePictures(const std::vector<SpriteRecipe>& recipes, const std::filesystem::path& folder, Store& store);

}  // namespace duskvale::pack
