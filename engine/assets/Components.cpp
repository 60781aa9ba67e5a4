#include "engine/assets/Components.h"

#include <map>

#include "engine/anim/Animator.h"
#include "engine/anim/SpritePlayer.h"
#include "engine/draw/Belt.h"
#include "engine/draw/Image.h"
#include "engine/draw/Mask.h"
#include "engine/draw/Text.h"
#include "engine/particles/Particles.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace engine {
namespace {

template <class T>
std::unique_ptr<Component> New() {
    return std::make_unique<T>();
}

std::map<std::string, Components::Maker, std::less<>>& Table() {
    static std::map<std::string, Components::Maker, std::less<>> table = {
        {"Animator", New<Animator>},
        {"Belt", New<Belt>},
        {"FitText", New<FitText>},
        {"Image", New<Image>},
        {"InputField", New<InputField>},
        {"Layout", New<Layout>},
        {"Mask", New<Mask>},
        {"Particles", New<Particles>},
        {"ScrollView", New<ScrollView>},
        {"Slider", New<Slider>},
        {"SpritePlayer", New<SpritePlayer>},
        {"Text", New<Text>},
        {"Toggle", New<Toggle>},
        {"ToggleGroup", New<ToggleGroup>},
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
