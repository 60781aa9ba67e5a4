#include <cmath>

#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// The first tag of a list, of which there may be none.
std::vector<InitTagVo> FirstOf(const std::vector<InitTagVo>& tags) {
    return tags.empty() ? std::vector<InitTagVo>() : std::vector{tags.front()};
}

// Roasted, it clears some bad tags.
class CarrotCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown token = BaseFood::CardEffect(cardView, user);
        if (!isRoast) return token;
        const auto bad =
            user->GetTags([](const BaseTag& tag) { return tag.GetTagType() == TagType::Nerf && tag.CanPurify(); });
        for (const TagPtr& tag : RandomTools::Sampling(bad, IntAttr("purifyCount"), &RunCards().Random)) {
            tag->Purify(true);
        }
        return token;
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"长耳狗兔精心培育的美味胡萝卜"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const ColorText count = {IntAttr("purifyCount"), RemarkTextColor::Buff};
        ColorTexts text = {"恢复", {GetFinalVal(), RemarkTextColor::Buff}};
        if (isRoast) return text += {"点生命值并随机清除", count, "个", {"负面效果", RemarkTextColor::Special}};
        return text += {"点生命值\n", {"烤熟效果:", RemarkTextColor::Other},
                        "数值+",      {GetRoastAdd(), RemarkTextColor::Buff},
                        ",随机清除",  count,
                        "个负面效果"};
    }
};

// Gives tags besides.
class ExTagFoodCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    std::vector<InitTagVo> ExistTags() const override { return ListAttr<InitTagVo>("exTags"); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown token = BaseFood::CardEffect(cardView, user);
        GiveTags(user, ListAttr<InitTagVo>("exTags"));
        return token;
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"黑暗探险的必备品"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseFood::GetSkillRemark_ZH_CN();
        const char* before = "并获得";
        for (const InitTagVo& tag : ListAttr<InitTagVo>("exTags")) {
            const std::string turns = "(持续" + std::to_string(tag.tagTurn) + "回合)";
            text += {std::exchange(before, "和"), {tag.GetTagDisplayName() + turns, RemarkTextColor::Special}};
        }
        return text;
    }
};

// May lift a curse.
class GrapeCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    std::vector<InitTagVo> ExistTags() const override {
        InitTagVo curse;
        curse.tagId = TagIds::ZuZhou;
        return {curse};
    }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown token = BaseFood::CardEffect(cardView, user);
        if (IntAttr("purifyCount") != 0 && user->HasTag(TagIds::ZuZhou)) {
            Show().PlaySound("purify");
            PurifyTag(user, TagIds::ZuZhou);
        }
        return token;
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"森林里不会被污染的水果，盗果贼的最爱"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {"恢复", {GetFinalVal(), RemarkTextColor::Buff}};
        if (IntAttr("purifyCount") == 0) return text += {"点生命值。"};
        return text += {"点生命值,并清除", {"诅咒", RemarkTextColor::Special}};
    }
};

// Clears certain tags.
class HerbsCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    std::vector<InitTagVo> ExistTags() const override { return ListAttr<InitTagVo>("purifyTags"); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown token = BaseFood::CardEffect(cardView, user);
        for (const InitTagVo& cured : ListAttr<InitTagVo>("purifyTags")) {
            const TagPtr tag = user->GetTag(cured.tagId);
            if (tag && tag->CanPurify()) tag->Purify(true);
        }
        return token;
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"居家旅行必备良药"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseFood::GetSkillRemark_ZH_CN();
        const char* before = "，并清除";
        for (const InitTagVo& tag : ListAttr<InitTagVo>("purifyTags")) {
            text += {std::exchange(before, "和"), {TagName(tag.tagId), RemarkTextColor::Special}};
        }
        return text;
    }
};

// Does armoured roles more good.
class HoneyCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    CountDown CardEffect(const ViewPtr& /*cardView*/, const CardPtr& user) override {
        const RolePtr role = AsRole(user);
        const int extra = role && role->armor > 0 ? IntAttr("extraHp") : 0;
        Show().PlaySound("food2");
        ChangeValue(user, {Self(), GetFinalVal() + extra, user});
        return {};
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"齁甜..."}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseFood::GetSkillRemark_ZH_CN();
        const int extra = IntAttr("extraHp");
        if (extra <= 0) return text;
        return text += {" 如果你拥有护甲,额外恢复", {extra, RemarkTextColor::Buff}, "点生命值"};
    }
};

// Roasted, it gives a tag.
class HotMeatCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    std::vector<InitTagVo> ExistTags() const override { return FirstOf(ListAttr<InitTagVo>("tags")); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown token = BaseFood::CardEffect(cardView, user);
        if (isRoast) GiveTags(user, ExistTags());
        return token;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseFood::GetSkillRemark_ZH_CN();
        for (const InitTagVo& tag : ExistTags()) {
            if (isRoast) {
                text += {{"\n烤熟效果:", RemarkTextColor::Other}, "获得"};
            } else {
                text += {",并获得"};
            }
            text += {{TagName(tag.tagId), RemarkTextColor::Buff}, "效果"};
        }
        return text;
    }
};

// Raw, it may be a bad one: it then gives a tag instead of healing.
class MushroomCard : public BaseFood {
  public:
    using BaseFood::BaseFood;

    std::vector<InitTagVo> ExistTags() const override { return FirstOf(ListAttr<InitTagVo>("proTag")); }
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const std::vector<InitTagVo> bad = ExistTags();
        if (Chance() > 0 && !bad.empty() && RunCards().Random.NextDouble() < Chance()) {
            GiveTags(user, bad);
            return {};
        }
        return BaseFood::CardEffect(cardView, user);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const std::vector<InitTagVo> bad = ExistTags();
        if (Chance() <= 0 || bad.empty()) return BaseFood::GetSkillRemark_ZH_CN();
        return {"有",         {Percent(1 - Chance()), RemarkTextColor::Special},
                "%几率恢复",  {GetFinalVal(), RemarkTextColor::Buff},
                "点生命值；", {Percent(Chance()), RemarkTextColor::Special},
                "%几率",      {TagName(bad.front().tagId), RemarkTextColor::Special}};
    }

  private:
    float Chance() const { return isRoast ? 0 : static_cast<float>(DoubleAttr("pro")); }
    static int Percent(float share) { return static_cast<int>(std::nearbyint(share * 100)); }
};

}  // namespace

std::vector<NormalCardClass> FoodCards() {
    return {
        NormalCardClass::Of<BaseFood>("BaseFood"),
        NormalCardClass::Of<CarrotCard>("food.CarrotCard"),
        NormalCardClass::Of<ExTagFoodCard>("food.ExTagFoodCard"),
        NormalCardClass::Of<GrapeCard>("food.GrapeCard"),
        NormalCardClass::Of<HerbsCard>("food.HerbsCard"),
        NormalCardClass::Of<HoneyCard>("food.HoneyCard"),
        NormalCardClass::Of<HotMeatCard>("food.HotMeatCard"),
        NormalCardClass::Of<MushroomCard>("food.MushroomCard"),
    };
}

}  // namespace duskvale
