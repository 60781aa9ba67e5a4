#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/framework/time/CountDown.h"
#include "game/rules/border/CardView.h"
#include "game/rules/border/Effects.h"
#include "game/rules/run/PlayerAction.h"

namespace duskvale {

class Picture;
enum class CardType;
enum class TemperatureEffect;

// Keeps the board from taking gestures, redraws and replays. Released when the last copy is gone, so that no path can
// forget it; a hold of an ended run no longer counts.
class MovieHold {
  public:
    void Release() { hold.reset(); }

  private:
    friend class BoardViews;
    std::shared_ptr<void> hold;
};

// What the player has chosen among views.
struct Pick {
    // Hands them to `step`. A step that held the choice itself would keep one that is never made alive for good.
    template <class F>
    CountDown End(F step) const {
        return cd.End([views = views, step = std::move(step)]() mutable { return step(*views); });
    }

    // To be read when `cd` has ended.
    std::shared_ptr<std::vector<ViewPtr>> views = std::make_shared<std::vector<ViewPtr>>();
    CountDown cd;
};

// Which view shows which card, on the board and in the hand, with a picture or without. Each step changes this at once;
// its token ends when the Picture has drawn it.
//
// Views follow the run model with a delay: while cards move, come or go, a view still shows what has left, or nothing.
// Ask the run model who stands where, who lives and what may be done. Ask views only where an effect is to play, and
// for what the player sees and may choose from; between steps, when IsUpToDate(), both say the same.
class BoardViews {
  public:
    BoardViews();
    BoardViews(const BoardViews&) = delete;

    // Begins anew with that picture, or with none.
    void Use(Picture* picture);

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
    // Shows a move or a strike as after a swipe, then does it.
    void AutoMove(const PlayerAction& action, By by);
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
    // Heat or cold over the whole board, until it changes again.
    void SetTemperature(TemperatureEffect effect);
    TemperatureEffect Temperature() const { return temperature; }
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

    // ---- The player's choice -------------------------------------------------------------------------------------

    // Lets the user's player choose among candidates, unless the record of his action tells what he has chosen.
    Pick GetTargets(const RolePtr& user, const std::vector<ViewPtr>& candidates, int count, int iconType);
    Pick GetTargets(const RolePtr& user, const std::vector<CardPtr>& candidates, int count, int iconType);
    // The same for places, where an empty cell is a candidate too.
    Pick GetTargets(const RolePtr& user, const std::vector<Cell>& candidates, int count, int iconType);
    // Chooses instead of the player. Without a picture and without this, the first candidates are taken.
    std::function<std::vector<ViewPtr>(const std::vector<ViewPtr>&, int count)> chooser;

    // ---- Time ----------------------------------------------------------------------------------------------------

    MovieHold HoldMovie();
    bool MoviePlaying() const { return *movies > 0; }
    // Whether the views show the run model as it is now.
    bool IsUpToDate() const;

  private:
    void CreateViews();
    Pick Ask(const RolePtr& user, const std::vector<ViewPtr>& candidates, int count, int iconType, bool places);
    Pick Choose(const RolePtr& user, std::vector<ViewPtr> candidates, int count, int iconType, bool places);
    CountDown PlaceRoles();
    void Tell(const ViewPtr& view);
    CountDown AddAnimation(const std::vector<CardPtr>& cards, CardDisplayType type, int delayMs);

    std::array<ViewPtr, 16> cellViews;
    std::vector<ViewPtr> roleViews;
    std::vector<ViewPtr> handViews;
    // The version of the run model that the views show.
    int dataVersion = -1;
    TemperatureEffect temperature{};
    // Holds that are still kept. Each run counts its own, so that what one leaves behind cannot touch the next.
    std::shared_ptr<int> movies = std::make_shared<int>(0);
};

// Short, because nearly every rule speaks to the board.
BoardViews& Board();

}  // namespace duskvale
