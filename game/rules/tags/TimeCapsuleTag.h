#pragma once
#include <optional>

#include "game/rules/run/BackData.h"
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

// Remembers the player's role, and brings it back when its turns run out.
class TimeCapsuleTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    void Purify(bool /*all*/) override { RemoveSelf(); }
    CountDown OnAdd() override;
    CountDown TurnAdd(int val) override;
    ColorTexts GetRemark_ZH_CN() const override;
    void OwnMembers(engine::JsonMembers& json) override;

  private:
    RolePtr Remembered() const;
    void ShowClock() const;

    // None until the role was remembered.
    std::optional<BackData> backData;
};

}  // namespace duskvale
