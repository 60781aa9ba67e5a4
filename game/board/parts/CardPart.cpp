#include "game/board/parts/CardPart.h"

#include <stdexcept>

#include "engine/scene/PartOf.h"
#include "game/board/SceneResource.h"
#include "game/board/effects/EffectLayers.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

using engine::Object;

CardPart::CardPart(std::string name, Object& parent) : name(std::move(name)) {
    Object* taken = RM::GetPrefab(this->name);
    if (!taken) throw std::runtime_error("no template " + this->name);
    Extends::SetParentInSpriteGroup(*taken, parent);
    SceneResource::Adopt(*taken);
    taken->SetActive(true);
    object_ = taken;
}

CardPart::~CardPart() {
    // The scene may have gone before the card's view.
    if (object_) Return(name.c_str(), *object_);
}

Object& CardPart::Part(const char* path) const {
    return engine::PartOf(*object_, path);
}

engine::Image& CardPart::Picture(const char* path) const {
    return engine::PartOf<engine::Image>(*object_, path);
}

void CardPart::SetSprite(const char* path, const std::string& sprite) const {
    Picture(path).sprite = SceneResource::GetSprite(sprite);
}

SpriteText& CardPart::Digits(const char* path, float unit) const {
    Object& place = Part(path);
    SpriteText* text = place.Get<SpriteText>();
    if (!text) return place.Add<SpriteText>(SceneResource::GetGlyph, unit);
    text->SetText("");  // its pictures may be those of an earlier run
    return *text;
}

}  // namespace duskvale
