/*
 * Implements props that take effect on their user, mostly by way of ChangeValue, AddArmor or the
 * role's own fields. CardEffect does the work from configured attributes, and GetSkillRemark_ZH_CN
 * builds the text from the same attributes, so the two have to be changed together. Users need not
 * be roles: AsRole gives null for the others, and the parts that need armour, coins or a hand are
 * then skipped. Most effects happen at once and return an empty CountDown; the mirror waits for
 * its animation first.
 */
#include <algorithm>

#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/tags/TagIds.h"

// Props for the one who uses them: HP, armour, coins and the size of the hand.
namespace duskvale {
namespace {

// Heals, cleans and supports.
class BengDaiProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    // Puts one fixed tag in front of those that the prop gives. The tags it removes, listed under
    // "tags", are not read here.
    std::vector<InitTagVo> ExistTags() const override {
        std::vector<InitTagVo> tags(1);
        tags[0].tagId = TagIds::LiuXue;
        const auto& given = ListAttr<InitTagVo>("addTag");
        tags.insert(tags.end(), given.begin(), given.end());
        return tags;
    }
    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        ChangeValue(user, {Self(), IntAttr("hp"), user});
        // Cleaning comes before giving, so a tag that stands in both lists is there at the end.
        for (const InitTagVo& tag : ListAttr<InitTagVo>("tags")) PurifyTag(user, tag.tagId);
        GiveTags(user, ListAttr<InitTagVo>("addTag"));
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {"恢复", {IntAttr("hp"), RemarkTextColor::Buff}, "点生命值"};
        if (const auto& cured = ListAttr<InitTagVo>("tags"); !cured.empty()) {
            text.push_back(",清除");
            text += TagNames(cured, RemarkTextColor::Nerf, ",");
        }
        if (const auto& given = ListAttr<InitTagVo>("addTag"); !given.empty()) {
            text.push_back(",并获得");
            text += TagNames(given, RemarkTextColor::Buff, ",");
        }
        return text;
    }
};

// Heals any user in full, but measures the amount differently for roles and for other cards.
class QuanYuYaoShuiProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        Show().PlaySound("drink");
        Show().PlayParticle("particlePurify", Board().GetCardView(user));
        if (const RolePtr role = AsRole(user)) {
            // A role is offered its whole MaxHp, whatever it has left.
            ChangeValue(user, {Self(), role->MaxHp(), user});
        } else if (const int missing = user->GetBaseVal() - user->GetFinalVal(); missing > 0) {
            // Other cards get just the gap to their base value: with a base of 10 and 7 left that
            // is 3. A card at or above its base is not changed.
            ChangeValue(user, {Self(), missing, user, ChangeType::Soul, NatureType::None, ChangeWay::Space});
        }
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"恢复所有生命值"}; }
};

// A hide: armour, with luck a bite to eat.
class ShouPiProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        // Armour is for roles only, while the chance to heal below is open to every user.
        if (const RolePtr role = AsRole(user)) role->AddArmor(IntAttr("armor"), ArmorChangeSource::Prop);
        // MayHeal is asked first, so a hide that cannot heal draws no number from the run's shared
        // Random. With hpPro 0.3 a draw of 0.2 heals and one of 0.3 does not.
        if (MayHeal() && DoubleAttr("hpPro") > RunCards().Random.NextDouble()) {
            ChangeValue(user, {Self(), IntAttr("hp"), user, ChangeType::Physical, NatureType::None, ChangeWay::Space});
        }
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {"增加", {IntAttr("armor"), RemarkTextColor::Buff}, "点护甲"};
        // Uses the same test as CardEffect, so the chance is mentioned only when there is one.
        if (!MayHeal()) return text;
        return text += {"并有",
                        {static_cast<int>(DoubleAttr("hpPro") * 100), RemarkTextColor::Buff},
                        "%的概率恢复",
                        {IntAttr("hp"), RemarkTextColor::Buff},
                        "点生命值"};
    }

  private:
    bool MayHeal() const { return IntAttr("hp") > 0 && DoubleAttr("hpPro") > 0; }
};

