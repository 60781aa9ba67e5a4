#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/FragmentIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/DirtyBall.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

// The abandoned furnace. Its value is its heat. Lit with a torch it works for some turns, melts the cards beside it and
// throws what comes of them at a role.
class FeiQiDanLu : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        Show().RefreshDecorations(Self());
    }
    ValChangeResult DoValChange(const ValChangeInfo& info) override {
        ValChangeInfo change = info;
        const CardPtr source = info.changeSource;
        const bool isTorch = source && !source->IsRole() && !source->IsMonster() && source->Id() == CardIds::HuoBa;
        if (isTorch && state == State::Cold) {
            state = State::Refining;
            leftTurn = IntAttr("refineTurn");
            LogState();
            change.val = -IntAttr("subtractVal");
            const int heat = GetFinalVal() + change.val;
            if (heat > 0) Show().CardTalk(View(), "开始炼丹，丹炉余温：" + std::to_string(heat));
            Show().RefreshDecorations(Self());
        } else if (info.val < 0) {
            change.val = -IntAttr("allHurt");
        }
        return BaseMonster::DoValChange(change);
    }
    CountDown TurnEffect() override {
        if (state != State::Refining) return {};
        if (leftTurn <= 0) return Complete();
        Show().CardTalk(View(), "炼丹结束还需： " + std::to_string(leftTurn) + " 回合");
        --leftTurn;
        return {};
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) Finds::Now().Achievement(AchieveIds::FurnaceCooled);
        return BaseMonster::Die(changeInfo);
    }
    // The fire, and what it draws out of the cards beside it.
    std::vector<Decoration> Decorations() const override {
        if (state != State::Refining) return {};
        std::vector<Decoration> effects = {{"particleRefine", Pos(), {}, 1, {}, "refine"}};
        for (MoveDir dir : Sides) {
            if (const CardPtr card = Fuel(dir))
                effects.push_back({"particleAbsorb", card->Pos(), {}, 1, Pos(), "", card->BaseColor()});
        }
        return effects;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "巨物;所有对其伤害均为",
                {IntAttr("allHurt"), RemarkTextColor::Buff},
                "点;通过火把点燃并开始冶炼周围卡牌，每次冶炼降低",
                {IntAttr("subtractVal"), RemarkTextColor::Nerf},
                "点余温，余温为0时废弃"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("refineState", state);
        json.WriteOnly("isRefineSuccessful", false);  // what has come of it is no longer known
        json("leftTurn", leftTurn);
    }

  private:
    enum class State { Cold = 0, Refining = 1, Done = 2 };

    static constexpr MoveDir Sides[] = {MoveDir::Up, MoveDir::Down, MoveDir::Left, MoveDir::Right};

    // What it can melt on that side.
    CardPtr Fuel(MoveDir side) const {
        const CardPtr card = Run().GetBaseData(CardUtils::MoveToNext(Pos(), side));
        return card && !card->IsRole() && !card->IsBoss() ? card : nullptr;
    }
    static int Score(const BaseData& card) {
        switch (card.DataType()) {
            case CardType::Food:
            case CardType::Equip:
                return 2;
            case CardType::Prop:
            case CardType::Magic:
                return 3;
            case CardType::Special:
                return 4;
            default:
                return 1;
        }
    }
    void LogState() const { RunLog("CheckRefineState, refineState, left = ", static_cast<int>(state), ", ", leftTurn); }
    CountDown Complete() {
        state = State::Done;
        LogState();
        Show().PlaySound("refineCompleted");
        Show().PlayParticle("particleRefineCompleted", View());
        return Show().Wait(1).End([this, self = Self()] {
            state = State::Cold;
            Show().RefreshDecorations(self);
            Show().ShakeScreen(1, 0.25f);
            // Luck that must not move on the run's own, but falls the same when the run is played again.
            if (Aside().Next(100) < 95 || Run().player.fragments.contains(FragmentIds::FromFurnace)) {
                Show().CardTalk(View(), "完成");
            } else {
                Run().FoundFragment(FragmentIds::FromFurnace);
                Show().CardTalk(View(), "这是谁的碎纸片，别到处乱扔啊");
            }
            return Melt();
        });
    }
    CountDown Melt() {
        int score = 0;
        Volley::AtOnce([&] {
            for (MoveDir side : Sides) {
                // The end of one may have changed or killed the next.
                const CardPtr card = Fuel(side);
                if (!card) continue;
                score += Score(*card);
                card->ValChange(CausedBySoul(-card->GetFinalVal()));
            }
        });
        return Run().Settled().End([this, self = Self(), score] { return score > 0 ? ThrowOrb(score) : CountDown(); });
    }
    CountDown ThrowOrb(int score) {
        const RolePtr role = Run().GetAliveRandomRole();
        if (!role) return {};
        const int kind = score < 4 ? 0 : score < 7 ? 1 : score < 9 ? 2 : 3;
        constexpr Missile orbs[] = {Missile::DarkOrb, Missile::FireOrb, Missile::GreenOrb, Missile::Pearl};
        Show().PlaySound("bounce3");
        return Show().PlayMissile(orbs[kind], View(), Board().GetCardView(role)).End([this, self = Self(), kind, role] {
            Land(kind, role);
        });
    }
    void Land(int kind, const RolePtr& role) const {
        constexpr int strength = 5;
        constexpr int balls[] = {MonsterIds::DarkBall, MonsterIds::FireBall, MonsterIds::GreenBall};
        if (kind < 3) {
            const auto ball = std::dynamic_pointer_cast<DirtyBall>(CardFactory::CreateMonster(balls[kind], lv));
            if (ball) ball->Effect(role->Pos(), strength);
            return;
        }
        const NormalCardPtr pearl = CardFactory::CreateCard(CardIds::JingHuaBaoZhu);
        if (pearl) pearl->CardEffect(Board().GetCardView(role), role);
        Finds::Now().Achievement(AchieveIds::FurnaceMasterpiece);
    }

    State state = State::Cold;
    // Turns of work to come.
    int leftTurn = 0;
};

}  // namespace

std::vector<MonsterClass> Furnace() {
    return {MonsterClass::Of<FeiQiDanLu>("FeiQiDanLu")};
}

}  // namespace duskvale
