#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

struct RewardItemVo;

// How a card of the hand shows that it is another now.
enum class HandChange { AtOnce, Roasted, Bounces };

// What stands around the board: the hand, the roles' panels, stars, boxes, and the windows that ask the player
// something. The window of a run derives from it. Without a window the base answers: nothing is shown, and every
// question has the simplest answer at once. So does a match that is being caught up.
//
// A new question to the player is a virtual function here and an override in the window that asks it. Rules ask with
// RunScreen::Now().OpenIt(...).
class RunScreen {
  public:
    virtual ~RunScreen();

    static RunScreen& Now();
    // The window that has opened, or none.
    static void Use(RunScreen* window);

    // ---- Questions to the player. Their tokens end with the answer; never, if the run has ended before. ------------

    // A level has ended with too many cards in the hand: the player takes some of LevelMapData::tempHc back into it,
    // then LevelMapData::EndDiscard goes on. By default the first ones are kept.
    virtual void ChooseHandCards();
    // One of EndlessBuffLogic's offers; by default the first.
    virtual CountDown ChooseBuff();
    // RunStore's offers. By default the player buys nothing.
    virtual CountDown OpenStore(int cardId);
    // A question of the Quiz. By default nobody knows the answer.
    virtual CountDown OpenQuiz(const NormalCardPtr& card, const CardPtr& user);
    // A boss speaks when it is first seen.
    virtual CountDown BossTalk(const MonsterPtr& /*boss*/) { return {}; }
    // The same for one that is beaten, and with it the level.
    virtual CountDown BossFarewell(const MonsterPtr& /*boss*/) { return {}; }

    // ---- News for the player ---------------------------------------------------------------------------------------

    // A message over everything.
    virtual void ShowTip(const std::string& /*text*/) {}
    // Crystals have been combined: what comes of them.
    virtual void ShowFormula(const std::string& /*key*/, const std::string& /*text*/) {}
    // A card shows its tags. One that the player has never seen is explained.
    virtual void TagShown(const BaseTag& /*tag*/) {}
    virtual void FlashHpBar(const RoleCard& /*role*/) {}
    virtual void ShowBuffEnergy(int /*now*/, int /*max*/) {}
    // Step stars of an endless run: the bar, and a star that has just been reached.
    virtual void ShowStepStars(int /*reached*/) {}
    // Rewards fly to the reward box; from the star of that number, or from a place on the board.
    virtual void PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, int /*star*/) {}
    virtual void PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, const Spot& /*from*/) {}
    // A rune has won otherworld cards for the player: one flies to him from that place.
    virtual void PlayCardsWon(const Spot& /*from*/) {}
    // A store stands on the board: something that a guide may point at.
    virtual void ShowStore(const ViewPtr& view);
    // The local role's tags or weapon have changed, and with them how far it sees.
    virtual void SetDarkness() {}

    // In a match: another player plays a card out of his hand. Ends when the player has seen it.
    virtual CountDown ShowPlayed(const RoleCard& /*role*/, const NormalCardPtr& /*card*/) { return {}; }

    // ---- The hand --------------------------------------------------------------------------------------------------

    // It has changed; see BoardViews::HandViews.
    virtual void DrawHand() {}
    // A card of the hand looks different now.
    virtual void RefreshHandCard(const CardPtr& /*card*/, HandChange /*change*/ = HandChange::AtOnce) {}
    // A card comes to the local player's hand. One that the hand refuses burns.
    virtual void DrawHandCard(const NormalCardPtr& /*card*/, const Spot& /*from*/, bool /*accepted*/) {}

    // ---- What the board's picture must know ------------------------------------------------------------------------

    // On the canvas: a place of the role's panel. None: it has no panel.
    virtual std::optional<engine::Vec2> PlaceOf(const RoleCard& /*role*/, Spot::Part /*part*/) const { return {}; }
    virtual std::optional<engine::Vec2> PlaceOfGoals() const { return {}; }
    // Where a card of the hand lies.
    virtual std::optional<engine::Vec2> PlaceOf(const CardView& /*handView*/) const { return {}; }
    // A press is none of the board: a card of the hand is held, the store is open, or nothing may be touched.
    virtual bool HoldsTouch() const { return false; }

  private:
    // The player is left without something that the window should show.
    void Missing(const char* feature) const;

    static RunScreen* used;
};

}  // namespace duskvale
