/*
 * Gathers monsters that mostly reward or punish the role that kills them, along with three lasting
 * effects: an elephant that heals itself, a guard that blocks magic cards, and a keeper whose
 * value follows the number of piglets. The rewards are worked out in Die before BaseMonster::Die,
 * while isDead still tells a first death from a repeated call. The guard and the keeper take part
 * in the run through Listen, one with a card filter and the other with handlers for redraws and
 * deaths.
 */
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/framework/base/GameColors.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/BaseTag.h"

// The elephants, the two of the blood forest, and the boar keeper.
namespace duskvale {
namespace {

// Heals completely every turn.
class JuXiang : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // The base Init runs first, so that the full "maxHp" has the last word on the starting value.
    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        val = IntAttr("maxHp");
    }
    CountDown TurnEffect() override {
        // Heals exactly the gap: at 42 of 50 the change is 8. At or above the maximum nothing
        // happens, so a raised value is not pulled down.
        const int missing = IntAttr("maxHp") - GetFinalVal();
        if (missing > 0) ChangeValue(Self(), Caused(missing));
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        // A death at step 99 still counts and one at step 100 does not.
        if (!isDead && Run().stepCount < 100) Finds::Now().Achievement(AchieveIds::ElephantWithin100Steps);
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override { return {"每回合恢复所有生命"}; }
};

// While the guard lives, magic cards do nothing.
class JuXiangShouWei : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner)) {
            // The die gives 0 up to one less than "maxCount", so a maximum of 3 yields 1, 2 or 3
            // daggers.
            const int count = 1 + Dice().Next(IntAttr("maxCount"));
            // A guard without a view lets the daggers start from the killer's own card.
            const ViewPtr from = View() ? View() : Board().GetCardView(killer);
            for (int i = 0; i < count; ++i) {
                Board().AddHandCard(killer, CardFactory::CreateCard(CardIds::MoFaBiShou), from);
            }
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "场上魔法卡无效，死亡后随机赠予玩家",
                {"1-", RemarkTextColor::Special},
                {IntAttr("maxCount"), RemarkTextColor::Special},
                "张魔法匕首"};
    }

  protected:
    // The filter is made once and kept, so a repeated call registers the same object again and not
    // a second ban.
    void Listen() override {
        if (!ban) ban = std::make_shared<MagicBan>(dataId);
        GameLogic::cardEffectFilters.AddTemporary(ban);
    }

  private:
    // Holds for as long as a guard has that number in the run. So it also holds for the copy that an undo brings back.
    class MagicBan : public ICardEffectFilter {
      public:
        explicit MagicBan(int guard) : guard(guard) {}
        int Order() const override { return 0; }
        // The card is looked up by number each time and not held by pointer. It must be in the
        // run, alive and a guard; another class of card under that number does not keep the ban
        // going.
        bool IsValid() const override {
            const CardPtr card = Run().GetCardByDataId(guard);
            return card && !card->isDead && dynamic_cast<const JuXiangShouWei*>(card.get());
        }
        // True lets the card take effect and false stops it. Cards other than magic pass
        // untouched, and a stopped one gets its stamp.
        bool DoFilter(const NormalCardPtr& card, const ViewPtr& view, const CardPtr& /*user*/) override {
            if (card->DataType() != CardType::Magic) return true;
            Show().PlayStamp(Stamp::Invalid, view);
            return false;
        }

      private:
        int guard;
    };
    std::shared_ptr<MagicBan> ban;
};

// Sharpens the weapons in its killer's hand.
class XueLinMaoJiang : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        // The source is tested for null first, because RoleCard::Me may be null too: two null
        // pointers are equal, and the loop would then read the hand of nobody.
        if (!isDead && changeInfo.sourceOwner && changeInfo.sourceOwner == RoleCard::Me) {
            // Walks through a copy of the hand, so the loop holds even if a change of value alters
            // the hand itself.
            for (const NormalCardPtr& card : std::vector(RoleCard::Me->handCards)) {
                if (IsWeapon(*card)) ChangeValue(card, CausedBySoul(IntAttr("addVal")));
            }
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "死亡后使手牌中的武器牌数值+", IntAttr("addVal")};
    }
};

