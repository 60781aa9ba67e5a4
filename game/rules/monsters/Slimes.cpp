/*
 * Runs slimes that split when they die, and a yellow kind that can also merge. The number of
 * splits left drives it all: it sets the value, the picture, whether death leaves young and
 * whether a yellow slime looks for a partner. It passes from parent to child through the creation
 * parameters, which InitVal reads. Merging goes the other way, replacing two slimes with a fresh
 * one that carries on the merge count.
 */
#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

// Splits into two weaker ones when it dies, down to the smallest. Its picture shows its size.
class RuanNiMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // A child is told the splits that its parent had left.
    void InitVal(const std::vector<int>& param) override {
        BaseMonster::InitVal(param);
        const int most = IntAttr("divide");
        // Without parameters the slime is a first one with all its splits. A child gets the
        // parent's number less one, and never below 0.
        divideLeft = param.empty() ? most : std::max(param[0] - 1, 0);
        // The loss grows with each generation, and at least 1 is left. With divide 3, valSub 4 and
        // a value of 15, the children have 11 and their children 7.
        if (!param.empty()) val = std::max(val - (most - divideLeft) * IntAttr("valSub"), 1);
    }
    std::string Pic() const override {
        // More than 2 splits left uses the plain picture; 2, 1 and 0 add the suffixes 1, 2 and 3.
        const bool isLargest = divideLeft < 0 || divideLeft > 2;
        return isLargest ? _cfg->res : _cfg->res + std::to_string(3 - divideLeft);
    }
    // Splits after the base death, with both steps inside one AtOnce. The countdown returned is
    // that of the split, and it is empty for the smallest slime.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        CountDown divided;
        // Its end may be another's, and what that sends out finds the young in their places.
        Volley::AtOnce([&] {
            BaseMonster::Die(changeInfo);
            if (divideLeft > 0) divided = DoDivide();
        });
        // Only a slime without splits can be the last of its kind, since the others leave young
        // behind.
        if (divideLeft <= 0 && Id() == MonsterIds::VioletSlime) CheckLast();
        return divided;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        if (divideLeft <= 0) return GetRemark_ZH_CN();
        return {GetGroupName(),
                "死亡时分裂成两个",
                GetName(),
                "，还可以分裂",
                {divideLeft, RemarkTextColor::Special},
                "次"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("dl", divideLeft);
    }

  protected:
    // Hands the splits left to the children, whose InitVal takes one off. The empty list is where
    // a subclass can add parameters of its own.
    virtual CountDown DoDivide() {
        return CardUtils::CardDivide(std::static_pointer_cast<BaseMonster>(Self()), divideLeft, {});
    }

    int divideLeft = 0;

  private:
    static void CheckLast() {
        if (!BaseMapData::InChapter() || !RoleCard::Me || RoleCard::Me->isDead) return;
        if (!Run()
                 .GetMonsters([](const BaseMonster& monster) { return monster.Id() == MonsterIds::VioletSlime; })
                 .empty())
            return;
        Finds::Now().Achievement(AchieveIds::VioletSlimesGone);
        if (GameData::GetRuanNiOutFoodCount() == 0) Finds::Now().Achievement(AchieveIds::VioletSlimesFoodSaved);
    }
};

// The yellow slime also merges: two small ones make a large one.
class HuangRuanNi : public RuanNiMonster {
  public:
    using RuanNiMonster::RuanNiMonster;

    void InitVal(const std::vector<int>& param) override {
        RuanNiMonster::InitVal(param);
        // The second parameter comes from DoDivide below and gives the children their parent's
        // merge count.
        if (param.size() > 1) mergeCount = param[1];
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        // The base method has the same test, but without this one a repeated call would still
        // reach the achievement.
        if (isDead) return {};
        const CountDown token = RuanNiMonster::Die(changeInfo);
        if (mergeCount == 0 && divideLeft <= 0) Finds::Now().Achievement(AchieveIds::YellowSlimeNeverMerged);
        return token;
    }
    // Looks for yellow slimes at distance 1 that are also below the full number of splits and
    // merges with a random one. A slime with all 3 splits does not start a merge, nor is it taken
    // as a partner.
    CountDown TurnEffect() override {
        if (divideLeft == largest) return {};
        std::vector<std::shared_ptr<HuangRuanNi>> partners;
        for (const MonsterPtr& monster : Run().GetMonsters()) {
            const auto slime = std::dynamic_pointer_cast<HuangRuanNi>(monster);
            if (slime && Distance(*this, *slime) == 1 && slime->divideLeft < largest) partners.push_back(slime);
        }
        if (partners.empty()) return {};
        const auto partner = RandomTools::RandomOne(partners, &Dice());
        const ViewPtr from = Board().GetCardView(partner);
        if (!from) {
            RunLog("黄软泥 有可能有问题");
            return {};
        }
        return Merge(partner, from);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {GetGroupName()};
        if (divideLeft != 0) text += {"死亡时分裂，还能分裂", {divideLeft, RemarkTextColor::Special}, "次，"};
        return text += {"相邻2个低级黄软泥合成为最高级黄软泥"};
    }
    void Members(engine::JsonMembers& json) override {
        RuanNiMonster::Members(json);
        json("mcount", mergeCount);
    }

  protected:
    CountDown DoDivide() override {
        return CardUtils::CardDivide(std::static_pointer_cast<BaseMonster>(Self()), divideLeft, {mergeCount});
    }

  private:
    static constexpr int largest = 3;

    // Creates the new slime without parameters, so it starts as a first one. The run's data
    // changes at once, while the picture follows when the partner's card has moved over.
    CountDown Merge(const std::shared_ptr<HuangRuanNi>& partner, const ViewPtr& from) const {
        // Cell and view are read first, because this slime leaves the run a few lines below.
        const Cell cell = Pos();
        const ViewPtr view = View();
        const auto merged = std::static_pointer_cast<HuangRuanNi>(CardFactory::CreateMonster(Id(), lv));
        // The longer history counts: slimes with 2 and 4 merges make one with 5.
        merged->mergeCount = std::max(partner->mergeCount, mergeCount) + 1;
        // Both old slimes go before the new one is added, since it takes this slime's cell.
        Run().RemoveCard(partner);
        Run().RemoveCard(Self());
        Run().AddCard(merged, cell);
        if (merged->mergeCount > 10) Finds::Now().Achievement(AchieveIds::YellowSlimeMergedElevenTimes);
        // The callback holds only the view and the new slime, so it does not need the two that
        // were removed.
        return Board().CardMove(from, cell, true, MoveEase::InBack).End([view, merged] {
            Board().Hide(view);
            Show().PlaySound("divide");
            Show().PlaySound("muddy");
            Show().PlayParticle("particleMuddy", view);
            Board().SetData(view, merged);
            Board().Show(view, CardDisplayType::Scale);
        });
    }

    // Merges that this slime and its ancestors have behind them.
    int mergeCount = 0;
};

}  // namespace

std::vector<MonsterClass> Slimes() {
    return {
        MonsterClass::Of<RuanNiMonster>("RuanNiMonster"),
        MonsterClass::Of<HuangRuanNi>("HuangRuanNi"),
    };
}

}  // namespace duskvale
