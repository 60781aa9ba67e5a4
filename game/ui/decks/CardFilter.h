#pragma once
#include <functional>
#include <vector>

#include "engine/scene/Component.h"

namespace duskvale {

class UIButton;

// Chooses a kind of card: the first button stands for all, and a second tap on another one goes back to it.
class CardFilter : public engine::Component {
  public:
    static constexpr int All = -1;
    std::function<void(int)> onSelect;

    int Selected() const { return selected; }
    void Reset() { Select(All); }
    void OnLoaded() override;

  private:
    void Select(int kind);

    std::vector<UIButton*> buttons;  // live as long as this
    int selected = All;
};

}  // namespace duskvale