// Makes its killer's troubles last longer.
class XueLinXiaoChou : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // Without a killing role the list of bad tags is empty, and both the sound and the loop fall
    // away.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner);
        const std::vector<TagPtr> troubles = killer ? killer->GetBadTags() : std::vector<TagPtr>();
        if (!troubles.empty()) Show().PlaySound("magic4");
        for (const TagPtr& tag : troubles) {
            // Tags with no turns to count are left as they are. A tag with 2 turns left and a
            // "buffTurn" of 3 goes on for 5.
            if (tag->GetTurnCount() <= 0) continue;
            Show().PlayBurst(Burst::Downgrade, Board().GetCardView(killer), GameColors::maroon);
            tag->TurnAdd(IntAttr("buffTurn"));
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "死亡时使攻击负面效果增加", {IntAttr("buffTurn"), RemarkTextColor::Nerf}, "回合"};
    }
};

// The boar keeper is as strong as his boars are many.
class YeZhuRen : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // Counts the boars as soon as the keeper appears, so his value does not have to wait for the
    // next redraw or death.
    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        CheckFriends();
    }
    // The first achievement comes with any death of the keeper. The other two also need the
    // player's own role to have value left, so they are not given when both fall together.
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) {
            Finds::Now().Achievement(AchieveIds::BoarKeeper);
            if (RoleCard::Me && RoleCard::Me->GetFinalVal() > 0) {
                if (_pigCount == 0) Finds::Now().Achievement(AchieveIds::BoarKeeperAlone);
                if (!_killedPig) Finds::Now().Achievement(AchieveIds::BoarKeeperBoarsSpared);
            }
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "场上每有一个吉香猪，伤害增加", {IntAttr("addHurt"), RemarkTextColor::Nerf}, "点"};
    }
    // The count must be kept along with the value that already contains it; a keeper restored with
    // a count of 0 would add his boars a second time.
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("pc", _pigCount);
        json("kg", _killedPig);
    }

  protected:
    void Listen() override {
        // Both proxies are static and shared by all keepers, and the handlers get the keeper as a
        // card. The plain cast is right because only keepers are added to them.
        static EventHandlerProxy<BoardRedrawn> redraws(
            [](const CardPtr& card) { std::static_pointer_cast<YeZhuRen>(card)->CheckFriends(); });
        static EventHandlerProxy<CardDieData> deaths([](const CardPtr& card, const CardDieData& death) {
            const auto keeper = std::static_pointer_cast<YeZhuRen>(card);
            // Any death of a piglet sets the mark, whoever caused it. The count is then brought up
            // to date for deaths of other cards as well.
            if (death.card->IsMonster() && death.card->Id() == MonsterIds::Piglet) keeper->_killedPig = true;
            keeper->CheckFriends();
        });
        redraws.AddCard(Self());
        deaths.AddCard(Self());
    }

  private:
    // Applies just the difference to the last count, so it can be called at any time and as often
    // as needed. With "addHurt" at 3, going from 2 boars to 5 adds 9, and falling to 4 takes 3
    // away.
    void CheckFriends() {
        if (isDead) return;
        const auto boars =
            Run().GetMonsters([](const BaseMonster& monster) { return monster.Id() == MonsterIds::Piglet; });
        const int more = static_cast<int>(boars.size()) - _pigCount;
        if (more == 0) return;
        // The count is updated before the value, so a call that comes back here during the change
        // finds no difference and stops.
        _pigCount += more;
        ValChange(CausedBySoul(more * IntAttr("addHurt")));
    }

    // The boars that his value counts.
    int _pigCount = 0;
    bool _killedPig = false;
};

}  // namespace

// The classes above are hidden in this file, so a new one must be entered here to be reachable.
std::vector<MonsterClass> ElephantsAndHunters() {
    return {
        MonsterClass::Of<JuXiang>("JuXiang"),
        MonsterClass::Of<JuXiangShouWei>("JuXiangShouWei"),
        MonsterClass::Of<XueLinMaoJiang>("XueLinMaoJiang"),
        MonsterClass::Of<XueLinXiaoChou>("XueLinXiaoChou"),
        MonsterClass::Of<YeZhuRen>("YeZhuRen"),
    };
}

}  // namespace duskvale
