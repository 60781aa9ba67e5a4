#pragma once
#include "game/rules/Fwd.h"

namespace duskvale {

// What the board shows in one place, as far as rules may ask. The board's own views derive from it and add the picture.
// There is one for each cell, and one for each role, which follows its role. A card that is played from the hand gets
// one that stands nowhere.
class CardView {
  public:
    virtual ~CardView() = default;

    bool IsRoleView() const { return isRoleView; }
    bool HasCell() const { return gridPos != Cell{}; }

    // The card that the view shows, or would show. Changed only by BoardViews::SetData.
    CardPtr c;
    bool isShow = false;
    Cell gridPos;
    bool isRoleView = false;

  private:
    friend class BoardViews;
    // The card that has been told that this view shows it.
    CardPtr told;
};

}  // namespace duskvale
