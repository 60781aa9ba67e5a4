#pragma once
#include "engine/draw/Image.h"
#include "game/framework/widget/UIButton.h"

namespace duskvale {

// One of a role's places for runes.
class FuWenBtn : public engine::Component {
  public:
    void SetLockState(bool isLock);
    // After that: an owned rune's item id; 0 leaves the place empty.
    void SetData(int runeItemId);
    bool IsLocked() const { return state; }
    int ItemId() const { return itemId; }
    UIButton& Button() const;

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Object> add, lockGO;
    engine::Ref<engine::Image> icon;
    bool state = false;
    int itemId = 0;
};

}  // namespace duskvale
