#include "game/ui/story/StoryStartPanel.h"

#include "engine/Engine.h"
#include "engine/anim/Animator.h"
#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/input/Input.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/title/IndexPanel.h"

namespace duskvale {

void StoryStartPanel::OnOpen() {
    story = RM::GetPrefab("storyStart");
    if (story) Extends::SetParentInSpriteGroup(*story, UIM::Layer(1));
}

void StoryStartPanel::OnClosed() {
    if (story) story->Destroy();
}

void StoryController::Describe(engine::Fields& fields) {
    fields("maxStep", maxStep)("startShowContinue", startShowContinue);
}

void StoryController::OnCreate() {
    animator = object().Get<engine::Animator>();
    animator->onEvent = [this](const std::string& operation, int argument) {
        if (operation == "StepCompleted") StepCompleted(argument);
        if (operation == "StoryStartCompleted") StoryStartCompleted();
        if (operation == "StoryFirstPartCompleted") StoryFirstPartCompleted();
        if (operation == "PlaySound") PlaySound(static_cast<SoundConfig::Effect>(argument));
    };
}

void StoryController::OnStart() {
    ChangeState(startShowContinue);
    IndexPanel::Close();
    UIWait::Close();
}

void StoryController::ChangeState(bool flag) {
    animator->speed = 1;
    animator->SetParameter("continue", flag);
    canStep = flag;
}

void StoryController::OnLateFrame(float) {
    if (engine::Engine::Get().input().wentDown()) Next();
}

void StoryController::Next() {
    constexpr float atOnce = 9999;
    if (!canStep) {
        animator->speed = atOnce;
        return;
    }
    animator->speed = 1;
    if (step >= maxStep) return;
    ++step;
    ChangeState(false);
    animator->SetParameter("step", step);
    if (step == 1) PlayMusic(SoundConfig::Bg::bg_story_c_1);
}

void StoryController::StepCompleted(int n) {
    animator->speed = 1;
    if (n >= maxStep) {
        animator->Stop();
        object().SetActive(false);
        return;
    }
    step = n;
    ChangeState(true);
    Next();
}

void StoryController::StoryStartCompleted() {
    animator->speed = 1;
    engine::Log::Info("cg结束");
    UIM::Close<StoryStartPanel>();
    UIM::Open<MainUI>();
}

void StoryController::StoryFirstPartCompleted() {
    constexpr float fade = 0.3f;
    PlaySound(SoundConfig::Effect::shutDown);
    animator->Stop();
    object().SetActive(false);
    Confirm::Open(
        "感谢您的游玩\n更多成就等待您的探索\n后续篇章，尽情期待。",
        [](bool) {
            if (BaseMapData::Instance) Run().ResetData();
            UIM::Close<StoryStartPanel>();
            UIM::Open<MainUI>([](MainUI& shell) {
                shell.object().SetAlpha(0);
                Tweens().Fade(shell.object(), 1, fade);
            });
        },
        true);
}

void ContinueBtn::OnCreate() {
    object().Get<engine::Animator>()->onEvent = [this](const std::string& operation, int) {
        if (operation == "SetAvatar") SetAvatar();
    };
}

void ContinueBtn::SetAvatar() {
    object().Get<engine::Image>()->sprite = RM::GetSprite("juese2_Tx");
}

}  // namespace duskvale
