#include <cmath>

#include "game/data/config/GuideVo.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnTempData.h"

// Three small apes make a big one, and three big ones call their king.
namespace duskvale {
namespace {

// How many merge, and the mark that one merge is enough for a turn.
constexpr int troop = 3;
const std::string mergeKey = "35";

class Ape : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    // Cheers for the king.
    void Cheer() const {
        // Drawn apart: it may be shown more than once.
        const float delay = static_cast<float>(RandomTools::Next(100)) / 100;
        const int voice = RandomTools::Next(3) + 1;
        Show().Wait(delay).End([view = View(), voice] {
            Show().CardTalk(view, "守护墩墩王，吼～吼～吼～");
            Show().PlayVoice("monkey" + std::to_string(voice));
        });
    }
};

void GiveBananas(const RolePtr& role, const Spot& from) {
    for (int i = 0; i < 3; ++i) Board().AddHandCard(role, CardFactory::CreateCard(CardIds::XiangJiao), from);
}

// Steals bananas, and throws something else where there are none.
class XiaoYuanDunDun : public Ape {
  public:
    using Ape::Ape;

    CountDown TurnEffect() override {
        const std::vector<CardPtr> apes = CardUtils::CheckCombine(Self(), troop, mergeKey);
        if (static_cast<int>(apes.size()) < troop) return Attack();
        TurnTempData::AddData(TurnTempData::Combine, mergeKey);
        Show().PlayVoice("monkey2");
        for (const CardPtr& ape : apes) {
            Show().PlayParticle("particleNotice", Spot(Board().GetCardView(ape), Spot::View, {0, 75}));
        }
        return Show().Wait(0.7f).End([apes, level = lv] {
            return CardUtils::CardCombine(apes, troop, mergeKey, [level](const CardPtr& middle) {
                Run().AddCard(CardFactory::CreateMonster(MonsterIds::BigApe, level), middle->Pos());
            });
        });
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        const ColorText hurt = {IntAttr("addHurt"), RemarkTextColor::Nerf};
        const ColorText banana = {"香蕉", RemarkTextColor::Special};
        if (!BaseMapData::InChapter())
            return {GetGroupName(), "3只小猿墩墩合成大猿墩墩，随机向一个玩家扔大便，造成", hurt, "点伤害"};
        return {GetGroupName(), "3只小猿墩墩合成大猿墩墩，偷取玩家的",
                banana,         "并向没有",
                banana,         "的玩家扔大便，造成",
                hurt,           "点伤害"};
    }

