/*
 * Holds six independent monsters that hook into the same BaseMonster calls: Init draws a starting
 * count or value, TurnEffect changes the monster or moves it, and Die or DoHurtWhenEaten bends
 * what happens at the end. Their numbers come from attributes, and replacements are made by
 * CardFactory at the level of the monster they follow. They share no state, except that goblins
 * record their chosen cells in TurnTempData. ChangingMonsters lists the classes with their names.
 */
#include "game/data/config/CardTables.h"
#include "game/framework/widget/ColorUtil.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/TurnTempData.h"

// Monsters that do not stay as they are: they grow, return, expire, waver or wander.
namespace duskvale {
namespace {

constexpr engine::Color red{1, 0, 0, 1};

// A whole number between the bounds, both included.
int Between(int min, int max) {
    // Next leaves out its upper bound, hence the + 1: Between(2, 4) can give 2, 3 or 4. It draws
    // from the run, so a run must exist.
    return Run().Random.Next(min, max + 1);
}

std::string MonsterName(int id) {
    // An id without a table entry gives an empty name, so a remark can still be built.
    const MonsterVo* cfg = CardTables::GetMonster(id);
    return cfg ? cfg->monsterName : std::string();
}

// Becomes another monster after some turns.
class GrowthMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        if (BaseMapData::Instance) turnChange = Between(IntAttr("minTurn"), IntAttr("maxTurn"));
    }
    CountDown TurnEffect() override {
        // A count of 2 grows on the second call. The test is met only at exactly 0: a count that
        // starts at 0 steps to -1 and misses it, so minTurn has to be at least 1. If no monster
        // can be created, there is no second try.
        if (--turnChange != 0) return {};
        const MonsterPtr grown = CardFactory::CreateMonster(IntAttr("growId"), lv);
        // Fetched before ReplaceCard, while this card still has its place on the board.
        const ViewPtr view = View();
        if (grown && Run().ReplaceCard(Self(), grown) && view) {
            Board().DoReplaceEffect(view, grown, red);
        }
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                {turnChange, RemarkTextColor::Buff},
                "回合后成长为",
                {MonsterName(IntAttr("growId")), RemarkTextColor::Nerf}};
    }

  private:
    int turnChange = 0;
};

// Another monster takes its place when it is killed, but not when it is stepped on.
class DeadCallMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (isDead || changeInfo.way == ChangeWay::Move) return BaseMonster::Die(changeInfo);
        // The view is looked up by cell before the base Die runs, so that the newcomer's effect
        // can use it afterwards.
        const ViewPtr view = Board().GetCellView(Pos());
        BaseMonster::Die(changeInfo);
        const MonsterPtr called = CardFactory::CreateMonster(IntAttr("growId"), lv);
        // The order of the tests matters: the replacement is made even when there is no view, and
        // only the effect, sound and wait are then left out.
        if (!called || !Run().ReplaceCard(Self(), called) || !view) return {};
        Enter(view, called);
        if (const std::string* sound = CfgAttr<std::string>("effectSound"); sound && !sound->empty()) {
            Show().PlaySound(*sound);
        }
        return Show().Wait(static_cast<float>(DoubleAttr("effectTime")));
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "死亡后召唤", {MonsterName(IntAttr("growId")), RemarkTextColor::Nerf}};
    }

  private:
    // The effect is "replaceInCard", with or without a colour ("replaceInCard:#00FF00"), or the name of particles.
    void Enter(const ViewPtr& view, const MonsterPtr& called) const {
        const std::string* effect = CfgAttr<std::string>("effectName");
        // Fast mode and a missing effect name share the plain path: the view takes the new card's
        // data and is shown at once.
        if (BaseMapData::isFastMode || !effect || effect->empty()) {
            Board().SetData(view, called);
            Board().Show(view);
        } else if (effect->starts_with("replaceInCard")) {
            const std::size_t colon = effect->find(':');
            const std::string code = colon == std::string::npos ? "" : effect->substr(colon + 1);
            const engine::Color color = ColorUtil::FormString(code);
            // A colour of all zeros counts as none given and yields to DissolveEdge.
            Board().DoReplaceEffect(view, called, color == engine::Color{0, 0, 0, 0} ? DissolveEdge : color);
        } else {
            Show().PlayParticle(effect->c_str(), view);
        }
    }
};

