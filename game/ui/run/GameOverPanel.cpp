#include "game/ui/run/GameOverPanel.h"

#include "engine/assets/Fields.h"
#include "game/board/effects/UITips.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/window/UIWait.h"
#include "game/net/ads/AdOffer.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/run/RunFlow.h"

namespace duskvale {
namespace {

bool IsDead() {
    return Run().gameStatus == GameStatus::Die;
}

}  // namespace

void GameOverPanel::Describe(engine::Fields& fields) {
    fields("noWayOut", noWayOut)("rips", rips)("restartBtn", restartBtn)("reviveBtn", reviveBtn);
}

void GameOverPanel::OnCreated() {
    restartBtn->SetClick([] { RunFlow::ReportAndLeave(IsDead() ? RunFlow::Over::Died : RunFlow::Over::NoWayOut); });
    reviveBtn->SetClick([this] {
        // They would stand before the advertisement.
        UITips::Close();
        AdOffer::Watch(AdRewardType::Revive, {opening, [] { RunFlow::Revive(); }});
    });
}

void GameOverPanel::OnOpen() {
    rips->SetActive(IsDead());
    noWayOut->SetActive(!IsDead());
    reviveBtn->object().SetActive(Run().CanRevive());
    AdOffer::Prepare();
    if (SoundManager::Instance) SoundManager::Instance->PauseBg(true, 1);
    PlaySound(SoundConfig::Effect::lose);
    UITips::Open();
    // The last blow is seen before the veil falls.
    constexpr float pause = 0.35f, fall = 0.5f;
    content->SetAlpha(0);
    // A tap that was still meant for the board must not end the run.
    content->touchable = false;
    Tweens().Fade(*content, 1, fall).SetDelay(pause).OnEnd([this] { content->touchable = true; });
    window->SetScale(1.25f);
    Tweens().Scale(*window, 1, fall).SetEase(engine::Ease::OutCubic).SetDelay(pause);
    mask->color = origin.WithAlpha(0);
    Tweens().Tint(*mask, origin, fall).SetDelay(pause);
}

void GameOverPanel::OnClosed() {
    opening.Renew();
    UITips::Close();
    UIWait::Close();
}

}  // namespace duskvale
