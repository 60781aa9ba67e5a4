/*
 * Implements melee weapons on top of BaseWeapon that differ in whom they strike and in what
 * happens when the blow lands. ResetTarget turns a direction into a list of views with the main
 * target in front, and AttackTarget takes that list and the damage, plays the sounds and effects
 * and applies the value change. The hammer and the lance build their own list and strike all of
 * it; the others strike only views.front(), so their list must not be empty. Where an animation
 * comes first, the change waits in an End callback, and the CountDown handed back covers what
 * follows from the hit.
 */
#include <algorithm>
#include <array>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/tags/MindTags.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// The flash of a blow, which lands when it ends.
CountDown PlayBlow(const ViewPtr& target) {
    return Show().PlayEffect(CardEffectName::AttackSingle, target, 1.5f);
}

// Whoever stands in the cell, when it is an enemy.
ViewPtr EnemyAt(Cell cell, const RolePtr& role) {
    // Gives null when the card is no enemy of the role, so callers test the result before they add
    // it to their targets.
    const CardPtr card = RunCards().GetBaseData(cell);
    return RunCards().CheckIsEnemy(card, role) ? Board().GetCardView(card) : nullptr;
}

// The plainest weapon: the change is applied at once, with no flash to wait for, and its own
// countdown is handed back.
class SwordCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"造成", {GetFinalVal(), RemarkTextColor::Buff}, "点伤害"};
    }

  protected:
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        return ChangeValue(views.front()->c, Hit(hurtVal)).cd;
    }
};

class AxeCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    // Whoever creates an axe may make it sharper.
    void Init(const std::vector<int>& initParam) override { val = initParam.empty() ? 0 : initParam[0]; }
    // The bonus goes into the base value, so whatever is worked out from the base value includes
    // it: a base of 4 created with {2} counts as 6.
    int GetBaseVal() const override { return BaseWeapon::GetBaseVal() + val; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"造成", {GetFinalVal(), RemarkTextColor::Nerf}, "点伤害"};
    }

  protected:
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        const ViewPtr target = views.front();
        Show().PlaySound("axe");
        // The card and the blow are both fixed before the flash starts. A change of the weapon or
        // of the view during the flash does not alter who is hit or how hard.
        return PlayBlow(target).End([target = target->c, hit = Hit(hurtVal)] {
            Show().PlaySound("punch2");
            return ChangeValue(target, hit).cd;
        });
    }
};

// Hits everybody around, as long as there is somebody in front.
class HammerCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"对范围1以内的所有目标造成", {GetFinalVal(), RemarkTextColor::Nerf}, "点伤害"};
    }

  protected:
    // Gives the enemies next to the owner, the one in front first. Without an owner the loop does
    // not run and the list stays empty.
    std::vector<ViewPtr> ResetTarget(MoveDir dir) override {
        std::vector<ViewPtr> found;
        const RolePtr role = Owner();
        // Clockwise, from the front.
        for (int turn = 0; role && turn < 4; ++turn) {
            // Directions are numbered 1 to 4, so the value is shifted to 0 to 3 for the wrap and
            // back again. From direction 3 the turns give 3, 4, 1, 2.
            const auto side = static_cast<MoveDir>((static_cast<int>(dir) - 1 + turn) % 4 + 1);
            const ViewPtr enemy = EnemyAt(CardUtils::MoveToNext(role->Pos(), side), role);
            if (enemy) found.push_back(enemy);
            // Can only stop the loop on the first turn: with nobody in front the list is empty and
            // the sides are not looked at. Once the front enemy is in, the list is never empty
            // again, and a gap at a side is merely skipped.
            if (found.empty()) break;
        }
        return found;
    }
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        Show().PlaySound("hammer");
        // The struck cards are taken out of their views before the swing, so the callback hits
        // those cards and looks up their views afresh.
        return Show().PlayHammer(Board().GetCardView(Owner())).End([struck = CardsOf(views), hit = Hit(hurtVal)] {
            Show().PlaySound("magic5");
            std::vector<CountDown> tokens;
            // One swing hits the whole group, so the changes are made inside a single AtOnce block
            // and not one after another.
            Volley::AtOnce([&] {
                for (const CardPtr& card : struck) {
                    const ValChangeResult result = ChangeValue(card, hit);
                    // A card whose value did not change is not shaken, but its countdown is still
                    // collected below.
                    if (result.changeVal != 0) Show().Shake(Board().GetCardView(card));
                    tokens.push_back(result.cd);
                }
            });
            // Joins the countdowns of all struck cards into one, so that the attack does not end
            // with the first of them.
            return CountDown::Start(tokens);
        });
    }
};

