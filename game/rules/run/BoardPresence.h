#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/data/config/AttributeValues.h"
#include "game/data/config/Enums.h"
#include "game/framework/time/CountDown.h"
#include "game/framework/time/FM.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/cards/BaseData.h"
#include "game/rules/run/CardView.h"
#include "game/rules/run/Effects.h"

namespace duskvale {

enum class TemperatureEffect;

// The border between the rules and the picture: whatever a rule asks of the board's views, or tells the player, goes
// through here.
//
// The base is a whole board without a picture: it knows which view shows which card, and every effect ends at once.
// Simulated runs, tests and a match that is being caught up use it as it is. The board scene derives from it, overrides
// the virtual steps and adds only what is seen and heard: nothing there may decide play.
class BoardPresence {
  public:
    BoardPresence();
    virtual ~BoardPresence();

    // The board in use; a board without a picture until the scene puts itself here, and again after Use(nullptr).
    static BoardPresence& Now();
    static void Use(BoardPresence* presence);

    // ---- Views: what rules may ask -------------------------------------------------------------------------------

    // A role's own view; the view that shows the card; else the view of its cell. None off the board.
    ViewPtr GetCardView(const CardPtr& card) const;
    // The view of a role that stands there, else the cell's.
    ViewPtr GetCardView(Cell cell) const;
    // The cell's own view, whoever stands there. None outside the board.
    ViewPtr GetCellView(Cell cell) const;
    ViewPtr GetRoleCardView(const RolePtr& role) const;
    // Shown cell views with a living card, row by row.
    std::vector<ViewPtr> GetCards(const std::function<bool(const CardView&)>& filter = nullptr) const;
    std::vector<ViewPtr> GetCardsByType(CardType type) const;
    // Shown views next to the card's cell: up, down, left, right.
    std::vector<ViewPtr> GetAroundCards(const CardPtr& card) const;
    const std::vector<ViewPtr>& RoleViews() const { return roleViews; }
    // A view that stands on no cell: for a card played from the hand, or one that is only passing.
    ViewPtr GetSpareView(const CardPtr& card);

    // ---- Views: what rules may change ----------------------------------------------------------------------------

    void SetData(const ViewPtr& view, const CardPtr& card);
    CountDown Show(const ViewPtr& view, CardDisplayType type = CardDisplayType::None, float delay = 0);
    CountDown Hide(const ViewPtr& view, CardDisplayType type = CardDisplayType::None, float delay = 0);
    // Brings the views in line with the run model, when its version has changed or by force.
    CountDown Refresh(CardDisplayType hide, CardDisplayType show, int delayMs = 0, bool force = false);
    CountDown Refresh(int delayMs = 0, bool force = false);
    // One view for each role of the run.
    void ResetRolesView();
    // Puts role views on their roles' cells; after a rollback also on the roles that have come back.
    void RefreshRole(const ViewPtr& view);
    void RefreshRole();
    // Slides a view to a cell. With `handOver` that cell's view takes the card, and the moving one returns home hidden.
    CountDown CardMove(const ViewPtr& view, Cell target, bool handOver, MoveEase ease);
    // The view has reached the cell: the cell shows its card from now on.
    void HandOver(const ViewPtr& view, Cell target);
    // A cell's view comes sliding from another cell, whose card it has taken over.
    CountDown SlideIn(const ViewPtr& view, Cell from);
    // Cards have changed places: each flies to its new cell, whose view takes it.
    CountDown DoCardJumps();
    // A filter has refused the step: the role goes back to its last cell, and the card stays in its own.
    void CardBack(const RolePtr& role, const CardPtr& target);
    // The view dissolves into another card, or burns away and hides.
    CountDown DoReplaceEffect(const ViewPtr& view, const CardPtr& newCard, engine::Color edge = DissolveEdge,
                              bool sound = true);
    CountDown Burning(const ViewPtr& view, float seconds, engine::Color edge = DissolveEdge);
    // Steps are undone: the cards that were shown do not learn of their end, since copies go on in their places or they
    // have never been.
    void ForgetCards();
    // Hides everything, at the end of a run.
    void Clear();

