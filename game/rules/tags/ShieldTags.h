#pragma once
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/IShield.h"

// Tags that protect a card, or that change how damage and armour work.
namespace duskvale {

// A tag that shields the role that carries it, from the moment it is added or restored.
class ShieldTag : public BaseTag, public IShield {
  public:
    using BaseTag::BaseTag;
    IShield* AsShield() override { return this; }
    CountDown OnAdd() override;
    void LoadSuc() override { Register(); }

  protected:
    void Register();
};

// The scapegoat doll: a pool of damage points.
class DollTag : public ShieldTag {
  public:
    using ShieldTag::ShieldTag;
    int ShowVal() const override { return _left; }
    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    // Nothing cleans a doll away.
    void Purify(bool /*all*/) override {}
    CountDown OnAdd() override;
    void LoadSuc() override { OnAdd(); }
    CountDown TurnAdd(int val) override;
    ColorTexts GetRemark_ZH_CN() const override;

    ValChangeInfo Hurt(const ValChangeInfo& change, bool isMock) override;
    int Left() const override { return _left; }
    int Sort() const override { return 100; }
    // Shows the change and tells it.
    void SetLeft(int left);

    void Members(engine::JsonMembers& json) override;

    int Max = 0;

  private:
    int _left = 0;
};

// Takes some points off every hit.
class JianShangTag : public ShieldTag {
  public:
    using ShieldTag::ShieldTag;
    int ShowVal() const override { return reduction; }
    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    ColorTexts GetRemark_ZH_CN() const override;

    ValChangeInfo Hurt(const ValChangeInfo& change, bool isMock) override;
    int Left() const override { return 1; }
    int Sort() const override { return 1; }

    void OwnMembers(engine::JsonMembers& json) override;

  private:
    int reduction = 1;
};

// Sends part of a ranged hit back.
class ReflectTag : public ShieldTag {
  public:
    using ShieldTag::ShieldTag;
    int ShowVal() const override { return 0; }
    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown TurnAdd(int val) override;
    ColorTexts GetRemark_ZH_CN() const override;

    ValChangeInfo Hurt(const ValChangeInfo& change, bool isMock) override;
    // A permanent one never runs empty.
    int Left() const override { return turnCount == -1 ? 1 : turnCount; }
    int Sort() const override { return -1; }

  private:
    void SendBack(const ValChangeInfo& change, int reflected) const;
};

// Hurts the enemies next to its carrier every turn.
class DarkShieldTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return tagParas.empty() ? 0 : tagParas[0]; }
    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown OnAdd() override;
    CountDown OnTurnOver() override;
    ColorTexts GetRemark_ZH_CN() const override;

    bool CheckEnemy(const BaseData& target) const;
};

// Takes armour off a role that steps onto its card.
class PoJiaTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    void Purify(bool /*all*/) override { PurifyWithEffect(); }
    CountDown OnAdd() override;
    ColorTexts GetRemark_ZH_CN() const override;

    int ArmorSub() const { return _armorSub; }

    void OwnMembers(engine::JsonMembers& json) override;

  private:
    int rate = 50;
    int _armorSub = 0;
};

// Destroys all armour of a role that steps onto its card.
class HuiShangTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    ColorTexts GetRemark_ZH_CN() const override { return {"造成伤害之前会摧毁敌人的所有护甲"}; }
};

// Its carrier's hits pass armour.
class ChuanTouTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    ColorTexts GetRemark_ZH_CN() const override { return {"攻击伤害无视护甲"}; }
};

}  // namespace duskvale
