#pragma once
#include <string>

#include "engine/draw/Image.h"
#include "engine/scene/Object.h"
#include "game/framework/widget/SpriteText.h"

namespace duskvale {

// A small thing that joins a card while the card needs it: a badge, an icon, a glow. It is an instance of a template,
// which it takes from the pool and gives back at its end.
class CardPart {
  public:
    virtual ~CardPart();
    CardPart(const CardPart&) = delete;
    CardPart& operator=(const CardPart&) = delete;

    engine::Object& object() const { return *object_; }

  protected:
    CardPart(std::string name, engine::Object& parent);

    // A child of the template, which must have it.
    engine::Object& Part(const char* path) const;
    engine::Image& Picture(const char* path) const;
    void SetSprite(const char* path, const std::string& sprite) const;
    // The number that stands there, still empty. `unit`: see SpriteText.
    SpriteText& Digits(const char* path, float unit) const;

  private:
    std::string name;
    engine::Ref<engine::Object> object_;
};

// Particles around a card, for as long as they last: stun, frost, shields.
class ParticlePart : public CardPart {
  public:
    ParticlePart(const char* name, engine::Object& parent) : CardPart(name, parent) {}
};

}  // namespace duskvale