    // ---- The hand ------------------------------------------------------------------------------------------------

    // One view for each card in the local player's hand, in its order. None of them stands on the board.
    const std::vector<ViewPtr>& HandViews() const { return handViews; }
    // None for a card that is not in the local player's hand.
    ViewPtr GetHandView(const CardPtr& card) const;
    // Brings them in line with the hand.
    void RefreshHand();

    // A card comes to a role's hand from a place on the board. One that the hand refuses burns.
    CountDown AddHandCard(const RolePtr& role, const NormalCardPtr& card, const Spot& from);
    void RemoveHandCard(const RolePtr& role, const NormalCardPtr& card);

    // ---- The player's choice -------------------------------------------------------------------------------------

    struct Pick {
        // To be read when `cd` has ended.
        std::shared_ptr<std::vector<ViewPtr>> views = std::make_shared<std::vector<ViewPtr>>();
        CountDown cd;
    };
    // Lets the user's player choose among candidates. In a match the other player has chosen already.
    Pick GetTargets(const RolePtr& user, const std::vector<ViewPtr>& candidates, int count, int iconType);
    Pick GetTargets(const RolePtr& user, const std::vector<CardPtr>& candidates, int count, int iconType);
    // The same for places, where an empty cell is a candidate too.
    Pick GetTargets(const RolePtr& user, const std::vector<Cell>& candidates, int count, int iconType);
    // Chooses without a picture; by default the first candidates.
    std::function<std::vector<ViewPtr>(const std::vector<ViewPtr>&, int count)> chooser;

    // ---- Steps of the run ----------------------------------------------------------------------------------------

    // Moves a role as after a swipe. Without a picture the move is carried out within the call.
    virtual void AutoMove(const RolePtr& role, MoveDir dir);
    // A level has ended with too many cards in the hand: the player takes some of LevelMapData::tempHc back into it,
    // then LevelMapData::EndDiscard goes on. Without a picture the first ones are kept.
    virtual void ChooseHandCards();
    // The player takes one of EndlessBuffLogic's offers. Without a picture that is the first.
    virtual CountDown ChooseBuff();
    // Panels that cards open; the turn waits until the player closes them. Without a picture nobody comes to do so.
    virtual CountDown OpenStore(int /*storeId*/) { return {}; }
    virtual CountDown OpenQuiz(const NormalCardPtr& /*card*/, const CardPtr& /*user*/) { return {}; }
    virtual CountDown PlayBossExit(const MonsterPtr& /*boss*/) { return {}; }
    // Step stars of an endless run: the bar, and a star that has just been reached.
    virtual void ShowStepStars(int /*reached*/) {}
    // Rewards fly to the reward box; from the star of that number, or from a place on the board.
    virtual void PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, int /*star*/) {}
    virtual void PlayRewards(const std::vector<RewardItemVo>& /*rewards*/, const Spot& /*from*/) {}
    virtual void ShowBuffEnergy(int /*now*/, int /*max*/) {}

    // ---- Time ----------------------------------------------------------------------------------------------------

    // Keeps the board from taking gestures, redraws and replays. Released when the last copy is gone, so that no path
    // can forget it; a hold of an ended run no longer counts.
    class MovieHold {
      public:
        void Release();

      private:
        friend class BoardPresence;
        std::shared_ptr<void> hold;
    };
    MovieHold HoldMovie();
    bool MoviePlaying() const { return *movies > 0; }
    // Whether the views show the run model as it is now.
    bool IsUpToDate() const;

    // Ends after that time; never, if the run has ended meanwhile.
    virtual CountDown Wait(float /*seconds*/) { return {}; }

    // ---- What the player sees and hears --------------------------------------------------------------------------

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

    // Particles are named by their templates ("particlePurify"). Ends with the particles.
    virtual CountDown PlayParticle(const char* /*name*/, const Spot& /*at*/, float /*seconds*/ = 2,
                                   int /*layer*/ = 19) {
        return {};
    }
    virtual CountDown PlayTail(const char* /*name*/, const Spot& /*from*/, const Spot& /*to*/, float /*seconds*/) {
        return {};
    }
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
    // A message over everything.
    virtual void ShowTip(const std::string& /*text*/) {}
    // Crystals have been combined: what comes of them.
    virtual void ShowFormula(const std::string& /*key*/, const std::string& /*text*/) {}
    virtual void ShowMadness(Madness /*look*/) {}

