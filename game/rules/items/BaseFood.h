#pragma once
#include "game/rules/cards/NormalCard.h"

namespace duskvale {

// Heals whoever eats it by its value. Some food can be roasted, once: it then has another picture and name, and is
// often worth more.
class BaseFood : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    int GetBaseVal() const override { return IntAttr("val"); }
    std::string Pic() const override;
    std::string NameKey() const override;
    ColorTexts GetRemark_ZH_CN() const override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;

    bool CanRoast() const { return !isRoast && FoodCfg().canBbq == 1; }
    virtual CountDown Roast(const CardPtr& source);

    void Members(engine::JsonMembers& json) override;

    bool isRoast = false;

  protected:
    int GetRoastAdd() const { return IntAttr("roastAdd"); }

  private:
    const FoodCardVo& FoodCfg() const { return cfg->GetTypeCfg<FoodCardVo>(); }
};

}  // namespace duskvale
