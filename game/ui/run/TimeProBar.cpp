#include "game/ui/run/TimeProBar.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Fields.h"
#include "engine/base/Clock.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/board/effects/ScreenUtil.h"
#include "game/framework/assets/RM.h"
#include "game/framework/window/UIM.h"

namespace duskvale {
namespace {

// Milliseconds in which the bar burns away.
constexpr float hurry = 6000;

}  // namespace

void TimeProBar::Describe(engine::Fields& fields) {
    fields("mask2D", mask2D)("barImage", barImage)("effect", effect);
}

void TimeProBar::SetType(bool isMine) {
    barImage->sprite = RM::GetSprite(isMine ? "pvp_timeline_blue" : "pvp_timeline_red");
}

void TimeProBar::StartTime(float milliseconds) {
    // The hurry of the turn before ends with it.
    StopTime();
    end = engine::Clock::MonotonicMs() + static_cast<long long>(milliseconds);
    playing = true;
}

void TimeProBar::SetPro(float part) {
    SetSpent((1 - part) * object().size().x);
}

int TimeProBar::Seconds() const {
    return static_cast<int>((std::max(Left(), 0LL) + 500) / 1000);
}

long long TimeProBar::Left() const {
    return end - engine::Clock::MonotonicMs();
}

void TimeProBar::OnFrame(float) {
    if (!playing) return;
    const auto left = static_cast<float>(Left());
    if (left <= 0) return EndTime(true);
    if (left >= hurry) return;
    if (!musicPlaying) StartMusic();
    SetPro(left / hurry);
}

void TimeProBar::StartMusic() {
    musicPlaying = true;
    effect->SetActive(true);
    if (!SoundManager::Instance) return;
    timeout1 = SoundManager::Instance->PlayEffect(SoundConfig::Effect::timeTick, true);
    timeout2 = SoundManager::Instance->PlayEffect(SoundConfig::Effect::hurryUp, true);
}

void TimeProBar::StopMusic() {
    playing = musicPlaying = false;
    for (SoundNode* loop : {&timeout1, &timeout2})
        if (AudioNode* sound = std::exchange(*loop, {}).Get()) sound->Stop(false, 0);
}

void TimeProBar::EndTime(bool isEnd) {
    StopMusic();
    if (isEnd) {
        constexpr int layer = 119;
        PlaySound(SoundConfig::Effect::timeout);
        PlaySound(SoundConfig::Effect::crystalDamage);
        ScreenUtil::Shake(UIM::Layer(0), 0.25f, 3, 12);
        CardEffectParticles::Play("particleLightExplosion", effect->worldPosition(), CardEffectParticles::usualSeconds,
                                  layer);
    }
    effect->SetActive(false);
    SetSpent(0);
}

void TimeProBar::SetSpent(float units) {
    mask2D->left = units;
    effect->SetAnchoredPosition({units, 0});
}

}  // namespace duskvale
