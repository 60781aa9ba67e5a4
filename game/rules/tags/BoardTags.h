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

// Lets its card go to the hand of the role that steps onto it.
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

// Rally: raises the monsters next to its card for as long as they stand there. Renewed after every action.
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
    // Raises those that have come, and takes back from those that have gone. Who stays is left alone: a wounded monster
    // would not survive losing the boost even for a moment.
    void Raise(std::vector<int> now);

    int addVal = 2;
    // The monsters that it raises now, by data id.
    std::vector<int> boosted;
};

}  // namespace duskvale
