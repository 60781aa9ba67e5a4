#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "game/framework/sound/SoundManager.h"
#include "game/rules/Fwd.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

// What cards have on the board besides themselves: marks on cells, charges, belts to other cards.
class Decorations {
  public:
    // `layer` is where the board's cards lie.
    explicit Decorations(engine::Object& layer) : layer(layer) {}
    ~Decorations() { Clear(); }
    Decorations(const Decorations&) = delete;
    Decorations& operator=(const Decorations&) = delete;

    // Brings those of a card in line with `wanted`; what stays goes on undisturbed.
    void Show(const CardPtr& card, const std::vector<Decoration>& wanted);
    // The cards that have any.
    std::vector<CardPtr> Cards() const;
    void Clear();

  private:
    struct Shown {
        CardPtr card;
        Decoration what;
        engine::Ref<engine::Object> object;
        SoundNode sound;
    };
    void Add(const CardPtr& card, const Decoration& what);
    static void Remove(const Shown& old);

    engine::Ref<engine::Object> layer;
    std::vector<Shown> shown;
};

}  // namespace duskvale
