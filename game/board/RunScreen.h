#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "game/framework/time/CountDown.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/Fwd.h"
#include "game/rules/run/Effects.h"

namespace duskvale {

class UserGameInfoPanel;
struct JiYiPartCfg;

// What stands around the board on the screen of a run, as far as the board speaks to it: the hand, the roles' panels,
// stars, boxes and windows. The window of a run derives from it and puts itself into `Now` while it is open. Without
// one, nothing around the board is shown, and choices are made as without a picture.
class RunScreen {
  public:
    static inline RunScreen* Now = nullptr;

    virtual ~RunScreen() {
        if (Now == this) Now = nullptr;
    }

    // On the canvas: a place of the role's panel. None: it has no panel.
    virtual std::optional<engine::Vec2> PlaceOf(const RoleCard& /*role*/, Spot::Part /*part*/) const { return {}; }
    virtual std::optional<engine::Vec2> PlaceOfGoals() const { return {}; }
    // Where a card of the hand lies.
    virtual std::optional<engine::Vec2> PlaceOf(const CardView& /*handView*/) const { return {}; }

    // The hand has changed; see BoardPresence::HandViews.
    virtual void DrawHand() {}
    // A card of the hand looks different now.
    virtual void RefreshHandCard(const CardPtr& /*card*/) {}
    // A card comes from that place. One that the hand refuses burns.
    virtual void DrawHandCard(const RolePtr& /*role*/, const NormalCardPtr& /*card*/, engine::Vec2 /*from*/,
                              bool /*accepted*/) {}
    virtual void DrawHandCardGone(const RolePtr& /*role*/, const NormalCardPtr& /*card*/) {}

    // Both open a window. False, or none: there is no such window.
    virtual bool ChooseHandCards() { return false; }
    virtual std::optional<CountDown> ChooseBuff() { return {}; }

    // Panels that cards open. End when the player closes them.
    virtual CountDown OpenStore(int /*storeId*/) { return {}; }
    virtual CountDown OpenQuiz(const NormalCardPtr& /*card*/, const CardPtr& /*user*/) { return {}; }

    virtual void ShowStepStars(int /*reached*/) {}
    // Rewards fly to the reward box, from the star of that number or from a place on the canvas.
    virtual void PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, int /*star*/) {}
    virtual void PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, engine::Vec2 /*from*/) {}
    virtual void ShowBuffEnergy(int /*now*/, int /*max*/) {}
    virtual void FlashHpBar(const RoleCard& /*role*/) {}
    virtual void ShowTip(const std::string& /*text*/) {}
    virtual void ShowFormula(const std::string& /*key*/, const std::string& /*text*/) {}
    // The first time that the player sees a tag.
    virtual void ShowNewTag(const BaseTag& /*tag*/) {}
    // The local role's tags or weapon have changed, and with them how far it sees.
    virtual void SetDarkness() {}
    // In darkness: how many cells far the local role sees.
    virtual std::optional<int> Sight() const { return {}; }

    // The player's own panel, and the opponent's in a match.
    virtual UserGameInfoPanel* Foot() { return nullptr; }
    virtual UserGameInfoPanel* Competitor() { return nullptr; }

    // A press is none of the board: a card of the hand is held, the store is open, or nothing may be touched.
    virtual bool HoldsTouch() const { return false; }
    // A boss speaks when it is first seen.
    virtual CountDown BossTalk(const MonsterPtr& /*boss*/) { return {}; }
    // A store stands on the board: something that a guide may point at.
    virtual void ShowStore(const ViewPtr& /*view*/) {}
    // A memory fragment that has no cell of its own; none takes it away.
    virtual void SetPart(const JiYiPartCfg* /*part*/) {}
};

}  // namespace duskvale
