#pragma once
#include "game/rules/tags/BaseTag.h"

// Affixes that do nothing while their card lives, and afflict the one who kills it.
namespace duskvale {

class DeathTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return 0; }
    void Purify(bool /*all*/) override { PurifyWithSound(); }
    void Init(const std::vector<int>& initParam) override;
    CountDown Append(int /*tagTurnCount*/, const std::vector<int>& /*initParam*/) override { return {}; }
    // They never run out.
    CountDown TurnAdd(int /*val*/) override { return {}; }

  protected:
    // Gives the killer a tag for `turns`.
    CountDown Afflict(const ValChangeInfo& source, const std::string& tagId, int val) const;
    ColorTexts Remark(const char* affliction) const;

    // A share of the owner's base value, in percent.
    int percent = 20;
    int turns = 5;
};

class BleedingTag : public DeathTag {
  public:
    using DeathTag::DeathTag;
    CountDown OnDie(const ValChangeInfo& source) override;
    ColorTexts GetRemark_ZH_CN() const override { return Remark("流血"); }
    void OwnMembers(engine::JsonMembers& json) override;
};

class BurnTag : public DeathTag {
  public:
    using DeathTag::DeathTag;
    CountDown OnDie(const ValChangeInfo& source) override;
    ColorTexts GetRemark_ZH_CN() const override { return Remark("燃烧"); }
    void OwnMembers(engine::JsonMembers& json) override;
};

class FreezeTag : public DeathTag {
  public:
    using DeathTag::DeathTag;
    CountDown OnDie(const ValChangeInfo& source) override;
    ColorTexts GetRemark_ZH_CN() const override { return Remark("冻伤"); }
    void OwnMembers(engine::JsonMembers& json) override;
};

class PoisonTag : public DeathTag {
  public:
    using DeathTag::DeathTag;
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown OnAdd() override;
    CountDown OnDie(const ValChangeInfo& source) override;
    ColorTexts GetRemark_ZH_CN() const override { return Remark("中毒"); }
    void OwnMembers(engine::JsonMembers& json) override;
};

class CurseTag : public DeathTag {
  public:
    CurseTag(const TagVo& cfg, int turnCount) : DeathTag(cfg, turnCount) { percent = 5; }
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown OnAdd() override;
    CountDown OnDie(const ValChangeInfo& source) override;
    ColorTexts GetRemark_ZH_CN() const override;
    void OwnMembers(engine::JsonMembers& json) override;
};

// The curse that a killed card leaves on a role: it strikes a share of the maximum HP when its turns run out.
class CurseDotTag : public BaseTag {
  public:
    using BaseTag::BaseTag;
    int ShowVal() const override { return -HurtVal(); }
    void Purify(bool /*all*/) override { PurifyWithEffect(); }
    void Init(const std::vector<int>& initParam) override;
    // The running curse strikes at once, and the new one takes its place.
    CountDown Append(int tagTurnCount, const std::vector<int>& initParam) override;
    CountDown TurnAdd(int val) override;
    ColorTexts GetRemark_ZH_CN() const override;
    void OwnMembers(engine::JsonMembers& json) override;

  private:
    int HurtVal() const;
    void Strike() const;

    int percent = 5;
};

}  // namespace duskvale
