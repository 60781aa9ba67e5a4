#pragma once
#include "game/rules/tags/BaseTag.h"

// Buffs that are built around the hand and the dart card.
namespace duskvale {

// Every turn a boomerang flies at a random monster for each card in the hand.
class Ninja1Tag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

  private:
    int hurt = 1;
};

// A chance in percent, to which its subclass gives a meaning.
class ChanceTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    void Init(const std::vector<int>& initParam) override { rate = initParam.empty() ? 15 : initParam[0]; }
    // From 0 to 1.
    float GetRateVal() const;

  protected:
    int rate = 1;
};

// A used dart may come back to the hand; the rule book asks for the chance.
class Ninja2Tag : public ChanceTag {
  public:
    using ChanceTag::ChanceTag;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    ColorTexts GetRemark_ZH_CN() const override;
};

// Every turn there may be a new dart.
class Ninja3Tag : public ChanceTag {
  public:
    using ChanceTag::ChanceTag;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;
};

}  // namespace duskvale