// Also reaches whoever stands beside the target.
class LanceCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    ColorTexts GetSkillRemark_ZH_CN() const override {
        // Both numbers come from the same final value, so the text follows AttackTarget: the plain
        // value for the target, and that value plus addVal for its neighbours.
        const int hurt = GetFinalVal();
        return {"对目标及其两侧目标造成",
                {hurt, RemarkTextColor::Nerf},
                {",", RemarkTextColor::Nerf},
                {hurt + IntAttr("addVal"), RemarkTextColor::Nerf},
                "点伤害"};
    }

  protected:
    // Extends the base choice with the neighbours across the line of attack. The main target has
    // to stay in front, because AttackTarget tells it from the others by that place.
    std::vector<ViewPtr> ResetTarget(MoveDir dir) override {
        std::vector<ViewPtr> found = BaseWeapon::ResetTarget(dir);
        // Without a main target there is no cell to measure the sides from, so nobody is hit.
        if (found.empty()) return found;
        // The sides lie at right angles to the blow: an attack to the left or right looks up and
        // down from the target, an attack up or down looks left and right.
        const bool isLevel = dir == MoveDir::Left || dir == MoveDir::Right;
        for (MoveDir side :
             isLevel ? std::array{MoveDir::Up, MoveDir::Down} : std::array{MoveDir::Left, MoveDir::Right}) {
            const Cell beside = CardUtils::MoveToNext(found.front()->gridPos, side);
            if (ViewPtr enemy = EnemyAt(beside, Owner())) found.push_back(std::move(enemy));
        }
        return found;
    }
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        // addVal is added to the damage for the sides. With hurtVal 6 and addVal 2 the target
        // takes 6 and each neighbour 8; a negative addVal would make the sides weaker.
        const int sideVal = hurtVal + IntAttr("addVal");
        Volley volley;
        for (const ViewPtr& view : views) {
            constexpr float landsAfter = 0.416f;
            Show().PlaySound("flash8");
            Show().PlayMissile(Missile::Lance, Board().GetCardView(Owner()), view);
            const ValChangeInfo hit = Hit(view == views.front() ? hurtVal : sideVal);
            // Every missile has its own wait and its own hit, and the volley gathers them into the
            // one countdown returned at the end. The card is captured when the missile leaves,
            // while the view is kept for the shake.
            volley.Add(Show().Wait(landsAfter), [target = view->c, view, hit] {
                Show().PlaySound("hurt1");
                const ValChangeResult result = ChangeValue(target, hit);
                Show().Shake(view);
                return result.cd;
            });
        }
        return volley.End();
    }
};

// Hits harder in the hand of an unhurt role.
class MaceCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"对目标造成",
                {GetFinalVal(), RemarkTextColor::Nerf},
                "点伤害,使用者满血则追加",
                {IntAttr("addVal"), RemarkTextColor::Nerf},
                "点伤害"};
    }

  protected:
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        const ViewPtr target = views.front();
        Show().PlaySound("flash3");
        // The callback uses members of this weapon after the flash, so self keeps the object alive
        // until then. The blow is made inside, not before, because it depends on the HP at that
        // moment.
        return PlayBlow(target).End([self = Self(), this, role = Owner(), target = target->c, hurtVal] {
            ValChangeInfo hit = Hit(hurtVal);
            // Damage is carried as a negative val, so subtracting addVal makes the blow harder: -5
            // with an addVal of 3 becomes -8. The owner's HP is compared when the blow lands, so a
            // wound taken during the flash loses the bonus.
            if (role->GetFinalVal() == role->MaxHp()) hit.val -= IntAttr("addVal");
            Show().PlaySound("mace");
            return ChangeValue(target, hit).cd;
        });
    }
};