    virtual void Shake(const ViewPtr& /*view*/) {}
    virtual void Bounce(const ViewPtr& /*view*/) {}
    virtual void ShakeScreen(float /*seconds*/, float /*strength*/) {}
    virtual void SetTemperature(TemperatureEffect /*effect*/) {}
    // The card's Decorations have changed. Showing, hiding and moving a card updates them anyway.
    virtual void RefreshDecorations(const CardPtr& /*card*/) {}
    virtual void UpdateTagIcon(const ViewPtr& /*view*/, bool /*animate*/) {}
    virtual void RefreshTagTurn() {}
    // The value of the view's card has changed without a value change.
    virtual void RefreshValue(const ViewPtr& /*view*/, bool /*animate*/) {}
    virtual void SetFreezeEffect(const ViewPtr& /*view*/) {}
    virtual void RefreshCrystal(const ViewPtr& /*view*/) {}
    virtual void FlashHpBar(const RoleCard& /*role*/) {}

  protected:
    // The local player's choice. `places` tells that cells are chosen and not cards. In a match whoever overrides this
    // reports the chosen cells, see PvpMapData::ResetLastCardSelectPos.
    virtual Pick Choose(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places);

    // The pictures of the changes above. The data has changed already; the change ends when the picture does.
    virtual ViewPtr NewView(bool /*forRole*/) { return std::make_shared<CardView>(); }
    virtual void DrawData(const ViewPtr& /*view*/) {}
    virtual CountDown DrawShow(const ViewPtr& /*view*/, CardDisplayType /*type*/, float /*delay*/) { return {}; }
    virtual CountDown DrawHide(const ViewPtr& /*view*/, CardDisplayType /*type*/, float /*delay*/) { return {}; }
    virtual void DrawCell(const ViewPtr& /*view*/) {}
    virtual CountDown DrawMove(const ViewPtr& /*view*/, Cell /*target*/, float /*seconds*/, MoveEase /*ease*/) {
        return {};
    }
    virtual CountDown DrawSlideIn(const ViewPtr& /*view*/, Cell /*from*/) { return {}; }
    virtual CountDown DrawReplace(const ViewPtr& /*view*/, const CardPtr& /*newCard*/, engine::Color /*edge*/,
                                  bool /*sound*/) {
        return {};
    }
    virtual CountDown DrawBurning(const ViewPtr& /*view*/, float /*seconds*/, engine::Color /*edge*/) { return {}; }
    virtual void DrawHand() {}
    virtual void DrawHandCard(const RolePtr& /*role*/, const NormalCardPtr& /*card*/, const Spot& /*from*/,
                              bool /*accepted*/) {}
    virtual void DrawHandCardGone(const RolePtr& /*role*/, const NormalCardPtr& /*card*/) {}
    // A run begins or has ended: nothing of the last one goes on.
    virtual void DrawCleared() {}

  private:
    void CreateViews();
    std::optional<Pick> Replayed(const RolePtr& user) const;
    CountDown PlaceRoles();
    void Tell(const ViewPtr& view);
    // Effects are left out while a match is caught up.
    static CardDisplayType Look(CardDisplayType type);
    CountDown AddAnimation(const std::vector<CardPtr>& cards, CardDisplayType type, int delayMs);

    std::array<ViewPtr, 16> cellViews;
    std::vector<ViewPtr> roleViews;
    std::vector<ViewPtr> handViews;
    // The version of the run model that the views show.
    int dataVersion = -1;
    // Holds that are still kept. Each run counts its own, so that what one leaves behind cannot touch the next.
    std::shared_ptr<int> movies = std::make_shared<int>(0);
};

// Short, because nearly every rule speaks to the board.
inline BoardPresence& Board() {
    return BoardPresence::Now();
}

}  // namespace duskvale
