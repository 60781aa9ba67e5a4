#pragma once
#include <array>
#include <cstddef>

#include "game/framework/base/Callback.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The store that the role has entered: what it offers, and what the player makes of that. A panel only shows it. The
// run's log notes all choices, and the offers too: they depend on luck that no seed tells, and on the server's prices.
class RunStore {
  public:
    // In coins of the run.
    static constexpr int price = 20;

    // A card or a memory fragment; neither when there is nothing, or no longer.
    struct Offer {
        NormalCardPtr card;
        int partId = 0;
        bool IsEmpty() const { return !card && partId == 0; }
    };

    // Enters it. Its offers are out.
    RunStore();

    const std::array<Offer, 3>& Offers() const { return offers; }
    static bool CanPay();
    // False when the player cannot have it, whatever he pays; he is told why.
    bool MayTake(std::size_t place) const;
    // The same for his coins, or for an advertisement that he has watched.
    bool Buy(std::size_t place, bool isForAd = false);

    // New offers are paid in otherworld cards, to the server. Below 0 there are none to be had.
    int RefreshCost() const { return refreshCost; }
    bool CanPayRefresh() const { return OtherworldCards() >= refreshCost; }
    static int OtherworldCards();
    // Fills so far, as the server asks for them.
    int RefreshCount() const { return refreshCount; }
    // The server has answered, and names the next price.
    void RefreshResult(bool suc, int nextCost);

    // The player goes on with the run.
    void Leave();

    // Does what the running action's record tells, and leaves.
    void Replay();

  private:
    void Refresh();
    void Fill();
    int DrawPart(int luck) const;

    std::array<Offer, 3> offers;
    int refreshCost = -1;
    int refreshCount = 0;
    int buyCount = 0;
    Lifetime isOpen;
};

}  // namespace duskvale