// Digs something useful out of what it kills.
class ShovelCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"造成",
                {GetFinalVal(), RemarkTextColor::Nerf},
                "点伤害,致死后将其转换为一张",
                {"金币", RemarkTextColor::Special},
                "牌"};
    }

  protected:
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        const ViewPtr target = views.front();
        Show().PlaySound("shovel");
        return PlayBlow(target).End([self = Self(), this, target, hit = Hit(hurtVal)] {
            const CardPtr card = target->c;
            // Changes the card directly and shows the text itself further down, because the result
            // must be known before choosing between the shake and the conversion.
            const ValChangeResult result = card->ValChange(hit);
            // A blow that changed nothing ends here, with no punch, no number and no conversion.
            if (result.changeVal == 0) return CountDown();
            Show().PlaySound("punch2");
            CardUtils::PlayValChangeText(target, hit, result);
            // Has to come after ValChange, which is what can set isDead. A converted card gets no
            // shake, since its view is about to be hidden and shown again.
            if (MayConvert(*card)) return Convert(target, card, result.cd);
            Show().Shake(target);
            return result.cd;
        });
    }

  private:
    // Only a dead monster that is neither a boss nor on the exception list may be converted; a
    // monster that survives the blow keeps its place.
    static bool MayConvert(const BaseData& card) {
        // Monsters that leave something else behind.
        constexpr std::array exceptCards{MonsterIds::ShadowHusk, MonsterIds::FireSprout, MonsterIds::ExplodingTree};
        return card.IsMonster() && card.isDead && !card.IsBoss() &&
               std::find(exceptCards.begin(), exceptCards.end(), card.Id()) == exceptCards.end();
    }
    // After all that comes of the death: somebody may have taken the place.
    CountDown Convert(const ViewPtr& view, const CardPtr& dead, const CountDown& death) const {
        const int plan = IntAttr("planId");
        // A plan of 0 means that nothing is dug up, and the death simply runs its course.
        if (plan == 0) return death;
        return death.End([view, dead, plan] {
            CardsOfRun& run = RunCards();
            const CardPtr found = run.cardGenerator->RandomInGroup(plan);
            // Either step can fail: the group may yield no card, or the dead card may not be
            // replaceable any more. The view is touched only after the replacement has succeeded,
            // so on failure the board stays as it is.
            if (!found || !run.ReplaceCard(dead, found)) return CountDown();
            Board().Hide(view);
            Show().PlaySound("coin4");
            return CardUtils::CardAppear(view);
        });
    }
};

// Grows with the corrosion that it brings.
class DarkSwordCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    std::vector<InitTagVo> ExistTags() const override { return ListAttr<InitTagVo>("tags"); }
    // Taking the sword gives its tags to the user before the base class does its own part. The
    // achievement is only for the player's own role, not for other users.
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        if (user == RoleCard::Me) Finds::Now().Achievement(AchieveIds::DarkSwordTaken);
        GiveTags(user, ListAttr<InitTagVo>("tags"));
        return BaseWeapon::CardEffect(cardView, user);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const int addHurt = IntAttr("addHurt");
        ColorTexts text = {"造成", {GetFinalVal(), RemarkTextColor::Buff}};
        // Level 0 still counts as corroded and shows the extra damage worked out, here 0. Only a
        // missing tag or owner gives the general rule per layer instead.
        if (const int level = Corrosion(); level >= 0) {
            text += {"点暗黑伤害,额外造成", {level * addHurt, RemarkTextColor::Buff}, "点暗黑伤害", "。"};
        } else {
            text += {"点暗黑伤害,并根据玩家侵蚀状态额外造成伤害(每一层侵蚀",
                     {"+" + std::to_string(addHurt), RemarkTextColor::Buff},
                     ")。"};
        }
        bool isFirst = true;
        for (const InitTagVo& tag : ListAttr<InitTagVo>("tags")) {
            // The exchange returns true just once, so the comma stands between tags and not before
            // the first.
            if (!std::exchange(isFirst, false)) text.push_back(",");
            text.push_back({tag.GetTagDisplayName(), RemarkTextColor::Buff});
            // The duration is named only for tags with a positive number of turns.
            if (tag.tagTurn > 0) text += {"持续", tag.tagTurn, "回合"};
        }
        return text;
    }

  protected:
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        const ViewPtr target = views.front();
        // The -1 for an owner without corrosion is raised to 0, or it would take damage away. At
        // level 3 with addHurt 2 the extra is 6, so a hurtVal of 5 strikes for 11.
        const int extra = std::max(Corrosion(), 0) * IntAttr("addHurt");
        const ValChangeResult result = ChangeValue(target->c, Hit(hurtVal + extra, NatureType::Dark));
        Show().PlaySound("weapon4");
        Show().Shake(target);
        Show().PlayParticle("particleDarkHurt", target);
        return result.cd;
    }

  private:
    // Below 0: the owner is not corroded.
    int Corrosion() const {
        const RolePtr role = Owner();
        const auto tag = role ? role->GetTag<CorrodeTag>(TagIds::QinShi) : nullptr;
        return tag ? tag->GetLevel() : -1;
    }
};

}  // namespace

// The classes above are hidden in the unnamed namespace, so this list is their way out; a new
// weapon needs an entry here under its own name.
std::vector<NormalCardClass> MeleeWeapons() {
    return {
        NormalCardClass::Of<AxeCard>("equip.AxeCard"),
        NormalCardClass::Of<SwordCard>("equip.SwordCard"),
        NormalCardClass::Of<HammerCard>("equip.HammerCard"),
        NormalCardClass::Of<LanceCard>("equip.LanceCard"),
        NormalCardClass::Of<MaceCard>("equip.MaceCard"),
        NormalCardClass::Of<ShovelCard>("equip.ShovelCard"),
        NormalCardClass::Of<DarkSwordCard>("equip.DarkSwordCard"),
    };
}

}  // namespace duskvale
