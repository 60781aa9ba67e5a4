#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/items/ItemFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/BaseTag.h"
#include "game/rules/tags/TagIds.h"

// Bow, campfire and water ball.
namespace duskvale {
namespace {

class BowCard : public BaseWeapon {
  public:
    // Windows show cards that nobody has readied for a run.
    explicit BowCard(const CardVo& cfg) : BaseWeapon(cfg) { BowCard::Init({}); }

    void Init(const std::vector<int>& initParam) override { val = initParam.empty() ? 1 : initParam[0]; }
    int GetBaseVal() const override { return BaseWeapon::GetBaseVal() + val; }
    ColorTexts GetRemark_ZH_CN() const override { return {"一把灵活又好用的武器"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const char* reach = "对你所在行或列中的所有目标造成";
        if (IntAttr("targetType") == Front) reach = "造成";
        if (IntAttr("targetType") == Ahead) reach = "对攻击方向上所有目标造成";
        return {reach, {GetFinalVal(), RemarkTextColor::Nerf}, "点伤害"};
    }

  protected:
    // All need somebody in front.
    std::vector<ViewPtr> ResetTarget(MoveDir dir) override {
        const std::vector<ViewPtr> front = BaseWeapon::ResetTarget(dir);
        const int reach = IntAttr("targetType");
        if (front.empty() || reach == Front) return front;
        const CardsOfRun& run = RunCards();
        const RolePtr role = Owner();
        std::vector<CardPtr> line;
        if (reach == Ahead) {
            for (Cell cell = front[0]->gridPos; CardsOfRun::CheckRange(cell); cell = CardUtils::MoveToNext(cell, dir)) {
                line.push_back(run.GetBaseData(cell));
            }
        } else {
            const bool isLevel = dir == MoveDir::Left || dir == MoveDir::Right;
            line = isLevel ? run.GetRowCards(role->row) : run.GetColCards(role->col);
        }
        std::vector<ViewPtr> found;
        for (const CardPtr& card : line) {
            if (run.CheckIsEnemy(role, card)) found.push_back(Board().GetCardView(card));
        }
        const auto first = std::find(found.begin(), found.end(), front[0]);
        if (first == found.end()) return {};
        std::iter_swap(found.begin(), first);
        return found;
    }
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        ValChangeInfo hit = Hit(hurtVal);
        hit.way = ChangeWay::Distance;
        const ViewPtr from = Board().GetCardView(Owner());
        const auto kills = std::make_shared<int>(0);
        Show().PlaySound("bow");
        Volley volley;
        for (const ViewPtr& view : views) {
            volley.Add(Show().PlayMissile(Missile::Bow, from, view), [view, target = view->c, hit, kills] {
                const ValChangeResult result = ChangeValue(target, hit);
                if (result.isDead) ++*kills;
                Show().PlaySound("bowHit");
                Show().Shake(view);
                Show().PlayEffect(CardEffectName::Blade, view, 1.5f);
                return result.cd;
            });
        }
        return volley.End().End([kills, isMine = Owner() == RoleCard::Me] {
            if (isMine && *kills > 2) Finds::Now().Achievement(AchieveIds::ThreeKillsWithOneArrow);
        });
    }

  private:
    // Whom a shot reaches: the one in front, everybody behind it too, or the whole line that the archer stands in.
    enum Reach { Front = 0, Ahead = 1 };
};

// Burns, thaws and roasts. The rules know it by its id for the light it gives and the cold it keeps away.
class CampfireCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        if (PurifyTag(user, TagIds::DongShang) && user == RoleCard::Me)
            Finds::Now().Achievement(AchieveIds::ThawedAtCampfire);
        return BaseWeapon::CardEffect(cardView, user);
    }
    CountDown Attack() override {
        if (targets.empty()) return {};
        const CardPtr target = targets.front()->c;
        if (target->IsMonster() || target->IsRole()) return BaseWeapon::Attack();
        return Bbq(targets.front());
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const bool purifies = IntAttr("purityCount") > 0;
        return {"造成",
                {GetFinalVal(), RemarkTextColor::Buff},
                purifies ? "点伤害，净化攻击目标1个增益效果，增加视野，免疫冰冻。" : "点伤害，增加视野，免疫冰冻。"};
    }

