#pragma once
#include "game/rules/tags/BaseTag.h"

// Tags that take control away from a card.
namespace duskvale {

// Madness: the role moves by itself for some turns. In a match it costs a share of the maximum HP once instead.
class CrazyTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int /*tagTurnCount*/, const std::vector<int>& /*initParam*/) override { return {}; }
    void Purify(bool all) override;
    void Init(const std::vector<int>& initParam) override;
    CountDown OnAdd() override;
    CountDown OnDie(const ValChangeInfo& source) override;
    CountDown TurnAdd(int val) override;
    void LoadSuc() override;
    ColorTexts GetRemark_ZH_CN() const override;

  private:
    void TakeHold();
    void Strike();
    void CleanUp() const;

    int pvpHurtVal = 0;
};

// Corrosion: each dose may tip its carrier into madness, the more easily the more doses there were.
class CorrodeTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    void Purify(bool all) override;
    CountDown OnAdd() override;
    ColorTexts GetRemark_ZH_CN() const override;

    // Draws whether this dose brings madness; not for a carrier that is mad already.
    bool CheckCrazy();
    int GetLevel() const { return level; }
    void AddLevel(int n) { level += n; }
    void ReduceLevel(int n);
    float GetRateVal() const { return RateOfLevel(level); }
    static float RateOfLevel(int level);

  private:
    static constexpr int crazyTurn = 5;
    static constexpr int pvpHurtRateVal = 30;

    int level = 0;
};

// Stun: whoever asks a card to act looks for it.
class XuanYunTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    TagType GetTagType() const override { return TagType::Nerf; }
    int ShowVal() const override { return 0; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    ColorTexts GetRemark_ZH_CN() const override;
};

}  // namespace duskvale
