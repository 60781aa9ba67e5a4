#pragma once
#include <map>
#include <optional>
#include <string>

#include "engine/scene/Object.h"
#include "game/board/SceneBaseCard.h"
#include "game/board/effects/Decorations.h"
#include "game/framework/base/Callback.h"
#include "game/framework/sound/SoundManager.h"
#include "game/rules/border/Picture.h"

namespace duskvale {

// The board as the player sees and hears it. It decides nothing; its tokens let the run wait for the pictures.
//
// Rules do not reach it while a match is caught up; ResetDisplay then shows what has come of it. Tokens of an ended run
// never end, so that its chains stop there.
class BoardPicture : public Picture {
  public:
    // Views are made in `cardLayer`, with positions from its middle.
    explicit BoardPicture(engine::Object& cardLayer);
    ~BoardPicture() override;

    // The picture of a view of the board; none for a view of the hand.
    static SceneBaseCard* Of(const ViewPtr& view);
    void ResetDisplay();

    // On the canvas. None for what has no place.
    std::optional<engine::Vec2> PlaceOf(const Spot& spot) const;

    CountDown PlayBossExit(const MonsterPtr& boss) override;
    CountDown Wait(float seconds) override;

    CountDown PlayEffect(CardEffectName name, const Spot& at, float scale) override;
    CountDown PlayMissile(Missile missile, const Spot& from, const Spot& to) override;
    CountDown PlayHammer(const Spot& at) override;
    void PlayStamp(Stamp stamp, const Spot& at) override;
    void PlayNumber(int value, NumberStyle style, const Spot& at) override;
    CountDown PlayBurst(Burst burst, const Spot& at, engine::Color color) override;
    CountDown PlayCoins(int count, const Spot& from, const Spot& to) override;
    void PlayRune(const FuWenData& rune, const Spot& at) override;
    CountDown PlayMirror(const RoleCard& role, float seconds) override;
    CountDown PlayParticle(const char* name, const Spot& at, float seconds, int layer) override;
    CountDown PlayTail(const char* name, const Spot& from, const Spot& to, float seconds) override;
    void PlayStreak(const char* name, const Spot& from, const Spot& to, float seconds, float part) override;
    CountDown PlayParticles(const PlayParticlesCfg& cfg, const ViewPtr& target, const ViewPtr& user) override;

    void PlaySound(const std::string& name, float delay = 0, bool fade = false) override;
    void PlayVoice(const std::string& name) override;
    void StopVoice() override;
    void CardTalk(const ViewPtr& view, const std::string& text, int frames) override;
    void ShowMadness(Madness look) override;

    CountDown PlayLunge(const ViewPtr& view, const ViewPtr& target, float seconds) override;
    void Bounce(const ViewPtr& view) override;
    void ShakeScreen(float seconds, float strength) override;
    void RefreshDecorations(const CardPtr& card) override;

    void Shake(const ViewPtr& view) override;
    void UpdateTagIcon(const ViewPtr& view, bool animate) override;
    void RefreshTagTurn() override;
    void RefreshValue(const ViewPtr& view, bool animate) override;
    void SetFreezeEffect(const ViewPtr& view) override;
    void RefreshCrystal(const ViewPtr& view) override;

  protected:
    // A living boss of a chapter has appeared.
    virtual CountDown BossIn(const MonsterPtr& /*boss*/) { return {}; }

    ViewPtr NewView(bool forRole) override;
    void DrawData(const ViewPtr& view) override;
    CountDown DrawShow(const ViewPtr& view, CardDisplayType type, float delay) override;
    CountDown DrawHide(const ViewPtr& view, CardDisplayType type, float delay) override;
    void DrawCell(const ViewPtr& view) override;
    CountDown DrawMove(const ViewPtr& view, Cell target, float seconds, MoveEase ease) override;
    CountDown DrawSlideIn(const ViewPtr& view, Cell from) override;
    CountDown DrawReplace(const ViewPtr& view, const CardPtr& newCard, engine::Color edge, bool sound) override;
    CountDown DrawBurning(const ViewPtr& view, float seconds, engine::Color edge) override;
    void DrawTemperature(TemperatureEffect effect) override;
    void DrawCleared() override;

  private:
    void Listen();
    void RefreshAllDecorations();
    // A token that ends with the other, but not after the run.
    CountDown InRun(const CountDown& token) const;

    engine::Ref<engine::Object> cardLayer;
    Decorations decorations;
    engine::Ref<engine::Object> madness;
    SoundNode voice, madnessSound;
    Lifetime life;
};

}  // namespace duskvale
