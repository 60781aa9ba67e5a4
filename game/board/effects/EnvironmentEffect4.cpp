#include "game/board/effects/EnvironmentEffect4.h"

#include "game/board/effects/CardEffectParticles.h"
#include "game/framework/widget/Shortcuts.h"
#include "game/rules/run/RandomTools.h"

namespace duskvale {

void EnvironmentEffect4::Schedule() {
    constexpr int soonest = 600, latest = 3600;
    _currentTick = 0;
    _effectTick = RandomTools::Next(soonest, latest);
}

void EnvironmentEffect4::OnFrame(float) {
    if (++_currentTick < _effectTick) return;
    PlaySound(SoundConfig::Effect::coldWind);
    CardEffectParticles::Play("particleSnowFly", {});
    Schedule();
}

}  // namespace duskvale
