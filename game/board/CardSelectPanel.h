#pragma once
#include <map>
#include <memory>

#include "game/board/SceneCardSelect.h"
#include "game/framework/base/Callback.h"

namespace duskvale {

class CanSelectCardBox;
class UIButton;

// The player's choice on a board in a window: over each candidate lies a box with a copy of its card, to be tapped.
// Where places are chosen, a button ends the choice before there are enough.
class CardSelectPanel : public SceneCardSelect {
  public:
    // The veil carries the button.
    CardSelectPanel(engine::Object& cardLayer, engine::Object& veil);
    ~CardSelectPanel() override;

    Pick Start(const std::vector<ViewPtr>& candidates, int count, int iconType, bool places) override;

  protected:
    void Mark(const ViewPtr& view, bool isPicked) override;
    void Unmark(const ViewPtr& view) override;

  private:
    void ClickConfirm();

    engine::Ref<engine::Object> cardLayer;
    engine::Ref<UIButton> confirmButton;
    std::map<ViewPtr, std::unique_ptr<CanSelectCardBox>> boxes;
    // The running choice: the answer to the button's question may come after its end.
    Lifetime choice;
};

}  // namespace duskvale
