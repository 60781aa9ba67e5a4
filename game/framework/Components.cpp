#include "game/framework/Components.h"

#include "engine/assets/Components.h"
#include "game/framework/Movie.h"
#include "game/framework/OnOff.h"
#include "game/framework/Scroll.h"
#include "game/framework/SpriteGroup.h"
#include "game/framework/UIButton.h"

namespace duskvale {

void AddFrameworkComponents() {
    using engine::Components;
    Components::Add<Black>("Black");
    Components::Add<effectRotation>("effectRotation");
    Components::Add<FrameMovie>("FrameMovie");
    Components::Add<Movie>("Movie");
    Components::Add<OnOff>("OnOff");
    Components::Add<Scroll>("Scroll");
    Components::Add<SpriteGroup>("SpriteGroup");
    Components::Add<UIButton>("UIButton");
}

}  // namespace duskvale
