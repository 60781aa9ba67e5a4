#pragma once
#include "game/rules/tags/BaseTag.h"

// Affixes that change what the cards around them, or a step onto them, do.
namespace duskvale {

// Sends a role that steps onto its card back, and hurts it.
class GiantTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    // What the role takes when it is thrown back.
    static constexpr int backHurt = 10;

    int ShowVal() const override { return -backHurt; }
    CountDown Append(int /*tagTurnCount*/, const std::vector<int>& /*initParam*/) override { return {}; }
    void Init(const std::vector<int>& initParam) override;
    CountDown OnTurnOver() override { return {}; }
    void LoadSuc() override { Init({}); }
    ColorTexts GetRemark_ZH_CN() const override;
};

// While a giant stands, steps onto the other cards are sent back too.
class HandCardTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int /*tagTurnCount*/, const std::vector<int>& /*initParam*/) override { return {}; }
    void Init(const std::vector<int>& initParam) override;
    CountDown OnTurnOver() override { return {}; }
    void LoadSuc() override { Init({}); }
    ColorTexts GetRemark_ZH_CN() const override;
};

// Rally: raises the monsters next to its card for as long as they stand there. Renewed with every change of the board.
class GuWuTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return addVal; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown OnAdd() override;
    CountDown OnDie(const ValChangeInfo& source) override;
    void OnRemoved() override { Leave(); }
    void LoadSuc() override { OnAdd(); }
    ColorTexts GetRemark_ZH_CN() const override;

    void RefreshVal();

  private:
    // Takes all boosts back and ends the rally.
    void Leave();
    void Boost(const CardPtr& card, int val) const;

    int addVal = 2;
    // The monsters that it raises now, by data id.
    std::vector<int> boosted;
};

}  // namespace duskvale
