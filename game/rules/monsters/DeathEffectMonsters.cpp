/*
 * Gives monsters a second act at the moment of death: a present for the killer, tags or poison for
 * others, a change of value for one kind, or cards lost from a hand. The Die overrides first look
 * at isDead, so a second call on a dead monster repeats no effect. They differ in order: most act
 * and then hand over to BaseMonster::Die, while the two that reach for other monsters by kind or
 * by lot let the base death run first. Numbers and ids come from the monster's attributes by name,
 * and the skill remarks read the same attributes. The function at the end offers the classes to
 * the rest of the game.
 */
#include <algorithm>
#include <cmath>

#include "game/data/LangTools.h"
#include "game/data/config/CardTables.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/HandCardMonster.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/TagIds.h"

// Monsters whose death does something more.
namespace duskvale {

// The killer stays null for a monster that is already dead or when AsRole finds no role behind the
// change, and then no die is rolled. With "pro" at 0.3 a roll of 0.29 drops the card and a roll of
// 0.3 does not, so a chance of 0 drops nothing.
CountDown HandCardMonster::Die(const ValChangeInfo& changeInfo) {
    const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner);
    if (killer && DoubleAttr("pro") > Dice().NextDouble()) {
        const NormalCardPtr card = CardFactory::CreateCard(IntAttr("cardId"));
        // CreateCard may give nothing, and then the death goes on without a present. The killer's
        // view is passed as the place the card comes from.
        if (card) Board().AddHandCard(killer, card, Board().GetCardView(killer));
    }
    return BaseMonster::Die(changeInfo);
}

// Adds the drop to the end of the base text and leaves the chance itself unnamed.
ColorTexts HandCardMonster::GetSkillRemark_ZH_CN() const {
    ColorTexts text = BaseMonster::GetSkillRemark_ZH_CN();
    const std::string name = LangTools::GetLocalString(CardTables::GetCard(IntAttr("cardId")).nameKey);
    return text += {"，", "死亡有一定几率掉落", {name, RemarkTextColor::Special}};
}

namespace {

// The monsters of one kind become stronger or weaker.
class ChangeMonsterValWhenDie : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The base death runs first, and the monsters of kind "mId" are looked up after it. The list
    // is complete before the first change, so a monster that dies from a negative "changeVal" does
    // not disturb the loop.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        BaseMonster::Die(changeInfo);
        const int kind = IntAttr("mId");
        const auto friends = Run().GetMonsters([kind](const BaseMonster& monster) { return monster.Id() == kind; });
        if (!friends.empty()) Show().PlaySound("flash6");
        // The changes go out as one volley, so that the monsters are hit together and not one
        // after another.
        Volley::AtOnce([&] {
            for (const MonsterPtr& monster : friends) {
                Show().PlayBurst(Burst::Upgrade, Board().GetCardView(monster), {1, 0, 0, 1});
                ChangeValue(monster, CausedBySoul(IntAttr("changeVal")));
            }
        });
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const MonsterVo* kind = CardTables::GetMonster(IntAttr("mId"));
        const int change = IntAttr("changeVal");
        ColorTexts text = {GetGroupName(),
                           "死亡时场上所有",
                           {kind ? LangTools::GetLocalString(kind->nameKey) : "", RemarkTextColor::Other},
                           "数值"};
        // A negative number brings its own minus sign, so a sign is added for gains alone: 3 reads
        // "+3" and -3 stays "-3".
        if (change > 0) text.push_back({"+", RemarkTextColor::Buff});
        text.push_back({change, change > 0 ? RemarkTextColor::Buff : RemarkTextColor::Nerf});
        return text;
    }
};

// The wolf-spider flower poisons whatever is next to it.
class LangZhuHuaMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The neighbours are found and poisoned before BaseMonster::Die, while the flower still has
    // its place to measure from. Cards that refuse tags are left out by TagEnable, and the poison
    // carries its damage as the tag's parameter.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        Show().PlaySound("explosive1");
        const auto near =
            Run().GetBaseData([this](const BaseData& card) { return card.TagEnable() && Distance(*this, card) < 2; });
        for (const CardPtr& card : near) card->AddTag(TagIds::ZhongDu, IntAttr("hurtTurn"), false, {GetHurtVal()});
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "死亡后使周围1格内所有卡片",
                {"中毒", RemarkTextColor::Special},
                "（伤害：",
                {GetHurtVal(), RemarkTextColor::Special},
                "，持续：",
                {IntAttr("hurtTurn"), RemarkTextColor::Special},
                "回合）"};
    }

  private:
    // A share of its own strength.
    int GetHurtVal() const {
        return std::max(1, static_cast<int>(std::round(GetBaseVal() * IntAttr("hurtRate") / 100.0)));
    }
};

