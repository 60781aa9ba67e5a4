#include "game/ui/run/FootPanel.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "game/board/SceneResource.h"
#include "game/board/effects/Ending.h"
#include "game/board/effects/TalkBox.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/data/stores/UserRoleData.h"
#include "game/framework/base/EM.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/EndlessBuffLogic.h"
#include "game/rules/run/RunEvents.h"
#include "game/ui/endless/QianghuaShuxingPanel.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/Modes.h"

namespace duskvale {

using engine::Ease;

void FootPanel::Describe(engine::Fields& fields) {
    RolePanel::Describe(fields);
    fields("coinText", coinText)("roleLvText", roleLvText)("nameTxt", nameTxt)("expBar", expBar);
    fields("shalou", shalou)("shuxing", shuxing)("stepEnergyBox", stepEnergyBox)("stepText", stepPlace)("playbackMark",
                                                                                                        playbackMark);
    fields("stepEnergyEffect", stepEnergyEffect)("stepEnergyMaxEffect", stepEnergyMaxEffect);
    fields("meTurn", meTurn)("opTurn", opTurn)("turnTime", turnTime);
    fields("stepBtn", stepBtn)("hcBoxBtn", hcBoxBtn)("hpBtn", hpBtn);
}

void FootPanel::OnCreate() {
    constexpr float glyphUnits = 2.1f;
    stepHome = stepBtn->object().localPosition();
    stepText = stepPlace->Add<SpriteText>(SceneResource::GetGlyph, glyphUnits);
    EM::Add<RoleStepsChanged>(this, [this] { SetStep(true); });
    EM::Add<RoleCoinsChanged>(this, [this] { ShowCoins(); });
    EM::Add<RoleExpChanged>(this, [this] { ShowExp(); });
    EM::Add<EndlessBuffChanged>(this, [this] {
        SetStep(false);
        const auto run = EndLessMapData::Instance();
        SetEnergy(run->nowEnergy, run->maxEnergy);
    });
    stepBtn->SetClick([this] { TellAboutSteps(); });
    hcBoxBtn->SetClick([this] {
        TalkBox::CardTalk(
            hcBoxBtn->object().worldPosition(),
            Run().MayOverfillHand() ? "进入下一关后最多保留手牌的上限数量" : "无尽模式内超过手牌上限的卡牌会直接销毁。",
            0, false, {-100, 100});
    });
    hpBtn->SetClick([this] {
        TalkBox::CardTalk(hpBtn->object().worldPosition(), "如果生命值等于0游戏失败", 0, false, {100, 70});
    });
}

void FootPanel::Init(const RolePtr& of) {
    RolePanel::Init(of);
    if (!of) return;
    Tweens().Stop(stepBtn->object());
    stepBtn->object().SetLocalPosition(stepHome);
    stepBtn->object().SetScale(1);
    ShowCoins();
    stepText->SetText("");
    SetStep(false);
    nameTxt->SetText(of->GetName());
    const auto stored = UserRoleData::GetUserRoleData(of->Id());
    const int level = stored ? stored->lv : 1;
    _baseExp = stored ? stored->exp : 0;
    roleLvText->SetText("LV." + std::to_string(level));
    const auto* cost = UpgradeCostManager::GetRoleUpgradeCost(of->Id(), level);
    const int* exp = cost ? cost->Get(GoodsManager::RoleExp()) : nullptr;
    _maxExp = exp ? *exp : 0;
    ShowExp();
}

void FootPanel::SetType(const Mode& mode) {
    stepEnergyBox->SetActive(mode.hasBuffs);
    SetEnergy(0, 0);  // that of the run before
    shuxing->SetActive(mode.hasBuffs);
    const bool isPlayback = PvpLink::Now().IsPlayback();
    shalou->SetActive(!mode.hasBuffs && !isPlayback);
    playbackMark->SetActive(isPlayback);
    turnTime->object().SetActive(BaseMapData::InMatch());
    stepText->SetText({});
    OnTurnChange(nullptr);
}

void FootPanel::OnTurnChange(const RolePtr& inTurn) {
    const bool isMine = inTurn == RoleCard::Me;
    meTurn->SetActive(inTurn && isMine);
    opTurn->SetActive(inTurn && !isMine);
    if (inTurn) turnTime->SetType(isMine);
}

// In a match the hourglass counts the seconds of the turn. It stands still from a move until the next turn's time is
// known.
void FootPanel::OnFrame(float) {
    if (!turnTime->object().activeSelf() || !turnTime->IsCounting()) return;
    stepText->SetText(std::to_string(turnTime->Seconds()));
}

void FootPanel::SetStep(bool isAnimate) {
    if (!role || BaseMapData::InMatch()) return;
    const std::string text = Mode::Now().stepText(*role);
    if (text == stepText->Text()) return;
    stepText->SetText(text);
    if (!isAnimate) return;
    // The hourglass turns over.
    Tweens().Stop(*shalou);
    shalou->SetRotation(0);
    Tweens().Rotate(*shalou, -180, 0.4f).SetEase(Ease::InOutCubic).OnEnd([this] { shalou->SetRotation(0); });
    Tweens().Stop(*stepPlace);
    stepPlace->SetScale(1.35f);
    Tweens().Scale(*stepPlace, 1, 0.35f).SetEase(Ease::OutBack);
}

void FootPanel::ShowCoins() {
    if (role) coinText->SetText(std::to_string(role->coins));
}

void FootPanel::ShowExp() {
    if (!role) return;
    const auto gained = static_cast<float>(_baseExp + Run().exp);
    SetBar(*expBar, _maxExp > 0 ? std::min(gained / static_cast<float>(_maxExp), 1.0f) : 1);
}

void FootPanel::TellAboutSteps() {
    const Mode& mode = Mode::Now();
    if (mode.hasBuffs) return UIM::Open<QianghuaShuxingPanel>();
    if (mode.stepHint) {
        TalkBox::CardTalk(stepBtn->object().worldPosition(), mode.stepHint(), 0, false, {-100, 100});
    }
}

CountDown FootPanel::MoveSteps(engine::Vec2 way, float scale, float seconds) {
    engine::Object& box = stepBtn->object();
    constexpr float growth = 0.5f;
    return CountDown::Start({Ending(Tweens().Move(box, stepHome + way, seconds).SetEase(Ease::OutCubic)),
                             Ending(Tweens().Scale(box, scale, growth).SetEase(Ease::OutCubic))});
}

CountDown FootPanel::SetStepGuide() {
    return MoveSteps({-170, 500}, 2, 0.3f);
}

CountDown FootPanel::StepGuideAnimation() {
    return MoveSteps({}, 1, 0.6f);
}

void FootPanel::ShowHp() {
    RolePanel::ShowHp();
    constexpr int few = 5;
    constexpr float low = 0.2f;
    const bool isLow = !role->IsOutOfHp() && role->nowHp <= few &&
                       static_cast<float>(role->nowHp) <= low * static_cast<float>(role->originalMaxHp);
    if (auto* run = UIM::Get<GameWindow>()) isLow ? run->StartDeadWarningAnimation() : run->StopDeadWarningAnimation();
}

void FootPanel::SetEnergy(int energy, int max) {
    const float part = max > 0 ? static_cast<float>(energy) / static_cast<float>(max) : 0;
    SetBar(*stepEnergyBox, std::min(part, 1.0f));
    if (part < 1) stepEnergyMaxEffect->object().SetActive(false);
    if (part <= 0) return;
    PlaySound(SoundConfig::Effect::coin4);
    stepEnergyEffect->color = {1, 1, 1, 0};
    Tweens().Fade(*stepEnergyEffect, 1, 0.25f).SetEase(Ease::OutCubic).OnEnd([this] {
        Tweens().Fade(*stepEnergyEffect, 0, 0.5f).SetEase(Ease::OutCubic);
    });
}

void FootPanel::SetEnergyMaxEffect() {
    stepEnergyMaxEffect->object().SetActive(true);
    PlaySound(SoundConfig::Effect::magic6);
    PlaySound(SoundConfig::Effect::flash9, 0.5f);
}

}  // namespace duskvale
