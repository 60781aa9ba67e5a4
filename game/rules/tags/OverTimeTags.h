#pragma once
#include "game/rules/tags/StackableTag.h"

// Tags that hurt or heal their owner every turn with the sum of their stacks.
namespace duskvale {

// What hurts shows its damage as a loss, and is purified with an effect.
class DamageOverTimeTag : public StackableTag {
  public:
    using StackableTag::StackableTag;
    int ShowVal() const override { return -GetVal(); }
    void Purify(bool /*all*/) override { PurifyWithEffect(); }
};

// Burning and frostbite drive each other out: the newcomer removes the older one and stays.
class BurningTag : public DamageOverTimeTag {
  public:
    using DamageOverTimeTag::DamageOverTimeTag;
    CountDown OnAdd() override;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

  protected:
    CountDown OnAppend(int turnCount, int val) override;

  private:
    void ShowFire() const;
    void Complain() const;
};

class FreezingTag : public DamageOverTimeTag {
  public:
    using DamageOverTimeTag::DamageOverTimeTag;
    CountDown OnAdd() override;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

  protected:
    CountDown OnAppend(int turnCount, int val) override;
};

class BleedingDotTag : public DamageOverTimeTag {
  public:
    using DamageOverTimeTag::DamageOverTimeTag;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

  protected:
    CountDown OnAppend(int turnCount, int val) override;
};

class PoisonDotTag : public DamageOverTimeTag {
  public:
    using DamageOverTimeTag::DamageOverTimeTag;
    CountDown OnAdd() override;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

  protected:
    CountDown OnAppend(int turnCount, int val) override;
};

class ResumeHotTag : public StackableTag {
  public:
    using StackableTag::StackableTag;
    int ShowVal() const override { return GetVal(); }
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

  protected:
    CountDown OnAppend(int /*turnCount*/, int /*val*/) override { return {}; }
};

// Its value is light: weapons hurt dark creatures by it, and the dark recedes.
class LightingTag : public StackableTag {
  public:
    using StackableTag::StackableTag;
    int ShowVal() const override { return 0; }
    ColorTexts GetRemark_ZH_CN() const override;

  protected:
    CountDown OnAppend(int turnCount, int val) override;
};

}  // namespace duskvale
