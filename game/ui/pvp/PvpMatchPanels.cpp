#include "game/ui/pvp/PvpMatchPanels.h"

#include <utility>

#include "engine/assets/Fields.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/board/effects/ScreenUtil.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/widget/Extends.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/protocol/records/RunStart.h"
#include "game/ui/pvp/PvpDataCenter.h"
#include "game/ui/pvp/PvpViews.h"

namespace duskvale {

using engine::Ease;

// ---- The search ----------------------------------------------------------------------------------------------------

void PvpMatchingPanel::Describe(engine::Fields& fields) {
    fields("matchingPanelBg", matchingPanelBg)("matchingText", matchingText)("matchingEffectBox", matchingEffectBox);
    fields("tier", tier)("btnMatchCancel", btnMatchCancel);
}

void PvpMatchingPanel::OnLoaded() {
    btnMatchCancel->SetClick([] {
        PvpManagement::SendCancelMatch();
        GameTips::Open("取消匹配");
    });
    btnMatchCancel->leadsBack = true;
}

void PvpMatchingPanel::Open() {
    constexpr float fadeIn = 0.5f, growth = 0.3f;
    isSearching = true;
    _matchStart = engine::Clock::MonotonicMs();
    tier->Refresh();
    ShowTime();
    Tweens().Stop(*matchingPanelBg);
    Tweens().Stop(*matchingEffectBox);
    object().SetActive(true);
    SetGrown(false);
    matchingPanelBg->object().SetAlpha(0);
    Tweens().Fade(matchingPanelBg->object(), 1, fadeIn);
    matchingEffectBox->SetScale(0.0f);
    Tweens().Scale(*matchingEffectBox, 1, growth).SetEase(Ease::OutCubic).OnEnd([this] { SetGrown(isSearching); });
}

void PvpMatchingPanel::Close() {
    constexpr float fadeOut = 0.3f, shrinking = 0.5f;
    if (!std::exchange(isSearching, false)) return;
    SetGrown(false);
    Tweens().Fade(matchingPanelBg->object(), 0, fadeOut).SetEase(Ease::OutCubic);
    Tweens().Scale(*matchingEffectBox, 0, shrinking).SetEase(Ease::OutCubic).OnEnd([this] {
        object().SetActive(false);
    });
}

void PvpMatchingPanel::SetGrown(bool isGrown) {
    btnMatchCancel->object().SetActive(isGrown);
    tier->SetFlames(isGrown && PvpManagement::showFlame);
}

void PvpMatchingPanel::OnFrame(float) {
    if (!isSearching) return;
    // Given up, or refused.
    if (!PvpManagement::IsMatching()) return Close();
    ShowTime();
}

void PvpMatchingPanel::ShowTime() {
    const std::int64_t passed = engine::Clock::MonotonicMs() - _matchStart;
    const std::int64_t seconds = passed / 1000 + 1;
    const bool isConnecting = PvpManagement::IsConnecting();
    if (seconds >= PvpManagement::matchTimeout) {
        PvpManagement::SendCancelMatch();
        return GameTips::Open(isConnecting ? "连不上对战服务器，请稍后再试" : "匹配超时");
    }
    const auto dots = static_cast<std::size_t>(passed / 500 % 4);
    matchingText->SetText((isConnecting ? "连接中(" : "匹配中(") + std::to_string(seconds) + ")" +
                          std::string(dots, '.'));
}

// ---- The two players -----------------------------------------------------------------------------------------------

void PvpMatchSuccessPanel::Describe(engine::Fields& fields) {
    fields("matchSuccessPanelBg", matchSuccessPanelBg)("effectVImage", effectVImage)("effectSImage", effectSImage);
    fields("effectVSBox", effectVSBox)("effectVSParticle", effectVSParticle)("roleCardMe", roleCardMe);
    fields("roleCardOpponent", roleCardOpponent);
}

void PvpMatchSuccessPanel::OnLoaded() {
    roleMePosition = roleCardMe->object().localPosition();
    roleOpponentPosition = roleCardOpponent->object().localPosition();
    effectVScale = effectVImage->object().scale().x;
    effectSScale = effectSImage->object().scale().x;
}

void PvpMatchSuccessPanel::OnDestroy() {
    for (const auto& role : {roleCardMe, roleCardOpponent})
        if (role) role->object().Destroy();
}

void PvpMatchSuccessPanel::Open(const GameStartResult& start) {
    constexpr std::size_t players = 2;
    constexpr float fadeIn = 0.5f, way = 200, vDelay = 0.1f, sDelay = 0.2f, showSeconds = 2;
    if (start.roleInfos.size() != players) {
        GameTips::Open("玩家数据错误");
        return engine::Log::Error("匹配成功，但是玩家数量不对");
    }
    for (const StartRoleInfo& role : start.roleInfos) {
        const bool isMe = GlobalData::IsNowUser(role.userId);
        (isMe ? roleCardMe : roleCardOpponent)->SetData(role, isMe);
    }
    TakeBack(*roleCardMe);
    TakeBack(*roleCardOpponent);
    object().SetActive(true);
    effectVSParticle->SetActive(false);
    object().SetAlpha(1);
    matchSuccessPanelBg->object().SetAlpha(0);
    Tweens().Fade(matchSuccessPanelBg->object(), 1, fadeIn).SetEase(Ease::OutCubic);
    PlaySound(SoundConfig::Effect::flash_x1);
    StepIn(*roleCardMe, roleMePosition, -way);
    StepIn(*roleCardOpponent, roleOpponentPosition, way);
    Strike(*effectVImage, effectVScale, vDelay, {});
    Strike(*effectSImage, effectSScale, sDelay, [this] {
        constexpr float seconds = 0.3f, strength = 20;
        constexpr int vibrato = 10;
        PlaySound(SoundConfig::Effect::thunder);
        PlaySound(SoundConfig::Effect::shutDown);
        PlaySound(SoundConfig::Effect::refineCompleted);
        effectVSParticle->SetActive(true);
        ScreenUtil::Shake(UIM::Layer(1), seconds, strength, vibrato);
    });
    TimeUtil::Delay(this, showSeconds).Call([this, start] {
        // The player may have left by now.
        if (object().activeInScene()) Begin(start);
    });
}

void PvpMatchSuccessPanel::StepIn(PvpRoleCardView& role, engine::Vec2 place, float from) {
    constexpr float seconds = 0.35f;
    role.object().SetLocalPosition(place + engine::Vec2{from, 0});
    role.object().SetAlpha(0);
    Tweens().Move(role.object(), place, seconds).SetEase(Ease::OutCubic);
    Tweens().Fade(role.object(), 1, seconds).SetEase(Ease::OutCubic);
}

void PvpMatchSuccessPanel::Strike(engine::Image& letter, float scale, float delay, std::function<void()> landed) {
    constexpr float seconds = 0.35f, larger = 4;
    engine::Object& object = letter.object();
    object.SetAlpha(0);
    object.SetScale(scale * larger);
    Tweens().Fade(object, 1, seconds).SetDelay(delay).SetEase(Ease::OutCubic);
    Tweens().Scale(object, scale, seconds).SetDelay(delay).SetEase(Ease::OutBack).OnEnd(std::move(landed));
    PlaySound(SoundConfig::Effect::flash5, delay);
    PlaySound(SoundConfig::Effect::punch2, delay + seconds);
}

void PvpMatchSuccessPanel::Begin(const GameStartResult& start) {
    constexpr float seconds = 0.5f;
    TakeOut(*roleCardMe);
    TakeOut(*roleCardOpponent);
    Tweens().Fade(object(), 0, seconds).OnEnd([this] { Hide(); });
    PvpDataCenter::OnServerGameStart(start, {}, &roleCardMe->object(), &roleCardOpponent->object());
}

void PvpMatchSuccessPanel::TakeOut(PvpRoleCardView& role) {
    Extends::SetParentInSpriteGroup(role.object(), UIM::Layer(1), true);
}

void PvpMatchSuccessPanel::TakeBack(PvpRoleCardView& role) {
    Tweens().Stop(role.object());
    Extends::SetParentInSpriteGroup(role.object(), object());
    role.object().SetActive(true);
    role.object().SetScale(1);
}

void PvpMatchSuccessPanel::Hide() {
    Tweens().Stop(object());
    object().SetActive(false);
}

}  // namespace duskvale
