#pragma once
#include "game/rules/run/GameLogic.h"

namespace duskvale {

// A giant does not let itself be stepped onto: it throws the role back.
class JuWuTagFilter : public ICardEatFilter {
  public:
    // Stays for good, and looks for a giant at each step.
    static void AddFilter();
    int Order() const override { return -100; }
    bool DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) override;
};

// A card with the hand-card affix goes to the hand of the role that steps onto it, and is not used at once, if the hand
// has room.
class ShouPaiTagFilter : public ICardEatFilter {
  public:
    static void AddFilter();
    int Order() const override { return -1; }
    bool DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) override;
};

// A rune may take the card to the hand. It then has no effect on the board.
class EatCardFuWenFilter : public ICardEatFilter {
  public:
    static void AddFilter();
    int Order() const override { return 0; }
    bool DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) override;
};

// Cards that eat into the armour of the role that steps onto them. Never refuses.
class ArmorTagFilter : public ICardEatFilter {
  public:
    static void AddFilter();
    int Order() const override { return 1; }
    bool DoFilter(const CardPtr& triggerCard, const CardPtr& targetCard) override;
};

// Darts that a ninja has thrown may come back to the hand. Never refuses.
class Ninja2Filter : public ICardEffectFilter {
  public:
    static void AddFilter();
    int Order() const override { return 100; }
    bool DoFilter(const NormalCardPtr& card, const ViewPtr& view, const CardPtr& user) override;
};

}  // namespace duskvale
