#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"

// Props that change what lies on the board, or where the run stands.
namespace duskvale {
namespace {

// The treasure map: a full and shuffled board, with some treasure in it.
class CangBaoTuProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool MayContinue() const override { return true; }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        if (!role) return {};
        Show().PlaySound("frog");
        Show().PlayParticle("particleFrog", Spot::Middle(), 3);
        return CardUtils::AddAndShuffle().End([this, self = Self(), role] { Bury(role); });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const auto* selector = CfgAttr<CardFilterCfg>("selector");
        const auto* plan = CfgAttr<CardGenCfg>("plan");
        return {"补齐卡牌并重新洗牌，然后随机将",
                {IntAttr("count"), RemarkTextColor::Other},
                "张",
                {selector ? selector->remark : "", RemarkTextColor::Special},
                "变为",
                {plan ? plan->remark : "", RemarkTextColor::Special}};
    }

  private:
    void Bury(const RolePtr& role) const {
        BaseMapData& run = Run();
        const auto* selector = CfgAttr<CardFilterCfg>("selector");
        const auto* plan = CfgAttr<CardGenCfg>("plan");
        if (!selector || !plan) return;
        for (const CardPtr& old :
             RandomTools::Sampling(run.GetBaseData(*selector, role), IntAttr("count"), &run.Random)) {
            const CardPtr treasure = run.cardGenerator->RandomData(*plan, role->userId, {}, false);
            const ViewPtr view = Board().GetCellView(old->Pos());
            if (!treasure || !run.ReplaceCard(old, treasure)) continue;
            Show().PlaySound("moveOut");
            Board().DoReplaceEffect(view, treasure);
        }
    }
};

// The golden compass makes something useful of a dart, or else of a monster.
class LuoPanProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override {
        BaseMapData& run = Run();
        std::vector<CardPtr> candidates =
            LivingCards([](const BaseData& card) { return !card.IsMonster() && card.Id() == CardIds::FeiBiao; });
        if (candidates.empty()) {
            candidates = LivingCards([](const BaseData& card) { return card.IsMonster() && !card.IsBoss(); });
        }
        if (candidates.empty()) return {};
        const CardPtr old = RandomTools::RandomOne(candidates, &run.Random);
        const ViewPtr view = Board().GetCardView(old);
        const std::vector<NormalCardPtr> found = run.cardGenerator->GetNextCard(1, {old->Id()});
        if (found.empty() || !found[0] || !run.ReplaceCard(old, found[0])) return {};
        Show().PlaySound("magic2");
        Show().PlayParticle("particleLightExplosion", view);
        Board().DoReplaceEffect(view, found[0]);
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"随机将场上的1张怪物牌转换成功能牌（首领除外）"}; }
};

// The fishing rod pulls a card into the hand, and now and then two.
class DiaoYuGanProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    // As long as it can fish something that gets the role on.
    bool MayContinue() const override {
        return !BaseMapData::Instance
                    ->GetNormalCards([this](const NormalCard& card) { return card.Id() != Id() && card.MayContinue(); })
                    .empty();
    }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        if (!role) return {};
        BaseMapData& run = Run();
        const auto fish = run.GetNormalCards([](const NormalCard& card) { return card.CanInHand(); });
        if (fish.empty()) return {};
        const NormalCardPtr card = RandomTools::RandomOne(fish, &run.Random);
        const ViewPtr view = Board().GetCardView(card);
        const Spot rod(*role, Spot::Avatar);
        Show().PlaySound("waterOut");
        Show().PlayParticle("particleSplash", rod, 2, 101);
        return Show().PlayMissile(Missile::FishingRod, rod, view).End([this, self = Self(), role, card, view] {
            return Pull(role, card, view);
        });
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"一但用上这只钓竿就停不下来"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"随机将场上1卡牌拉入手牌，有", {IntAttr("pro"), RemarkTextColor::Special}, "%几率再额外获得1张"};
    }

  private:
    CountDown Pull(const RolePtr& role, const NormalCardPtr& card, const ViewPtr& view) const {
        BaseMapData& run = Run();
        Board().Hide(view);
        run.RemoveCard(card);
        card->SetPos({});
        Show().PlaySound("hookHit");
        Board().AddHandCard(role, card, view);
        if (run.Random.Next(100) >= IntAttr("pro")) return {};
        const auto copy = std::static_pointer_cast<NormalCard>(card->DeepCopy(false));
        Show().PlayParticle("particleTextHit", view);
        return Show().Wait(0.5f).End([role, copy, view] {
            Show().PlaySound("hookHit");
            Board().AddHandCard(role, copy, view);
            if (role == RoleCard::Me) Finds::Now().Achievement(AchieveIds::TwoCardsAtOneCast);
        });
    }
};

// Roasts all food in sight.
class KaoHuoShiProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override {
        std::vector<std::shared_ptr<BaseFood>> foods;
        std::vector<CardPtr> cards = LivingCards();
        if (RoleCard::Me) cards.insert(cards.end(), RoleCard::Me->handCards.begin(), RoleCard::Me->handCards.end());
        for (const CardPtr& card : cards) {
            const auto food = std::dynamic_pointer_cast<BaseFood>(card);
            if (food && food->CanRoast()) foods.push_back(food);
        }
        if (foods.empty()) return {};
        Show().PlaySound("flash6");
        std::vector<CountDown> tokens;
        for (const auto& food : foods) tokens.push_back(food->Roast(Self()));
        return CountDown::Start(tokens);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"使场上和手牌中的食物数值翻倍，有时还有意外的效果"}; }
};

// The wormhole skips levels: as many as its value says.
class ChongDong : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    void Init(const std::vector<int>& initParam) override { val = initParam.empty() ? 1 : initParam[0]; }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& /*user*/) override {
        Run().JumpLevel(GetBaseVal());
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {}; }
};

}  // namespace

std::vector<NormalCardClass> BoardProps() {
    return {
        NormalCardClass::Of<CangBaoTuProp>("prop.CangBaoTuProp"),
        NormalCardClass::Of<LuoPanProp>("prop.LuoPanProp"),
        NormalCardClass::Of<DiaoYuGanProp>("prop.DiaoYuGanProp"),
        NormalCardClass::Of<KaoHuoShiProp>("prop.KaoHuoShiProp"),
        NormalCardClass::Of<ChongDong>("prop.ChongDong"),
    };
}

}  // namespace duskvale
