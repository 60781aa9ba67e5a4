#include "game/board/SceneResource.h"

#include <array>

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

engine::SpritePtr SceneResource::GetSprite(const std::string& name) {
    const RM::BundlePtr cards = RM::GetBundle("game_cards");
    engine::SpritePtr sprite = cards && !name.empty() ? cards->FindSprite(name) : nullptr;
    if (!sprite && !name.empty()) engine::Log::Error("MergeAtlas Sprite null " + name);
    return sprite;
}

engine::SpritePtr SceneResource::GetGlyph(char character) {
    static constexpr std::string_view characters = "0123456789+-.=&*/?";
    // Numbers are drawn anew in every frame. The bundle may have been loaded anew since.
    static std::array<engine::SpritePtr, characters.size()> glyphs;
    static std::weak_ptr<engine::Bundle> loaded;

    const std::size_t index = characters.find(character);
    if (index == std::string_view::npos) return nullptr;
    if (const RM::BundlePtr cards = RM::GetBundle("game_cards"); cards != loaded.lock()) {
        glyphs = {};
        loaded = cards;
    }
    if (!glyphs[index]) glyphs[index] = GetSprite("cardtext_" + std::to_string(index));
    return glyphs[index];
}

}  // namespace duskvale
