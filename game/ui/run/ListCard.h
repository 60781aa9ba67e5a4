#pragma once
#include <functional>
#include <memory>

#include "engine/draw/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

class SceneBaseCard;

// A card in a list of the interface, with its name below: cards to keep, cards that were unlocked, cards for sale. Runs
// do not notice that it is shown. Its object is an instance of the template "cardView".
class ListCard : public engine::Component, public engine::TouchTarget {
  public:
    // None when the template is missing.
    static ListCard* Create(const CardPtr& card, engine::Object& parent);
    void Back();
    // Of a panel that shows so many of them, in up to three rows before it must be scrolled.
    static float PanelHeight(std::size_t cards);

    // Unseen until it is shown.
    void SetData(const CardPtr& card);
    const CardPtr& card() const { return card_; }
    bool isShow() const { return isShow_; }
    void Show(CardDisplayType type, float delay = 0);
    void Hide();
    CountDown Burning(float seconds);

    std::function<void(ListCard&)> clickCall;

    void Describe(engine::Fields& fields) override;
    void OnDestroy() override;
    void OnPointerClick(const engine::Pointer& pointer) override;

  private:
    engine::Ref<engine::Object> face;
    engine::Ref<engine::Text> title;
    CardPtr card_;
    std::shared_ptr<SceneBaseCard> picture;
    bool isShow_ = false;
};

}  // namespace duskvale