// The seed of the curse passes a tag to another monster.
class ZuZhouZhiZhong : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // After the base death the curse picks one monster that does not carry the tag yet. With no
    // tag set up, or with nobody left to take it, the death ends here with an empty countdown;
    // otherwise the caller gets the countdown of the flying curse.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead) return {};
        BaseMonster::Die(changeInfo);
        const InitTagVo* tag = Curse();
        if (!tag) return {};
        const std::vector<MonsterPtr> heirs =
            Run().GetMonsters([tag](const BaseMonster& monster) { return !monster.HasTag(tag->tagId); });
        if (heirs.empty()) return {};
        // The heir is drawn with Dice(), the same source that decides the chances of the other
        // monsters here.
        const MonsterPtr heir = RandomTools::RandomOne(heirs, &Dice());
        Show().PlaySound("magicTail2");
        const CountDown flight =
            Show().PlayTail("particleCurseTail", Board().GetCellView(Pos()), Board().GetCardView(heir), 0.5f);
        // The tag is given when the tail lands, not when it leaves. The heir may have died in the
        // meantime, so it is asked again. The lambda holds the heir itself but the tag as a bare
        // pointer, so the attribute list behind it must outlast the flight.
        return Volley::One(flight, [heir, tag] {
            if (!heir->isDead) GiveTag(heir, *tag);
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const InitTagVo* tag = Curse();
        const std::string name = tag ? TagName(tag->tagId) : "";
        // Without a tag, or with one that has no name, the sentence about the heir would have a
        // hole, so the base text stands in for it.
        if (name.empty()) return BaseMonster::GetSkillRemark_ZH_CN();
        return {GetGroupName(),
                "对攻击者造成",
                {GetFinalVal(), RemarkTextColor::Nerf},
                "点伤害，并在死亡时候使场上随机一个怪物获得",
                {name, RemarkTextColor::Other}};
    }

  private:
    // Takes the first entry of the list and passes over the others. The result points into that
    // list and is null when it is empty.
    const InitTagVo* Curse() const {
        const auto& tags = ListAttr<InitTagVo>("tagId");
        return tags.empty() ? nullptr : &tags.front();
    }
};

// The charming flower may leave its killer with tags.
class MeiYaoHuaMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The tags reach the killer before the base death. A flower under the XuanYun tag gives none.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        const RolePtr killer = AsRole(changeInfo.sourceOwner);
        const double chance = DoubleAttr("pro");
        const std::vector<InitTagVo> charms = Charms();
        // The roll stands last, so no number is drawn when another condition already fails. The
        // test for a chance above 0 is needed because the comparison includes equality: a roll of
        // exactly 0 would otherwise pass with a chance of 0.
        if (!isDead && !HasTag(TagIds::XuanYun) && killer && chance > 0 && !charms.empty() &&
            Dice().NextDouble() <= chance) {
            for (const InitTagVo& tag : charms) killer->AddTag(tag.tagId, tag.tagTurn, false, tag.InitParam());
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = BaseMonster::GetSkillRemark_ZH_CN();
        const double chance = DoubleAttr("pro");
        const std::vector<InitTagVo> charms = Charms();
        if (chance <= 0 || charms.empty()) return text;
        // The chance is shown as a whole percentage with the fraction cut off: 0.25 reads 25 and
        // 0.125 reads 12.
        text += {",死亡时有", {static_cast<int>(chance * 100), RemarkTextColor::Nerf}, "%几率使玩家受到"};
        // The joining word is empty for the first tag and set after it, so it stands between names
        // and not before the first: two tags read "A和B".
        const char* between = "";
        for (const InitTagVo& tag : charms) {
            if (*between) text.push_back(between);
            between = "和";
            text.push_back({TagName(tag.tagId), RemarkTextColor::Special});
        }
        return text;
    }

  private:
    // Works on a copy, so dropping the tags that the card tables do not know leaves the attribute
    // list as it is. Both Die and the remark use the result, so they agree on which tags count.
    std::vector<InitTagVo> Charms() const {
        std::vector<InitTagVo> tags = ListAttr<InitTagVo>("addTags");
        std::erase_if(tags, [](const InitTagVo& tag) { return !CardTables::GetTag(tag.tagId); });
        return tags;
    }
};