  protected:
    std::vector<ViewPtr> ResetTarget(MoveDir dir) override {
        const RolePtr role = Owner();
        if (!role) return {};
        const CardPtr card = RunCards().GetBaseData(CardUtils::MoveToNext(role->Pos(), dir));
        const ViewPtr view = Board().GetCardView(card);
        if (!view || !view->isShow) return {};
        const auto food = std::dynamic_pointer_cast<BaseFood>(card);
        const bool isTarget = card->IsMonster() || card->IsRole() || (food && food->CanRoast());
        return isTarget ? std::vector{view} : std::vector<ViewPtr>();
    }
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        const ViewPtr view = views.front();
        const CardPtr target = view->c;
        Show().PlaySound("flash3");
        Show().PlayParticle("particleCampfire", view);
        if (const TagPtr burning = target->GetTag(TagIds::RanShao)) burning->TurnAdd(3);
        PurifyTag(target, TagIds::DongShang);
        const ValChangeResult result = ChangeValue(target, Hit(hurtVal, NatureType::Fire));
        if (result.changeVal < 0) Show().Shake(view);
        if (result.status == ResultStatus::Normal && IntAttr("purityCount") > 0) {
            const auto gains = target->GetTags(
                [](const BaseTag& tag) { return tag.CanPurify() && tag.GetTagType() == TagType::Buff; });
            if (const TagPtr gain = RandomTools::RandomOne(gains, &RunCards().Random)) {
                gain->Purify(true);
                Show().PlayParticle("particlePurify", view);
            }
        }
        return result.cd;
    }

  private:
    // Costs the fire nothing.
    CountDown Bbq(const ViewPtr& view) {
        const auto food = std::dynamic_pointer_cast<BaseFood>(view->c);
        if (!food || !food->CanRoast()) return {};
        Run().AddHistory();
        Show().PlaySound("flash3");
        Show().PlaySound("fire");
        Show().PlayParticle("particleCampfire", view);
        return food->Roast(Self()).End([self = Self(), role = Owner()] {
            if (self->GetFinalVal() <= 0) return role->SetWeapon(nullptr);
            EM::Send(WeaponValueChanged{role});
        });
    }
};

// The campfire's counterpart: freezes on and puts out.
class WaterBallCard : public BaseWeapon {
  public:
    using BaseWeapon::BaseWeapon;

    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override {
        const CountDown token = BaseWeapon::CardEffect(cardView, user);
        if (PurifyTag(user, TagIds::RanShao) && user == RoleCard::Me)
            Finds::Now().Achievement(AchieveIds::PutOutWithWaterBall);
        return token;
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"可以灭火，请随时做好灭火工作"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"免疫燃烧效果,造成", {GetFinalVal(), RemarkTextColor::Nerf}, "点伤害"};
    }

  protected:
    CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) override {
        const ViewPtr view = views.front();
        const CardPtr target = view->c;
        if (const TagPtr frozen = target->GetTag(TagIds::DongShang)) frozen->TurnAdd(3);
        PurifyTag(target, TagIds::RanShao);
        Show().PlaySound("waterBall");
        Show().PlayParticle("particleWaterSplash", view);
        const ValChangeResult result = ChangeValue(target, Hit(hurtVal, NatureType::Ice));
        if (result.changeVal < 0) Show().Shake(view);
        return result.cd;
    }
};

}  // namespace

std::vector<NormalCardClass> ElementalWeapons() {
    return {
        NormalCardClass::Of<BowCard>("equip.BowCard"),
        NormalCardClass::Of<CampfireCard>("equip.CampfireCard"),
        NormalCardClass::Of<WaterBallCard>("equip.WaterBallCard"),
    };
}

}  // namespace duskvale
