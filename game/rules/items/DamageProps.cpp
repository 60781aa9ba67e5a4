#include <algorithm>

#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"

// Props that hurt without asking whom.
namespace duskvale {
namespace {

class DamageProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

  protected:
    std::vector<CardPtr> Candidates(const CardPtr& user) const {
        const CardFilterCfg* selector = CfgAttr<CardFilterCfg>("selector");
        return selector ? RunCards().GetBaseData(*selector, user) : std::vector<CardPtr>();
    }
    std::string Whom() const {
        const CardFilterCfg* selector = CfgAttr<CardFilterCfg>("selector");
        return selector ? selector->remark : std::string();
    }
};

// A thrown blade.
class FeiBiaoProp : public DamageProp {
  public:
    using DamageProp::DamageProp;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const std::vector<CardPtr> candidates = Candidates(user);
        if (candidates.empty()) return {};
        const CardPtr target = RandomTools::RandomOne(candidates, &RunCards().Random);
        const ViewPtr view = Board().GetCardView(target);
        if (!view) return {};
        const ValChangeInfo hit(Self(), -IntAttr("val"), user, ChangeType::Physical, NatureType::None,
                                ChangeWay::Distance);
        Show().PlaySound("boomerang");
        return Show().PlayMissile(Missile::Boomerang, Board().GetCardView(user), view).End([target, hit] {
            const ValChangeResult result = ChangeValue(target, hit);
            if (result.changeVal != 0) Show().PlaySound("hurt2");
            return result.cd;
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"对随机1个" + Whom() + "造成", {IntAttr("val"), RemarkTextColor::Nerf}, "点伤害"};
    }
};

// Bombs on several targets, each with luck of its own.
class LieZhiZhaYaoProp : public DamageProp {
  public:
    using DamageProp::DamageProp;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        TinyMT32Random& random = RunCards().Random;
        const auto [low, high] = Range();
        const auto targets = RandomTools::Sampling(Candidates(user), IntAttr("count"), &random);
        // All draws come before the first hit.
        std::vector<int> hurts;
        for (std::size_t i = 0; i < targets.size(); ++i) hurts.push_back(random.Next(low, high + 1));
        Volley volley;
        for (std::size_t i = 0; i < targets.size(); ++i) {
            const ValChangeInfo hit(Self(), -hurts[i], user, ChangeType::Physical, NatureType::None, ChangeWay::Space);
            const CountDown flight = Show().Wait(0.1f * static_cast<float>(i)).End([target = targets[i], user] {
                Show().PlaySound("bombFly");
                return Show().PlayMissile(Missile::Bomb, Board().GetCardView(user), Board().GetCardView(target));
            });
            volley.Add(flight, [hit, target = targets[i]] {
                Show().PlaySound("bomb");
                return ChangeValue(target, hit).cd;
            });
        }
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const auto [low, high] = Range();
        return {"对场上最多",
                {IntAttr("count"), RemarkTextColor::Buff},
                "个" + Whom() + "造成",
                {low, RemarkTextColor::Buff},
                {"-", RemarkTextColor::Buff},
                {high, RemarkTextColor::Buff},
                "点伤害"};
    }

  private:
    std::pair<int, int> Range() const {
        const auto& range = ListAttr<int>("range");
        return range.size() < 2 ? std::pair(0, 0) : std::pair(range[0], range[1]);
    }
};

// A stone that always flies as far as it can.
class ShiTouProp : public DamageProp {
  public:
    using DamageProp::DamageProp;