// Dies by itself after some turns.
class AutoDeadMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        // A count that is already set is kept, so running Init again does not draw a new lifetime.
        if (BaseMapData::Instance && nowTurn == 0) nowTurn = Between(IntAttr("minTurn"), IntAttr("maxTurn"));
    }
    CountDown TurnEffect() override {
        // A count of 3 waits at 2 and 1 and acts on the third call. Unlike GrowthMonster's test,
        // this one also holds below 0, so a monster that survives its end tries again next turn.
        if (--nowTurn > 0) return {};
        PlaySound(CfgAttr<SoundPlayCfgVo>("sound"));
        if (const std::string* talk = CfgAttr<std::string>("talk"); talk && !talk->empty()) {
            Show().CardTalk(View(), *talk);
        }
        // Takes off the whole current value through ValChange instead of calling Die directly.
        ValChange(CausedBySoul(-GetFinalVal()));
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), {nowTurn, RemarkTextColor::Buff}, "回合后死亡"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("nt", nowTurn);
    }

  private:
    int nowTurn = 0;
};

// Another value every turn. Some are reborn where they die.
class RandomValMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void Init(const std::vector<int>& param) override {
        BaseMonster::Init(param);
        if (BaseMapData::isGaming) Change();
    }
    CountDown TurnEffect() override {
        Change();
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        // Returning here on a second call keeps one death from producing two successors.
        if (isDead) return {};
        BaseMonster::Die(changeInfo);
        // One that dies of its very first value has no place to come back to.
        BaseMapData& run = Run();
        if (!IsReborn() || run.GetBaseData(Pos(), true).get() != this) return {};
        // The successor has the same Id and level, but its Init draws a value of its own. Should
        // that value kill it before it is placed, the test above finds another card in the cell
        // and the chain stops.
        run.AddCard(CardFactory::CreateMonster(Id(), lv), Pos());
        return {};
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), IsReborn() ? "攻击力不稳定，并重生。" : "攻击力不稳定。"};
    }

  private:
    bool IsReborn() const { return IntAttr("isReborn") == 1; }
    void Change() {
        const int next = Between(IntAttr("minHurt"), IntAttr("maxHurt"));
        // The difference is applied, not the number itself: at value 7 a draw of 3 becomes a
        // change of -4.
        ValChange(CausedBySoul(next - GetFinalVal()));
    }
};

// Never hits with all it has.
class RandomHurtMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    ValChangeResult DoHurtWhenEaten(const CardPtr& user) override {
        // The bound is left out here too, so a value of 5 hurts for 0 to 4.
        const int hurt = Dice().Next(GetFinalVal());
        return ChangeValue(user, Caused(-hurt));
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "对攻击者造成最高", {GetFinalVal(), RemarkTextColor::Nerf}, "点伤害"};
    }
};

// The goblin: turns up beside the roles, and sometimes forgets to bite.
class GeBuLinMonster : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown TurnEffect() override {
        BaseMapData& run = Run();
        // The draw lies below 1, so movePro is the share of turns on which it moves: 0.3 means
        // about three in ten, 0 means none and 1 means every turn.
        if (Dice().NextDouble() >= DoubleAttr("movePro")) return {};
        const RolePtr role = run.GetAliveRandomRole();
        if (!role) return {};
        // Two goblins do not choose the same place in one turn.
        const std::vector<CardPtr> near = run.GetBaseData([&role](const BaseData& card) {
            return Distance(card, *role) == 1 && !TurnTempData::CheckData(TurnTempData::GeBuLin, card.Pos());
        });
        if (near.empty()) return {};
        const CardPtr other = RandomTools::RandomOne(near, &Dice());
        // The cell is recorded before the exchange, while other still stands in it; afterwards Pos
        // would no longer name the cell being taken.
        TurnTempData::AddData(TurnTempData::GeBuLin, other->Pos());
        return CardUtils::CardExchange(Self(), other);
    }
    ValChangeResult DoHurtWhenEaten(const CardPtr& user) override {
        // A draw below savePro spares the eater; otherwise the usual damage applies. With savePro
        // at 0 the first path cannot occur, and the remark below then leaves it out.
        if (Dice().NextDouble() >= DoubleAttr("savePro")) return BaseMonster::DoHurtWhenEaten(user);
        return Harmless(*user);
    }
    ColorTexts GetRemark_ZH_CN() const override { return {"emm..有时会犯迷糊"}; }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        ColorTexts text = {GetGroupName(), "有几率瞬移到玩家附近，"};
        if (DoubleAttr("savePro") > 0) return text += {"死亡时有一定几率不造成伤害"};
        return text += BaseMonster::GetSkillRemark_ZH_CN();
    }
};

}  // namespace

std::vector<MonsterClass> ChangingMonsters() {
    return {
        MonsterClass::Of<GrowthMonster>("GrowthMonster"),
        MonsterClass::Of<DeadCallMonster>("DeadCallMonster"),
        MonsterClass::Of<AutoDeadMonster>("AutoDeadMonster"),
        MonsterClass::Of<RandomValMonster>("RandomValMonster"),
        MonsterClass::Of<RandomHurtMonster>("RandomHurtMonster"),
        MonsterClass::Of<GeBuLinMonster>("GeBuLinMonster"),
    };
}

}  // namespace duskvale
