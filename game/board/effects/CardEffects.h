#pragma once
#include <string>

#include "engine/base/Geometry.h"
#include "game/board/effects/CardEffectParticles.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

struct TextType;

// Short effects over a place of the canvas. Each answers a token, which always ends. The rules of a run speak to
// Show() instead, which knows where their cards are.
class CardEffects {
  public:
    // In which the rules count ways over the board.
    static constexpr float cardWidth = 142;

    static CountDown PlayEffect(CardEffectName name, engine::Vec2 at, float scale = 1);
    // A picture that pops up and is gone.
    static CountDown PlayImageEffect(const std::string& sprite, engine::Vec2 at, float scale = 1);
    // Ends at once for 0, which is not shown.
    static CountDown PlayNumberEffect(int value, const TextType& type, engine::Vec2 at, float scale = 1);
    static void PlayStamp(Stamp stamp, engine::Vec2 at);

    // Something flies; ends on arrival.
    static CountDown PlayMissile(Missile missile, engine::Vec2 from, engine::Vec2 to);
    static CountDown PlayHammerEff(engine::Vec2 at);

    static CountDown PlayBurst(Burst burst, engine::Vec2 at, engine::Color color,
                               int order = CardEffectParticles::usualLayer, float scale = 1);
    // The banner of a rune that has acted.
    static CountDown PlayRoleRunesEffect(engine::Vec2 at, int quality, const std::string& sprite,
                                         const std::string& name);
    // Two tails cross between armour and health.
    static CountDown PlayMirrorEffect(engine::Vec2 armor, engine::Vec2 hp, float seconds);
    // Coins jump out and fly to the end. Ends when the last has arrived.
    static CountDown PlayCoinEff(int count, engine::Vec2 from, engine::Vec2 to);
};

}  // namespace duskvale