  private:
    CountDown Attack() {
        const RolePtr me = RoleCard::Me;
        // In a match both sides must see the same, also whose own role has just died.
        if (!me || (me->isDead && !BaseMapData::InMatch())) return {};
        if (Dice().NextDouble() > DoubleAttr("attackRate")) return {};
        if (BaseMapData::InMatch()) {
            const float delay = ThrowDelay();
            const RolePtr role = Run().GetAliveRandomRole();
            return role ? ThrowDung(role, delay) : CountDown();
        }
        std::vector<NormalCardPtr> bananas = me->handCards;
        std::erase_if(bananas, [](const NormalCardPtr& card) { return card->Id() != CardIds::XiangJiao; });
        if (bananas.empty()) return ThrowDung(me, ThrowDelay());
        return Steal(RandomTools::RandomOne(bananas, &Dice()));
    }
    static float ThrowDelay() { return static_cast<float>(std::fmod(Dice().NextDouble(), 0.3f)); }
    CountDown ThrowDung(const RolePtr& role, float delay) const {
        return Show()
            .Wait(delay)
            .End([this, self = Self(), role] {
                Show().PlaySound("throwThing");
                return Show().PlayMissile(Missile::Dung, View(), Board().GetCardView(role));
            })
            .End([this, self = Self(), role] {
                Show().PlaySound("crush");
                Show().PlayParticle("particleDirtyExplosion", Board().GetCardView(role));
                if (role->isDead) return;
                ChangeValue(role,
                            Caused(-IntAttr("addHurt"), ChangeType::Physical, NatureType::None, ChangeWay::Distance));
                if (role->isDead && !BaseMapData::InMatch()) Finds::Now().Achievement(AchieveIds::KilledByApeDung);
            });
    }
    CountDown Steal(const NormalCardPtr& banana) const {
        const RolePtr me = RoleCard::Me;
        Run().RemoveHandCard(me, banana);
        Say("monster.xiaoyuandundun.talk1_", 6);
        Show().PlaySound("throwThing");
        const ValChangeInfo meal(banana, banana->GetFinalVal(), me, ChangeType::Soul, NatureType::None,
                                 ChangeWay::Space);
        return Show().PlayMissile(Missile::Banana, Board().GetCardView(me), View()).End([self = Self(), meal] {
            Show().PlaySound("food1");
            Show().PlayEffect(CardEffectName::Heal, Board().GetCardView(self));
            ChangeValue(self, meal);
        });
    }
};

class DunDunWang : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    void InitVal(const std::vector<int>& param) override {
        BaseMonster::InitVal(param);
        TakeTheLevel();
    }
    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        TakeTheLevel();
    }
    // Slips away as soon as it has been seen, until its people call it or it grows curious. Then it feeds the wounded
    // of them.
    CountDown TurnEffect() override {
        if (BaseMapData::InChapter() && !talked) {
            BossHide();
            return {};
        }
        if (isHide) {
            if (++hiddenTurns >= patience) ComeOut();
            return {};
        }
        if (Dice().NextDouble() > DoubleAttr("bananaRate")) return {};
        const auto apes =
            Run().GetMonsters([](const BaseMonster& ape) { return ape.SubType() == MonsterManager::DunDunGroup; });
        if (apes.empty()) return {};
        Show().PlaySound("throwThing");
        Show().CardTalk(View(), "孩儿们，来～～～加点餐");
        Show().PlayVoice("monkey5");
        Volley volley;
        for (const MonsterPtr& ape : apes) {
            if (ape.get() == this) continue;
            const CountDown flight = Show().PlayMissile(Missile::Banana, View(), Board().GetCardView(ape));
            volley.Add(flight, [ape, meal = CausedBySoul(IntAttr("bananaVal"))] {
                Show().PlaySound("food1");
                Show().PlayEffect(CardEffectName::Heal, Board().GetCardView(ape));
                if (ape->ExtraVal() < 0) ChangeValue(ape, meal);
            });
        }
        return volley.End();
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead && BaseMapData::InChapter()) {
            Run().BossModeSuc(std::static_pointer_cast<BaseMonster>(Self()));
            Finds::Now().Achievement(AchieveIds::ApeKing);
            const auto people = Run().GetMonsters([](const BaseMonster& ape) {
                return ape.Id() == MonsterIds::SmallApe || ape.Id() == MonsterIds::BigApe;
            });
            if (people.empty()) Finds::Now().Achievement(AchieveIds::ApeKingWasTheLast);
        }
        return BaseMonster::Die(changeInfo);
    }
    void GuideCall(const std::string& function, GuideVo& step) override {
        if (function == "BossHide") BossHide();
        if (function == "XiaoDunDunShow") XiaoDunDunShow(step);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "有几率给场上所有猿墩墩喂香蕉，每根香蕉恢复",
                {IntAttr("bananaVal"), RemarkTextColor::Buff},
                "点生命"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("hide", isHide);
        json("talk", talked);
        json("ht", hiddenTurns);
    }

    // Another king has come, and does not hide.
    void Challenge() { talked = true; }
    // The big apes have called it out of hiding.
    void Reveal(Cell cell) {
        isHide = false;
        Run().RemoveFromHideCard(Self());
        Run().AddCard(Self(), cell);
        for (const RolePtr& role : Run().GetRoles()) {
            Show().CardTalk(Board().GetCardView(role), "出现了，出现了，就是它，别让它跑了!");
        }
    }
    // At the next redraw it may find itself beside another king. They go to settle it, and leave the level to the
    // player.
    void AwaitRival() {
        EM::AddOnce<BoardRedrawn>({}, [self = Self()] {
            if (Run().GetCardByDataId(self->dataId) == self) std::static_pointer_cast<DunDunWang>(self)->MeetRival();
        });
    }

    // Off the board, among the run's hidden cards.
    bool isHide = false;

  private:
    void TakeTheLevel() {
        if (BaseMapData::isGaming) Run().SetBoss(std::static_pointer_cast<BaseMonster>(Self()));
    }
    void BossHide() {
        if (talked) return;
        talked = isHide = true;
        const Cell cell = Pos();
        Run().RemoveCard(Self());
        Run().AddIntoHideCard(Self());
        if (const CardPtr next = Run().cardGenerator->GetNextToMap()) Run().AddCard(next, cell);
        // Who comes into its place acts on its neighbours at once, and the next in turn meets them changed.
        Run().Follow(Board().Refresh(50));
    }
    // Lets the guide point at some of its people.
    static void XiaoDunDunShow(GuideVo& step) {
        step.focus.clear();
        for (const MonsterPtr& ape :
             Run().GetMonsters([](const BaseMonster& ape) { return ape.Id() == MonsterIds::SmallApe; })) {
            if (step.focus.size() == troop) break;
            step.focus.push_back(ape->row * BaseMapData::ColCount + ape->col + 1);
            if (const auto subject = std::dynamic_pointer_cast<Ape>(ape)) subject->Cheer();
        }
    }
    // Takes the place of another card.
    void ComeOut() {
        const std::vector<CardPtr> places = LivingCards([](const BaseData& card) { return !card.IsBoss(); });
        if (places.empty()) return;
        const CardPtr place = RandomTools::RandomOne(places, &Dice());
        Run().RemoveCard(place);
        Reveal(place->Pos());
    }
    void MeetRival() const {
        if (!BaseMapData::InChapter()) return;
        const std::vector<MonsterPtr> kings =
            Run().GetMonsters([](const BaseMonster& ape) { return dynamic_cast<const DunDunWang*>(&ape) != nullptr; });
        if (kings.size() < 2) return;
        struct Line {
            float second;
            const char* text;
        };
        constexpr int frames = 120;
        const auto speak = [](const ViewPtr& view, Line line) {
            Show().Wait(line.second).End([view, line] { Show().CardTalk(view, line.text, frames); });
        };
        const auto leave = [](const ViewPtr& view, float second) {
            Show().Wait(second).End([view] { CardUtils::CardDisappear(view); });
        };
        for (const MonsterPtr& king : kings) {
            const ViewPtr view = Board().GetCardView(king);
            speak(view, {0, "你是谁!?"});
            speak(view, {2, "你怎么戴着我的皇冠!?你是想挑战我吗？"});
            if (king.get() == this) {
                speak(view, {4, "入侵者,今天暂且放你一马,我先处理这冒牌货"});
                speak(view, {6, "冒牌货，走吧！我接受你的挑战"});
                leave(view, 7);
            } else {
                speak(view, {8, "你说谁是冒牌货，你别走！"});
                leave(view, 9);
            }
        }
        speak(Board().GetCardView(RoleCard::Me), {10, "你们别走,我的纸片还没给我!"});
        Show().Wait(11).End([hold = Board().HoldMovie()]() mutable {
            hold.Release();
            // They take the following level with them.
            ++Run().mapLevel;
            Run().NextLevel();
        });
    }

    static constexpr int patience = 6;
    // It hides only once.
    bool talked = false;
    int hiddenTurns = 0;
};

