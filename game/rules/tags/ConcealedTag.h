#pragma once
#include "game/rules/tags/BaseTag.h"

namespace duskvale {

// Carries data that the player does not see.
class ConcealedTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    bool ShowDetail() const override { return false; }
    bool CanPurify() const override { return false; }
    int ShowVal() const override { return 0; }
};

// Something that the card carries.
class CarryingThingTag : public ConcealedTag {
  public:
    using ConcealedTag::ConcealedTag;
    void Init(const std::vector<int>& initParam) override;
    // A card carries one thing: giving it a second is a mistake of the tables, and throws.
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    ColorTexts GetRemark_ZH_CN() const override;

    int type = 0;
    int id = 0;
    int count = 0;
};

}  // namespace duskvale
