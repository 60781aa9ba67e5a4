#pragma once
#include <cstdint>
#include <functional>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"

namespace duskvale {

class PvpRoleCardView;
class PvpTierView;
class UIButton;
struct GameStartResult;

// Lies over the lobby of matches while an opponent is looked for, and counts the seconds.
class PvpMatchingPanel : public engine::Component {
  public:
    void Open();
    void Close();
    bool isOpen() const { return isSearching; }

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    // Only then it has its button and its flames.
    void SetGrown(bool isGrown);
    void ShowTime();

    engine::Ref<engine::Image> matchingPanelBg;
    engine::Ref<engine::Text> matchingText;
    engine::Ref<engine::Object> matchingEffectBox;
    engine::Ref<PvpTierView> tier;
    engine::Ref<UIButton> btnMatchCancel;
    std::int64_t _matchStart = 0;
    bool isSearching = false;
};

// An opponent is found: both players step forward, and a VS strikes between them.
class PvpMatchSuccessPanel : public engine::Component {
  public:
    // Leads into the match, unless the start names other than two players.
    void Open(const GameStartResult& start);
    void Hide();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    void OnDestroy() override;

  private:
    void StepIn(PvpRoleCardView& role, engine::Vec2 place, float from);
    void Strike(engine::Image& letter, float scale, float delay, std::function<void()> landed);
    void Begin(const GameStartResult& start);
    // They leave this panel for the board, and are back for the next match.
    void TakeOut(PvpRoleCardView& role);
    void TakeBack(PvpRoleCardView& role);

    engine::Ref<engine::Image> matchSuccessPanelBg, effectVImage, effectSImage;
    engine::Ref<engine::Object> effectVSBox, effectVSParticle;
    engine::Ref<PvpRoleCardView> roleCardMe, roleCardOpponent;
    // As designed.
    engine::Vec2 roleMePosition, roleOpponentPosition;
    float effectVScale = 1, effectSScale = 1;
};

}  // namespace duskvale
