#pragma once
#include <memory>
#include <vector>

#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

struct GameStartResult;

// Asked before a card takes effect. It may act itself, and may refuse.
class IFilter {
  public:
    virtual ~IFilter() = default;
    // Lower ones are asked first.
    virtual int Order() const = 0;
    // A temporary filter that is no longer valid leaves for good.
    virtual bool IsValid() const { return true; }
};

// A role steps onto a card.
class ICardEatFilter : public IFilter {
  public:
    // False refuses; the filter has then sent the role back, or the card to the hand.
    virtual bool DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) = 0;
};

// A card is used. `view` is its own; for a hand card it stands on no cell.
class ICardEffectFilter : public IFilter {
  public:
    virtual bool DoFilter(const NormalCardPtr& card, const ViewPtr& view, const CardPtr& user) = 0;
};

// A chain of filters: permanent ones, and temporary ones for as long as they are valid.
template <class Filter>
class FilterManager {
  public:
    using FilterPtr = std::shared_ptr<Filter>;
    using Chain = std::shared_ptr<const std::vector<FilterPtr>>;

    // Both ignore a filter that is there already.
    void AddRegular(const FilterPtr& filter) { Add(regular, filter); }
    void AddTemporary(const FilterPtr& filter) { Add(temporary, filter); }
    // Rebuilds the chain before its next use.
    void Enable() { needUpdate = true; }
    // The valid filters in their order. A filter may add others while the chain is walked: it stays as it is.
    Chain AllFilter();

  private:
    void Add(std::vector<FilterPtr>& list, const FilterPtr& filter);

    std::vector<FilterPtr> temporary;
    std::vector<FilterPtr> regular;
    Chain _allFilter = std::make_shared<std::vector<FilterPtr>>();
    bool needUpdate = false;
};

extern template class FilterManager<ICardEatFilter>;
extern template class FilterManager<ICardEffectFilter>;

// The rule book: how a run starts, and what happens when a role steps onto a card or uses one.
class GameLogic {
  public:
    static FilterManager<ICardEatFilter> cardEatFilters;
    static FilterManager<ICardEffectFilter> cardEffectFilters;

    // Once, when the game begins: the filters that always hold.
    static void Init();
    // The window of a run opens.
    static void SetGameFilter();
    // Starts the run in the mode that the record names.
    static void StartNewGame(const GameStartResult& startInfo);

    struct Eat {
        // False when a filter has refused: the card stays, or has gone to the hand.
        bool suc = true;
        // Ends when the effects have.
        CountDown cd;
    };
    static Eat DoCardEat(const RolePtr& roleCard, const CardPtr& targetCard, Cell fromGrid);
    static CountDown DoCardEffect(const NormalCardPtr& card, const ViewPtr& view, const CardPtr& user);
    static CountDown DoHandCardEffect(const NormalCardPtr& card, const CardPtr& user);
};

}  // namespace duskvale
