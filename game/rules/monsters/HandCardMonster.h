#pragma once
#include "game/rules/monsters/BaseMonster.h"

namespace duskvale {

// The role that kills it may find a card.
class HandCardMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

}  // namespace duskvale