// Takes cards out of its killer's hand.
class DestroyHandCardMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The cards are taken before the base death, and a "count" of 0 or less turns the effect off.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        const RolePtr killer = AsRole(changeInfo.sourceOwner);
        if (!isDead && IntAttr("count") > 0 && killer) DestroyCards(killer);
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const int count = IntAttr("count");
        if (count <= 0) return BaseMonster::GetSkillRemark_ZH_CN();
        ColorTexts text = {GetGroupName(),
                           "对攻击者造成",
                           {GetFinalVal(), RemarkTextColor::Nerf},
                           "点伤害,死亡时候从玩家手牌中随机销毁",
                           count,
                           "张"};
        const auto& types = ListAttr<CardType>("types");
        // An empty list of types means that any hand card may go, so the general word for hand
        // cards is shown instead of type names.
        if (types.empty()) text.push_back("手牌");
        for (std::size_t i = 0; i < types.size(); ++i) {
            if (i > 0) text.push_back("或者");
            text.push_back({LangTools::GetLocalString(TypeKey(types[i])), RemarkTextColor::Special});
        }
        return text;
    }

  private:
    // The type's number is the index into the names, so their order must follow the CardType
    // values: 2 gives "ct.Food". A number beyond the list gives "ct.None", and so does a negative
    // one, which becomes very large as a size_t.
    static std::string TypeKey(CardType type) {
        constexpr std::array names{"Role", "Monster", "Food", "Prop", "Equip", "Magic", "Special", "Floor"};
        const auto index = static_cast<std::size_t>(type);
        return std::string("ct.") + (index < names.size() ? names[index] : "None");
    }
    void DestroyCards(const RolePtr& killer) const {
        // The other player of a match has a hand of their own, which this device does not know.
        if (killer != RoleCard::Me) return RunLog("pvp做不了");
        const auto& types = ListAttr<CardType>("types");
        // The fitting cards are gathered in a list of their own, so that removing cards later does
        // not change the hand while it is being walked through.
        std::vector<NormalCardPtr> pool;
        for (const NormalCardPtr& card : killer->handCards) {
            if (types.empty() || std::find(types.begin(), types.end(), card->DataType()) != types.end())
                pool.push_back(card);
        }
        // The choice uses the generator from Aside() and not Dice(), because it depends on a hand
        // that the other device cannot see.
        TinyMT32Random aside = Aside();
        for (const NormalCardPtr& card : RandomTools::Sampling(pool, IntAttr("count"), &aside))
            Run().RemoveHandCard(killer, card);
    }
};

// A character of the story: talks, does no harm and brings a present.
class SpecialMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The line is drawn without Dice(), unlike the choices that change the run. With no "talkKey"
    // the character stays silent.
    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        const auto& lines = ListAttr<std::string>("talkKey");
        if (lines.empty()) return;
        const std::string line = RandomTools::RandomOne(lines);
        Show().CardTalk(View(), line);
    }
    ValChangeResult DoHurtWhenEaten(const CardPtr& user) override { return Harmless(*user); }
    // An "applyCardId" of 0 means no present. Otherwise the killer gets the card at
    // "applyCardLevel" before the base death runs.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner);
        if (const int id = IntAttr("applyCardId"); id != 0 && killer) {
            const NormalCardPtr card = CardFactory::CreateCard(id, IntAttr("applyCardLevel"));
            if (card) Board().AddHandCard(killer, card, Board().GetCardView(killer));
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const int id = IntAttr("applyCardId");
        if (id == 0) return {};
        return {"给玩家带来",
                {IntAttr("applyCardCount"), RemarkTextColor::Special},
                "张",
                {LangTools::GetLocalString(CardTables::GetCard(id).nameKey), RemarkTextColor::Special}};
    }
};

}  // namespace

// Most of these classes are hidden in the unnamed namespace, so this list is their way out: a new
// one must be added here to be reachable from other files.
std::vector<MonsterClass> DeathEffectMonsters() {
    return {
        MonsterClass::Of<ChangeMonsterValWhenDie>("ChangeMonsterValWhenDie"),
        MonsterClass::Of<LangZhuHuaMonster>("LangZhuHuaMonster"),
        MonsterClass::Of<ZuZhouZhiZhong>("ZuZhouZhiZhong"),
        MonsterClass::Of<MeiYaoHuaMonster>("MeiYaoHuaMonster"),
        MonsterClass::Of<HandCardMonster>("HandCardMonster"),
        MonsterClass::Of<DestroyHandCardMonster>("DestroyHandCardMonster"),
        MonsterClass::Of<SpecialMonster>("SpecialMonster"),
    };
}

}  // namespace duskvale
