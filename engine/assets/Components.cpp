#include "engine/assets/Components.h"

#include <map>

#include "engine/anim/Animator.h"
#include "engine/anim/SpritePlayer.h"
#include "engine/draw/Belt.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/particles/Particles.h"

namespace engine {
namespace {

template <class T>
std::unique_ptr<Component> New() {
    return std::make_unique<T>();
}

std::map<std::string, Components::Maker, std::less<>>& Table() {
    static std::map<std::string, Components::Maker, std::less<>> table = {
        {"Animator", New<Animator>}, {"Belt", New<Belt>},           {"Image", New<Image>},
        {"Mask", New<Mask>},         {"Particles", New<Particles>}, {"SpritePlayer", New<SpritePlayer>},
    };
    return table;
}

}  // namespace

void Components::Add(std::string name, Maker maker) {
    Table()[std::move(name)] = maker;
}

std::unique_ptr<Component> Components::Make(std::string_view name) {
    const auto found = Table().find(name);
    return found == Table().end() ? nullptr : found->second();
}

}  // namespace engine
