#pragma once
#include <optional>
#include <string>
#include <vector>

#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

struct FuWenData;
struct Pick;
struct PlayParticlesCfg;
struct PlayerAction;
enum class TemperatureEffect;

// What the player sees and hears of the rules. The base is silent, and each of its effects ends at once: simulated
// runs, tests and a match that is being caught up go on with it. The board's scene overrides the effects; it decides
// nothing.
//
// A new effect is a virtual function here and an override in BoardPicture. Rules play it with Show().PlayIt(...).
class Picture {
  public:
    virtual ~Picture() = default;

    // ---- Effects -------------------------------------------------------------------------------------------------

    // Ends after that time; never, if the run has ended meanwhile.
    virtual CountDown Wait(float /*seconds*/) { return {}; }

    virtual CountDown PlayEffect(CardEffectName /*name*/, const Spot& /*at*/, float /*scale*/ = 1) { return {}; }
    // Ends on arrival.
    virtual CountDown PlayMissile(Missile /*missile*/, const Spot& /*from*/, const Spot& /*to*/) { return {}; }
    virtual CountDown PlayHammer(const Spot& /*at*/) { return {}; }
    // A card throws itself at another. Ends when it reaches it; the way back takes as long again.
    virtual CountDown PlayLunge(const ViewPtr& /*view*/, const ViewPtr& /*target*/, float /*seconds*/ = 0.2f) {
        return {};
    }
    virtual void PlayStamp(Stamp /*stamp*/, const Spot& /*at*/) {}
    virtual void PlayNumber(int /*value*/, NumberStyle /*style*/, const Spot& /*at*/) {}
    virtual CountDown PlayBurst(Burst /*burst*/, const Spot& /*at*/, engine::Color /*color*/) { return {}; }
    virtual CountDown PlayCoins(int /*count*/, const Spot& /*from*/, const Spot& /*to*/) { return {}; }
    // Armour and HP change places.
    virtual CountDown PlayMirror(const RoleCard& /*role*/, float /*seconds*/) { return {}; }
    // The banner of a rune that acts.
    virtual void PlayRune(const FuWenData& /*rune*/, const Spot& /*at*/) {}
    virtual CountDown PlayBossExit(const MonsterPtr& /*boss*/) { return {}; }

    // Particles are named by their templates ("particlePurify"). Ends with the particles.
    virtual CountDown PlayParticle(const char* /*name*/, const Spot& /*at*/, float /*seconds*/ = 2,
                                   int /*layer*/ = 19) {
        return {};
    }
    virtual CountDown PlayTail(const char* /*name*/, const Spot& /*from*/, const Spot& /*to*/, float /*seconds*/) {
        return {};
    }
    // Particles that point from one place to the other. They stand still, `part` of the way between them.
    virtual void PlayStreak(const char* /*name*/, const Spot& /*from*/, const Spot& /*to*/, float /*seconds*/,
                            float /*part*/) {}
    // As a card configures them; ends at once unless the configuration waits.
    virtual CountDown PlayParticles(const PlayParticlesCfg& /*cfg*/, const ViewPtr& /*target*/,
                                    const ViewPtr& /*user*/) {
        return {};
    }

    // Sounds by name, without their "effect_".
    virtual void PlaySound(const std::string& /*name*/, float /*delay*/ = 0, bool /*fade*/ = false) {}
    virtual void PlayVoice(const std::string& /*name*/) {}
    virtual void StopVoice() {}
    // A speech bubble: a language key or a text. It stays for its length, or for `frames`.
    virtual void CardTalk(const ViewPtr& /*view*/, const std::string& /*text*/, int /*frames*/ = 0) {}

    virtual void Shake(const ViewPtr& /*view*/) {}
    virtual void Bounce(const ViewPtr& /*view*/) {}
    virtual void ShakeScreen(float /*seconds*/, float /*strength*/) {}
    virtual void ShowMadness(Madness /*look*/) {}

    // ---- What looks different now --------------------------------------------------------------------------------

    // The card's Decorations have changed. Showing, hiding and moving a card updates them anyway.
    virtual void RefreshDecorations(const CardPtr& /*card*/) {}
    virtual void UpdateTagIcon(const ViewPtr& /*view*/, bool /*animate*/) {}
    virtual void RefreshTagTurn() {}
    // The value of the view's card has changed without a value change.
    virtual void RefreshValue(const ViewPtr& /*view*/, bool /*animate*/) {}
    virtual void SetFreezeEffect(const ViewPtr& /*view*/) {}
    virtual void RefreshCrystal(const ViewPtr& /*view*/) {}

  protected:
    friend class BoardViews;

    // The steps of the board. Its data has changed already; a step ends when its picture does.
    virtual ViewPtr NewView(bool forRole);
    virtual void DrawData(const ViewPtr& /*view*/) {}
    virtual CountDown DrawShow(const ViewPtr& /*view*/, CardDisplayType /*type*/, float /*delay*/) { return {}; }
    virtual CountDown DrawHide(const ViewPtr& /*view*/, CardDisplayType /*type*/, float /*delay*/) { return {}; }
    virtual void DrawCell(const ViewPtr& /*view*/) {}
    virtual CountDown DrawMove(const ViewPtr& /*view*/, Cell /*target*/, float /*seconds*/, MoveEase /*ease*/) {
        return {};
    }
    // A role walks to the next cell or thrusts its weapon, as after a swipe. Nothing to be seen of other actions.
    virtual CountDown DrawWalk(const PlayerAction& /*action*/) { return {}; }
    virtual CountDown DrawSlideIn(const ViewPtr& /*view*/, Cell /*from*/) { return {}; }
    virtual CountDown DrawReplace(const ViewPtr& /*view*/, const CardPtr& /*newCard*/, engine::Color /*edge*/,
                                  bool /*sound*/) {
        return {};
    }
    virtual CountDown DrawBurning(const ViewPtr& /*view*/, float /*seconds*/, engine::Color /*edge*/) { return {}; }
    virtual void DrawTemperature(TemperatureEffect /*effect*/) {}
    // A run begins or has ended: nothing of the last one goes on.
    virtual void DrawCleared() {}

    // The player chooses among the views. `places` tells that cells are chosen and not cards. None: nobody can choose.
    virtual std::optional<Pick> Choose(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places);

  private:
    friend Picture& Show();
    // The one in use, also while nothing is to be seen.
    static Picture& InUse();
    static Picture* used;
};

// The picture in use. The silent one while there is none, and while a match is caught up.
Picture& Show();

}  // namespace duskvale