// Coins for armour, which stays.
class ShouYaProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        // Other users and roles without armour get nothing, and the armour itself is only read
        // here, never lowered.
        if (!role || role->armor <= 0) return {};
        // Armour above max earns nothing more. With armour 15, max 12 and mul 2, 12 points count:
        // 24 coins are added, and the other number passed is held at 10.
        const int points = std::min(role->armor, IntAttr("max"));
        CardUtils::AddRoleCoin(role, std::min(10, points), points * IntAttr("mul"), cardView);
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const int mul = IntAttr("mul");
        return {"获得护甲值",
                {mul, RemarkTextColor::Special},
                "倍的金币（最多",
                {mul * IntAttr("max"), RemarkTextColor::Buff},
                "个）"};
    }
};

// HP for a part of the armour.
class XiaoHongHuaProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        // At full HP the prop stops before any armour is spent.
        if (!role || role->armor <= 0 || role->GetFinalVal() == role->MaxHp()) return {};
        // Kept from before the payment, since the heal is worked out from all the armour and not
        // from what is left.
        const int armor = role->armor;
        // Whole-number division rounds the price down: armour 15 with sub 50 costs 7, and with
        // resume 2 heals 30. Armour 1 costs 0, so AddArmor is not called, yet the heal still
        // follows.
        const int cost = armor * IntAttr("sub") / 100;
        if (cost > 0) role->AddArmor(-cost, ArmorChangeSource::Prop);
        const int heal = armor * IntAttr("resume");
        ChangeValue(user, {Self(), heal, user, ChangeType::Soul, NatureType::None, ChangeWay::Space});
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"消耗你身上",
                {IntAttr("sub"), RemarkTextColor::Buff},
                "%护甲值,恢复护甲值",
                {IntAttr("resume"), RemarkTextColor::Special},
                "倍生命值"};
    }
};

// The mirror swaps armour and HP.
class JingZiProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        if (!role || role->armor <= 0) return {};
        Show().PlaySound("mirror");
        // The swap reads both values after the mirror has played, so it works with what the role
        // has then. The captured self also serves as the source in both events.
        return Show().PlayMirror(*role, 1).End([self = Self(), role] {
            const int armor = role->armor;
            const int hp = role->nowHp;
            // The fields are written directly, not through AddArmor or ChangeValue, so each change
            // has to be announced by hand with its difference.
            role->armor = hp;
            EM::Send(RoleArmorChangeData{role, hp - armor, ArmorChangeSource::Other, self});
            // HP cannot pass the maximum, and the surplus is lost. With armour 12, HP 5 and a
            // maximum of 10, armour becomes 5 (-7) and HP 10 (+5).
            role->nowHp = std::min(armor, role->MaxHp());
            EM::Send(RoleHpChangeData{self, role, role, role->nowHp - hp});
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"使你的护甲值与生命值互换"}; }
};

// A larger hand.
class KuoRongProp : public NormalCard {
  public:
    using NormalCard::NormalCard;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        Show().PlaySound("cardDiscard");
        if (const RolePtr role = AsRole(user)) {
            role->maxHandCards += IntAttr("count");
            // No card moves, so the event carries a null card; it is sent because the limit was
            // changed directly on the role.
            EM::Send(HandCardChangeData{role, nullptr, false});
        }
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"手牌上限+", {IntAttr("count"), RemarkTextColor::Buff}};
    }
};

}  // namespace

// Makes the props above available by name; one that is left out of this list cannot be reached
// from outside.
std::vector<NormalCardClass> RoleProps() {
    return {
        NormalCardClass::Of<BengDaiProp>("prop.BengDaiProp"),
        NormalCardClass::Of<QuanYuYaoShuiProp>("prop.QuanYuYaoShuiProp"),
        NormalCardClass::Of<ShouPiProp>("prop.ShouPiProp"),
        NormalCardClass::Of<ShouYaProp>("prop.ShouYaProp"),
        NormalCardClass::Of<XiaoHongHuaProp>("prop.XiaoHongHuaProp"),
        NormalCardClass::Of<JingZiProp>("prop.JingZiProp"),
        NormalCardClass::Of<KuoRongProp>("prop.KuoRongProp"),
    };
}

}  // namespace duskvale
