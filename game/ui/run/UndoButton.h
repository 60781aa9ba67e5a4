#pragma once
#include "game/framework/widget/UIButton.h"
#include "game/rules/run/BaseMapData.h"

namespace duskvale {

// Takes the player's last step back. While that cannot be, it is pale, and a tap says why.
class UndoButton : public UIButton {
  public:
    void OnFrame(float seconds) override;

  private:
    BaseMapData::Undo shown = BaseMapData::Undo::Possible;
};

}  // namespace duskvale
