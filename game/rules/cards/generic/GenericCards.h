#pragma once
#include "game/rules/cards/NormalCard.h"

// Cards that are nothing but their configuration: many cards of the table share each of these classes, and their
// level attributes say what they do.
namespace duskvale {

// Puts new cards into the role's hand.
class AddHandCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

class AddMaxHpCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

// Gives the user tags.
class AddTagCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    std::vector<InitTagVo> ExistTags() const override { return ListAttr<InitTagVo>("tags"); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

// Lengthens or shortens the user's tags.
class AddTagTurnCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

class CoinCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    int GetBaseVal() const override { return IntAttr("val"); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

// Turns cards of the board into others.
class TransCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

// Changes the value of cards of the board.
class ValChangeCard : public NormalCard {
  public:
    using NormalCard::NormalCard;
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;
    ColorTexts GetSkillRemark_ZH_CN() const override;
};

}  // namespace duskvale
