#pragma once
#include <string>
#include <vector>

#include "game/data/config/CardVo.h"
#include "game/rules/cards/BaseData.h"

namespace duskvale {

// Every card that is neither a role nor a monster. Its numbers come from its row of the table "card" at its level,
// and what it does is CardEffect.
class NormalCard : public BaseData {
  public:
    explicit NormalCard(const CardVo& cfg) : cfg(&cfg) {}

    CardType DataType() const override { return cfg->cardType; }
    int SubType() const override { return cfg->subType; }
    int Id() const override { return cfg->id; }
    bool ValEnable() const override { return false; }
    std::string NameKey() const override { return cfg->nameKey; }
    std::string Pic() const override { return cfg->res; }
    std::string Border() const override;
    engine::Color BaseColor() const override;
    std::string GlitterMaterial() const override;
    ColorTexts GetRemark_ZH_CN() const override { return {cfg->cardRemark}; }

    // Held in the hand, the card can still get the role out of a position without a legal move.
    virtual bool MayContinue() const { return false; }
    // Among whom the player chooses when he plays the card. Most are not aimed.
    virtual std::vector<CardPtr> Targets(const RolePtr& /*role*/) const { return {}; }
    // The tags that the card gives, for the screens that describe levels.
    virtual std::vector<InitTagVo> ExistTags() const { return {}; }
    // Another card that this one imitates, or itself.
    virtual NormalCardPtr RealEffectCard() const;
    // The parameters that the card was created with.
    virtual void Init(const std::vector<int>& /*initParam*/) {}
    // What the card does for the one who steps onto it or plays it. The view is the card's own; for a hand card it
    // stands on no cell.
    virtual CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) = 0;

    int MaxLevel() const { return cfg->maxLv; }
    int HideMode() const { return cfg->cardHiddenMode; }
    bool CanInHand() const { return cfg->canInHand; }
    // The level at which every attribute is read.
    int GetNowLv() const;
    // The card is used up; its death names the user.
    CountDown EffectEnd(const CardPtr& caster, bool isHandCard);
    // Rebuilds a card that the other player of a match has played.
    void ResetExVal(int exVal);

    void Members(engine::JsonMembers& json) override;
    static NormalCardPtr FromJson(const engine::Json& in);

    const CardVo* cfg;
    // 0 or less: the run's level of this kind of card.
    int baseLv = 0;

  protected:
    // Attributes at the card's level; 0 or an empty list when the row has none.
    int IntAttr(std::string_view name) const { return cfg->GetIntAttr(name, GetNowLv()); }
    double DoubleAttr(std::string_view name) const { return cfg->GetDoubleAttr(name, GetNowLv()); }
    template <class T>
    const std::vector<T>& ListAttr(std::string_view name) const {
        return cfg->GetListAttr<T>(name, GetNowLv());
    }
    // Null when absent.
    template <class T>
    const T* CfgAttr(std::string_view name) const {
        return cfg->GetAttrCfg<T>(name, GetNowLv());
    }
};

}  // namespace duskvale
