#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"

namespace duskvale {

// Copies of many pictures on one texture, so that whatever shows them is drawn together. They are read again from their
// bundles whenever the texture has left the memory.
class MergeAtlas {
  public:
    // Each picture by its own name; of equal names the last one counts. The texture is at most `size` pixels wide and
    // high: throws std::runtime_error when that is too small.
    MergeAtlas(int size, const std::vector<engine::SpritePtr>& pictures, int gap);

    // None for a name that it lacks.
    engine::SpritePtr GetSprite(std::string_view name) const;

  private:
    std::map<std::string, engine::SpritePtr, std::less<>> sprites;
};

}  // namespace duskvale