    std::vector<InitTagVo> ExistTags() const override {
        const auto* tag = CfgAttr<InitTagVo>("tag");
        return tag ? std::vector{*tag} : std::vector<InitTagVo>();
    }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const std::vector<CardPtr> cards = RunCards().GetBaseData();
        // The first of the farthest.
        const auto farthest = std::max_element(cards.begin(), cards.end(), [&user](const CardPtr& a, const CardPtr& b) {
            return Distance(*a, *user) < Distance(*b, *user);
        });
        if (cards.empty()) return {};
        if (Distance(**farthest, *user) == 0) {
            RunScreen::Now().ShowTip("没有目标");
            return {};
        }
        const CardPtr target = *farthest;
        const ViewPtr view = Board().GetCardView(target);
        Show().PlaySound("flash5");
        return Show().PlayMissile(Missile::Rock, Board().GetCardView(user), view).End([=, this, self = Self()] {
            Show().PlaySound("stone");
            Show().PlayParticle("particleDust", view);
            if (!target->IsMonster() && !target->IsRole()) return;
            const ValChangeResult result = ChangeValue(
                target, {self, -IntAttr("hurt"), user, ChangeType::Physical, NatureType::None, ChangeWay::Distance});
            if (!target->isDead && result.status == ResultStatus::Normal) GiveTags(target, ExistTags());
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {"向离玩家最远的位置投掷",
                           {"石头", RemarkTextColor::Special},
                           "，对生物造成",
                           {IntAttr("hurt"), RemarkTextColor::Nerf},
                           "点伤害"};
        for (const InitTagVo& tag : ExistTags()) {
            text += {"，并为目标添加", {tag.GetTagDisplayName(), RemarkTextColor::Nerf}, "持续", tag.tagTurn, "回合"};
        }
        return text;
    }
};

// The user's own blood, given back to everybody with interest.
class EMoZhiXueProp : public DamageProp {
  public:
    using DamageProp::DamageProp;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        if (user->isDead) return {};
        const int before = user->GetFinalVal();
        const int price = static_cast<int>(static_cast<float>(DoubleAttr("userHurtRate")) * static_cast<float>(before));
        const ViewPtr view = Board().GetCardView(user);
        if (price > 0) {
            Show().PlayParticle("particleDemonEye", view);
            Show().PlayParticle("particleDemonBlood", view);
            Show().PlaySound("blood");
            ChangeValue(user, Blood(-price, user));
        }
        const std::vector<CardPtr> targets = Candidates(user);
        // Only what the user really lost counts.
        const int lost = before - user->GetFinalVal();
        const int total = static_cast<int>(static_cast<float>(DoubleAttr("allHurt")) * static_cast<float>(lost));
        if (targets.empty() || total <= 0) return {};
        std::vector<int> values;
        for (const CardPtr& target : targets) values.push_back(target->GetFinalVal());
        const std::vector<int> shares = RandomTools::DistributeHurt(total, values, &RunCards().Random);
        Volley volley;
        for (std::size_t i = 0; i < targets.size(); ++i) {
            if (shares[i] <= 0) continue;
            const CountDown flight = Show().Wait(0.1f * static_cast<float>(i)).End([target = targets[i], view] {
                Show().PlaySound("blood2");
                return Show().PlayTail("particleBloodTail", view, Board().GetCardView(target), 1);
            });
            volley.Add(flight, [target = targets[i], hit = Blood(-shares[i], user)] {
                Show().PlayParticle("particleDemonBlood", Board().GetCardView(target));
                return ChangeValue(target, hit).cd;
            });
        }
        return volley.End();
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text;
        if (const double rate = DoubleAttr("userHurtRate"); rate > 0) {
            text += {"损失当前生命值", {Percent(rate), RemarkTextColor::Nerf}, "血量，"};
        }
        return text += {"对场上所有" + Whom() + "造成总计相当于你失去生命值",
                        {Percent(DoubleAttr("allHurt")), RemarkTextColor::Nerf},
                        "的伤害。"};
    }

  private:
    ValChangeInfo Blood(int change, const CardPtr& user) const {
        return {Self(), change, user, ChangeType::Soul, NatureType::None, ChangeWay::Space};
    }
    static std::string Percent(double share) {
        return std::to_string(static_cast<int>(static_cast<float>(share) * 100)) + "%";
    }
};

}  // namespace

std::vector<NormalCardClass> DamageProps() {
    return {
        NormalCardClass::Of<FeiBiaoProp>("prop.FeiBiaoProp"),
        NormalCardClass::Of<LieZhiZhaYaoProp>("prop.LieZhiZhaYaoProp"),
        NormalCardClass::Of<ShiTouProp>("prop.ShiTouProp"),
        NormalCardClass::Of<EMoZhiXueProp>("prop.EMoZhiXueProp"),
    };
}

}  // namespace duskvale
