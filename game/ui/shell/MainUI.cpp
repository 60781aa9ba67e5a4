#include "game/ui/shell/MainUI.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/Engine.h"
#include "engine/assets/Fields.h"
#include "engine/base/Log.h"
#include "engine/draw/Text.h"
#include "engine/input/Input.h"
#include "engine/tween/Tween.h"
#include "game/board/effects/CardEffects.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/stores/AchieveData.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Tools.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/Confirm.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/platform/Platform.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RunEvents.h"
#include "game/ui/ImageSize.h"
#include "game/ui/collection/AchieveTip.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/guide/TutorialRun.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/lobby/NameSelectPanel.h"
#include "game/ui/lobby/ShiBanBtn.h"
#include "game/ui/mall/HunHuoWindow.h"
#include "game/ui/mall/PurchaseWindow.h"
#include "game/ui/run/Modes.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/title/IndexPanel.h"

namespace duskvale {

using engine::Object;
using engine::Ref;
using engine::Vec2;

namespace {

constexpr int aboveAll = 9999;

// An effect that returns to its pool by itself.
void PlayAt(const char* effect, Vec2 place, int ms) {
    const Ref<Object> made = RM::GetPrefab(effect);
    if (!made) return;
    Extends::SetParentInSpriteGroup(*made, UIM::Layer(5));
    made->SetOrder(aboveAll);
    made->SetWorldPosition(place);
    FM::Delay(ms, [made, effect] {
        if (made) RM::BackToCache(effect, *made);
    });
}

// The weather of a landscape stands before all of it, that of the wilder ones before the board, too.
int WeatherOrder(const std::string& environment, bool isLobby) {
    if (isLobby) return 14;
    const bool isCalm = environment == "environmentChapter1" || environment == "environmentChapter2";
    return isCalm ? -480 : -11;
}

}  // namespace

// --- Opening and closing

void MainUI::Describe(engine::Fields& fields) {
    fields("fg", fg)("bg", bg)("zuanshiBox", zuanshiBox)("zuanshiVal", zuanshiVal)("zuanshiBtn", zuanshiBtn);
    fields("hunhuoBox", hunhuoBox)("hunHuoVal", hunHuoVal)("hunhuoBtn", hunhuoBtn)("shiBanBtn", shiBanBtn);
}

void MainUI::OnCreated() {
    hunhuoBtn->SetClick([] { UIM::Open<HunHuoWindow>(); });
    zuanshiBtn->SetClick([] { PurchaseWindow::Open(PurchaseShopType::Diamond); });
    _touchMoveEffect = RM::GetPrefab("particlePointerMove");
    if (_touchMoveEffect) {
        Extends::SetParentInSpriteGroup(*_touchMoveEffect, UIM::Layer(1));
        _touchMoveEffect->SetOrder(aboveAll);
        _touchMoveEffect->SetActive(false);
    }
}

void MainUI::OnOpen() {
    engine::Log::Info("打开mainUI");
    UIWait::Close();
    IndexPanel::Close();
    SetImageSize(*bg);
    Listen<StaminaChanged>([this] { SetMaterials(); });
    Listen<GoodsChanged>([this] { SetMaterials(); });
    Listen<RunOver>([] { RunEnded(); });
    Listen<AchievementCompleted>([](const AchievementCompleted& done) { AchieveTip::PlayTip(done.id); });
    std::erase(UIM::WindowChangeCall, WindowChange());
    UIM::WindowChangeCall.push_back(WindowChange());
    OpenStart();
    if (Platform::Now && UserInfoData::Instance)
        Platform::Now->LoginRole(UserInfoData::GetName(UserInfoData::Instance->nickName), 0);
}

void MainUI::OpenStart() {
    SetMaterials();
    if (!UserInfoData::Instance || UserInfoData::Instance->nickName.empty()) {
        engine::Log::Info("打开名字选择");
        UIM::Open<NameSelectPanel>();
        return;
    }
    const bool hasLesson = GuideManager::Lesson(GuideManager::FirstLesson) != nullptr;
    if (hasLesson && !GuideManager::IsComplete(GuideManager::FirstLesson)) return TutorialRun::Start();
    // In a match the opponent still waits, and each turn that runs out costs health.
    PvpManagement::hasMatch ? Mode::Of(GameMode::PvP).choose() : UIM::Open<LobbyWindow>();
    RunFlow::TellOfBrokenOff();
}

void MainUI::OnClosed() {
    std::erase(UIM::WindowChangeCall, WindowChange());
    if (_touchMoveEffect) _touchMoveEffect->SetActive(false);
}

void MainUI::OnDestroy() {
    if (_touchMoveEffect) _touchMoveEffect->Destroy();
    Window::OnDestroy();
}

BasicCallback<const UIM::Windows&> MainUI::WindowChange() {
    return {this, "WindowChange", [this](const UIM::Windows& windows) { OnUIWindowChange(windows); }, this};
}

// --- The currencies

void MainUI::SetMaterials() {
    zuanshiVal->SetText(Tools::GetNumStr(UserGoodsData::GetGoodsNum(GoodsManager::Diamond)));
    const std::string count = std::to_string(HunHuoManager::count), max = std::to_string(HunHuoManager::max);
    const bool isFull = HunHuoManager::count >= HunHuoManager::max;
    hunHuoVal->SetText((isFull ? count : "<color=white>" + count + "</color>") + "/" + max);
}

void MainUI::OnUIWindowChange(const UIM::Windows& windows) {
    const auto shown =
        std::find_if(windows.begin(), windows.end(), [](const Window* window) { return window->cfg.showsCurrencies; });
    for (const auto& box : {hunhuoBox, zuanshiBox}) {
        box->SetActive(shown != windows.end());
        if (shown != windows.end()) box->SetOrder((*shown)->cfg.layer * 100 + 20);
    }
}

// --- The background

void MainUI::SetBgAndFg(const std::string& background, const std::string& environment, bool isLobby, bool showFg) {
    bg->object().SetActive(true);
    if (const auto sprite = RM::GetSprite(background)) bg->sprite = sprite;
    SetImageSize(*bg);
    fg->SetActive(showFg);
    fg->SetOrder(isLobby ? 10 : -490);
    // Made when it is first seen.
    if (showFg && !environment.empty() && !fg->FindPath(environment))
        if (Object* made = RM::GetPrefab(environment)) {
            made->name = environment;
            Extends::SetParentInSpriteGroup(*made, *fg);
        }
    for (const auto& child : fg->children()) {
        child->SetActive(child->name == environment);
        if (child->activeSelf()) Tools::SetParticleLayer(*child, WeatherOrder(environment, isLobby));
    }
}

void MainUI::OnResize() {
    if (bg) SetImageSize(*bg);
}

void MainUI::SetShiBanShow(bool show) {
    shiBanBtn->object().SetActive(show);
    if (show) shiBanBtn->SetLight(AchieveData::AchieveStat(AchieveIds::StoneTablet) ? 1 : 0);
}

void MainUI::RunEnded() {
    const auto& run = BaseMapData::Instance;
    if (!run || !run->IsOver()) return;
    run->gameStatus == GameStatus::Suc ? Mode::Now().won() : Mode::Now().lost();
}

// --- The finger and the back key

void MainUI::OnLateFrame(float) {
    if (isOpen) FollowFinger();
}

void MainUI::FollowFinger() {
    constexpr int framesOfTap = 3;
    const engine::Input& input = engine::Engine::Get().input();
    if (input.wentUp()) {
        PlayAt("particlePointerUp", input.pointer().world, 1000);
        if (SoundManager::Instance) SoundManager::Instance->PlayUISound(SoundConfig::UI::screenTouch);
    }
    _touchTick = input.held() ? _touchTick + 1 : 0;
    if (!_touchMoveEffect) return;
    if (_touchTick >= framesOfTap) _touchMoveEffect->SetWorldPosition(input.pointer().world);
    _touchMoveEffect->SetActive(_touchTick >= framesOfTap);
}

void MainUI::AskToQuit() {
    if (UIM::IsShow<Confirm>()) return;
    // A match goes on, and can be joined again.
    const bool losesRun = BaseMapData::isGaming && !BaseMapData::InMatch() && !Run().IsOver();
    Confirm::Open(
        std::string("是否立即结束游戏？") + (losesRun ? "\n本次冒险不会保留。" : ""),
        [](bool isOk) {
            if (isOk) engine::Engine::Get().Quit();
        },
        true);
}

// --- Rewards

void MainUI::DoAdCountAddAnimation(Vec2 from, Vec2 target) {
    Object& icon = UIM::Layer(3).AddChild("reward");
    icon.SetSize({60, 60});
    icon.SetWorldPosition(from);
    engine::Image& image = icon.Add<engine::Image>();
    image.sprite = RM::GetSprite("icon_add");
    PlaySound(SoundConfig::Effect::diamond2);
    PlaySound(SoundConfig::Effect::flash3, 0.5f);
    CardEffects::PlayEffect(CardEffectName::Coin, from, 2);

    static std::minstd_rand random{std::random_device{}()};  // decides nothing of the play
    const float angle = static_cast<float>(random() % 360) * 3.14159265f / 180;
    const float length = static_cast<float>(random() % 100);
    const Vec2 aside = from + Vec2{std::cos(angle), std::sin(angle)} * length;
    Tweens().MoveWorld(icon, aside, 0.5f).SetEase(engine::Ease::OutCubic).OnEnd([&icon, &image, target] {
        Tweens().MoveWorld(icon, target, 0.35f).SetEase(engine::Ease::OutCubic).OnEnd([&icon] { icon.Destroy(); });
        Tweens().Fade(image, 0, 0.2f).SetDelay(0.15f);
    });
}

}  // namespace duskvale
