#pragma once
#include <map>

namespace duskvale {

// What a rune may add besides its effect.
enum class FuWenProperty { Hp1 = 1, Def1 = 2, HandCard = 3, Hp2 = 4, Def2 = 5 };

// What the runes that a role wears add to its numbers. The server reckons it for a run, the game to show it.
class RuneBonus {
  public:
    // `val` is what the kind is worth at the rune's quality.
    void Add(int kind, int val);
    void Add(FuWenProperty property, int amount) { sums[property] += amount; }

    // The shares count from the role's own number.
    int MaxHp(int own) const { return Of(FuWenProperty::Hp1) + own * Of(FuWenProperty::Hp2) / 100; }
    int Armor(int own) const { return Of(FuWenProperty::Def1) + own * Of(FuWenProperty::Def2) / 100; }
    int HandCards() const { return Of(FuWenProperty::HandCard); }

  private:
    int Of(FuWenProperty property) const;
    std::map<FuWenProperty, int> sums;
};

}  // namespace duskvale
