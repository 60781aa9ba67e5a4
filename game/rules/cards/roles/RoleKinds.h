#pragma once
#include "game/rules/cards/RoleCard.h"

// The playable characters: a role each, with one skill.
namespace duskvale {

// Food may raise her maximum HP.
class SimoneCard : public RoleCard {
  public:
    using RoleCard::RoleCard;
    engine::Color BaseColor() const override { return {0.4f, 0, 0.6f, 1}; }
    std::vector<std::string> Voices() const override { return {"Simone1"}; }
    ColorTexts GetRemark_ZH_CN() const override { return {"每个女孩都有一颗爱吃的心"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override;
    void NewGameStart() override;
    ValChangeResult Resume(const ValChangeInfo& change) override;

  private:
    float addRate = 0;
};

// He may refuse a harmful tag.
class UpandoCard : public RoleCard {
  public:
    using RoleCard::RoleCard;
    engine::Color BaseColor() const override { return {0.76f, 1, 0.28f, 1}; }
    std::vector<std::string> Voices() const override { return {"Upando1"}; }
    ColorTexts GetRemark_ZH_CN() const override { return {"从小身子弱，吃了很多药。"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"有一定几率免疫负面状态。"}; }
    void NewGameStart() override;
    CountDown AddTag(const std::string& tId, int turnCount, bool addNow = false,
                     const std::vector<int>& initParam = {}) override;

  private:
    float immuneRate = 0;
};

// She starts with one more hand card, and may find another every few turns.
class AngelaCard : public RoleCard {
  public:
    using RoleCard::RoleCard;
    engine::Color BaseColor() const override { return {0.79f, 0.25f, 0.85f, 1}; }
    std::vector<std::string> Voices() const override { return {"Angela1"}; }
    ColorTexts GetRemark_ZH_CN() const override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
    void NewGameStart() override;
    CountDown TurnOver() override;

  private:
    int handCardsStepLeft = 0;
    float handCardsRate = 0;
};

// Armour that he puts on may count twice.
class DouglasCard : public RoleCard {
  public:
    using RoleCard::RoleCard;
    engine::Color BaseColor() const override { return {0.66f, 0.53f, 0.22f, 1}; }
    std::vector<std::string> Voices() const override { return {"Douglas1"}; }
    ColorTexts GetRemark_ZH_CN() const override { return {"成熟稳重的男人"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"因为装备而获取的护甲有一定几率翻倍"}; }
    int AddArmor(int amount, ArmorChangeSource source = ArmorChangeSource::Other,
                 const CardPtr& card = nullptr) override;
};

// He may dodge a monster's blow.
class JohnCard : public RoleCard {
  public:
    using RoleCard::RoleCard;
    engine::Color BaseColor() const override { return {0.25f, 0.69f, 0.86f, 1}; }
    std::vector<std::string> Voices() const override { return {"John1"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"一定几率可以躲避近战攻击"}; }
    ValChangeResult Hurt(const ValChangeInfo& change) override;
};

}  // namespace duskvale
