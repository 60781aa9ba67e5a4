/*
 * Drives a monster that acts on a countdown and is hurt through an event. TurnEffect strikes all
 * living roles and then heals her once, while Listen passes crystal results to Combined, which
 * either counts a failure or damages her. The counters gathered on both paths are read in Die,
 * where they decide the extra achievements.
 */
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// The witch takes a card out of every hand, or life where there is none, and heals herself. Crystals hurt her.
class ZuZhouNvWu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        cdLeft = IntAttr("cardCd");
    }
    CountDown TurnEffect() override {
        --cdLeft;
        // The countdown runs on under the tag XuanYun, so her act is only put off: she acts on the
        // first turn without it. With cardCd 3 and no tag, the count goes 2, 1, 0 and she acts on
        // the third turn.
        if (HasTag(TagIds::XuanYun) || cdLeft >= 1) return {};
        cdLeft = IntAttr("cardCd");
        const int hurt = IntAttr("hurt");
        const auto roles = Run().GetRoles([](const RoleCard& role) { return !role.isDead; });
        if (roles.empty()) return {};
        for (const RolePtr& role : roles) {
            if (role->handCards.empty()) {
                Show().PlayEffect(CardEffectName::Hurt, Board().GetCardView(role), 0.75f);
                ChangeValue(role, Caused(-hurt, ChangeType::Physical, NatureType::None, ChangeWay::Space));
            } else {
                Run().RemoveHandCard(role, RandomTools::RandomOne(role->handCards, &Dice()));
                if (role == RoleCard::Me) ++_loseCardTotal;
            }
        }
        const int maxHp = IntAttr("maxHp");
        // She heals by hurt once, however many roles were struck. _reachMax needs a heal that
        // starts below maxHp and ends at or above it, so merely starting out at full value does
        // not count.
        if (GetFinalVal() < maxHp) {
            ChangeValue(Self(), CausedBySoul(hurt));
            if (GetFinalVal() >= maxHp) _reachMax = true;
        }
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) {
            Finds::Now().Achievement(AchieveIds::CurseWitch);
            // The two extra achievements also need the local role to exist and be alive; the first
            // is granted either way. All are settled before the base Die, while isDead is still
            // false.
            const bool survived = RoleCard::Me && !RoleCard::Me->isDead;
            if (survived && _errorCount == 0) Finds::Now().Achievement(AchieveIds::CurseWitchNoWrongCrystal);
            if (survived && _reachMax) Finds::Now().Achievement(AchieveIds::CurseWitchFullyHealed);
        }
        return BaseMonster::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const int hurt = IntAttr("hurt");
        return {GetGroupName(),
                "每",
                IntAttr("cardCd"),
                "合摧毁玩家1张手牌，没有手牌则对玩家造成",
                {hurt, RemarkTextColor::Nerf},
                "点伤害并增加女巫自身",
                {hurt, RemarkTextColor::Buff},
                "点生命值(最高",
                IntAttr("maxHp"),
                "点)；\n每一个成功的水晶配方都会对女巫造成额外",
                {IntAttr("crystalHurt"), RemarkTextColor::Nerf},
                "点伤害。"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        for (const char* strength : {"hurt", "maxHp", "cardCd", "crystalHurt"}) {
            // These attributes are written for readers of the json and not loaded back; the code
            // asks IntAttr each time.
            json.WriteOnly(strength, IntAttr(strength));
        }
        json("lct", _loseCardTotal);
        json("ec", _errorCount);
        json("rMax", _reachMax);
        json("cl", cdLeft);
    }

  protected:
    void Listen() override {
        // The static proxy is shared by all monsters of this class, and each one registers itself.
        static EventHandlerProxy<CrystalCombineData> crystals(
            [](const CardPtr& card, const CrystalCombineData& result) {
                static_cast<ZuZhouNvWu&>(*card).Combined(result.success);
            });
        crystals.AddCard(Self());
    }

  private:
    void Combined(bool success) {
        // A failure counts for any registered card, but a success hurts only a living one whose Id
        // is CurseWitch. The damage names the local role as its source.
        if (!success) {
            ++_errorCount;
        } else if (!isDead && Id() == MonsterIds::CurseWitch) {
            const CardPtr me = RoleCard::Me;
            Show().PlaySound("blade2");
            Show().PlayEffect(CardEffectName::Blade, View(), 1.5f);
            ChangeValue(Self(),
                        {me, -IntAttr("crystalHurt"), me, ChangeType::Soul, NatureType::None, ChangeWay::Space});
        }
    }

    // Turns until she acts.
    int cdLeft = 0;
    // Cards that the local player has lost, and crystals wasted, while she lived.
    int _loseCardTotal = 0;
    int _errorCount = 0;
    // She has healed completely at least once.
    bool _reachMax = false;
};

}  // namespace

std::vector<MonsterClass> CurseWitch() {
    return {MonsterClass::Of<ZuZhouNvWu>("ZuZhouNvWu")};
}

}  // namespace duskvale