class DaYuanDunDun : public Ape {
  public:
    using Ape::Ape;

    void OnShow(const ViewPtr& view) override {
        Ape::OnShow(view);
        if (Run().mapLevel % 10 == 0) Cheer();
    }
    CountDown TurnEffect() override {
        const std::vector<CardPtr> apes = CardUtils::CheckCombine(Self(), troop, mergeKey);
        if (static_cast<int>(apes.size()) < troop) return {};
        // Outside of chapters one merge a turn is not enough.
        return CardUtils::CardCombine(apes, troop, BaseMapData::InChapter() ? mergeKey : "75",
                                      [this, self = Self()](const CardPtr& middle) { CombineSuc(middle->Pos()); });
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        const RolePtr killer = isDead ? nullptr : AsRole(changeInfo.sourceOwner);
        if (killer && Dice().NextDouble() < DoubleAttr("rate")) GiveBananas(killer, View());
        return Ape::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "3只大猿墩墩召唤墩墩王，死亡时有机会赠予玩家3根", {"香蕉", RemarkTextColor::Buff}};
    }

  private:
    void CombineSuc(Cell cell) const {
        if (!BaseMapData::InChapter()) {
            for (const RolePtr& role : Run().GetRoles()) GiveBananas(role, View());
            return;
        }
        const auto king = std::dynamic_pointer_cast<DunDunWang>(Run().Boss());
        if (!king || king->Id() != MonsterIds::ApeKing) return;
        if (king->isHide) return king->Reveal(cell);
        const auto rival = std::static_pointer_cast<DunDunWang>(CardFactory::CreateMonster(MonsterIds::ApeKing, lv));
        rival->Challenge();
        Run().AddCard(rival, cell);
        king->AwaitRival();
    }
};

}  // namespace

std::vector<MonsterClass> Apes() {
    return {
        MonsterClass::Of<XiaoYuanDunDun>("XiaoYuanDunDun"),
        MonsterClass::Of<DaYuanDunDun>("DaYuanDunDun"),
        MonsterClass::Of<DunDunWang>("DunDunWang"),
    };
}

}  // namespace duskvale
