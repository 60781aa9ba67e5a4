#include "game/framework/Components.h"

#include "engine/assets/Components.h"
#include "game/framework/Confirm.h"
#include "game/framework/GameTips.h"
#include "game/framework/Movie.h"
#include "game/framework/NetImage.h"
#include "game/framework/OnOff.h"
#include "game/framework/ScreenLogger.h"
#include "game/framework/Scroll.h"
#include "game/framework/SpriteGroup.h"
#include "game/framework/UIButton.h"
#include "game/framework/UIWait.h"

namespace duskvale {

void AddFrameworkComponents() {
    using engine::Components;
    Components::Add<Black>("Black");
    Components::Add<Confirm>("Confirm");
    Components::Add<effectRotation>("effectRotation");
    Components::Add<FPS>("FPS");
    Components::Add<FrameMovie>("FrameMovie");
    Components::Add<GameTips>("GameTips");
    Components::Add<Movie>("Movie");
    Components::Add<NetImage>("NetImage");
    Components::Add<OnOff>("OnOff");
    Components::Add<ScreenLogger>("ScreenLogger");
    Components::Add<Scroll>("Scroll");
    Components::Add<SpriteGroup>("SpriteGroup");
    Components::Add<UIButton>("UIButton");
    Components::Add<UIWait>("UIWait");
}

}  // namespace duskvale
