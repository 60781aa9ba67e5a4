#include "game/framework/Components.h"

#include "engine/assets/Components.h"
#include "game/framework/assets/NetImage.h"
#include "game/framework/spare/Black.h"
#include "game/framework/spare/CardViewAnimatorControl.h"
#include "game/framework/spare/ImageFont.h"
#include "game/framework/spare/Movie.h"
#include "game/framework/spare/Page.h"
#include "game/framework/spare/YJKNum.h"
#include "game/framework/widget/OnOff.h"
#include "game/framework/widget/Scroll.h"
#include "game/framework/widget/SpriteGroup.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/ScreenLogger.h"
#include "game/framework/window/UIWait.h"

namespace duskvale {

void AddFrameworkComponents() {
    using engine::Components;
    Components::Add<Black>("Black");
    Components::Add<CardViewAnimatorControl>("CardViewAnimatorControl");
    Components::Add<effectRotation>("effectRotation");
    Components::Add<FPS>("FPS");
    Components::Add<FrameMovie>("FrameMovie");
    Components::Add<GameTips>("GameTips");
    Components::Add<ImageFont>("ImageFont");
    Components::Add<Movie>("Movie");
    Components::Add<NetImage>("NetImage");
    Components::Add<OnOff>("OnOff");
    Components::Add<Page>("Page");
    Components::Add<ScreenLogger>("ScreenLogger");
    Components::Add<Scroll>("Scroll");
    Components::Add<SpriteGroup>("SpriteGroup");
    Components::Add<UIButton>("UIButton");
    Components::Add<UIWait>("UIWait");
    Components::Add<YJKNum>("YJKNum");
}

}  // namespace duskvale
