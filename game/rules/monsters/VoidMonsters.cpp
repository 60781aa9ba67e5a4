#include <algorithm>

#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/MonsterFamilies.h"
#include "game/rules/run/CardsOfRun.h"
#include "game/rules/run/EventHandlerProxy.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/tags/TagIds.h"

// Creatures of the void: the two giants, and the rift.
namespace duskvale {
namespace {

void Curse(const CardPtr& card, const std::vector<int>& params = {}) {
    if (!card->isDead && !card->HasTag(TagIds::ZuZhou)) card->AddTag(TagIds::ZuZhou, 5, true, params);
}

class VoidGiant : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

  protected:
    std::vector<RolePtr> RolesBeside() const {
        return RunCards().GetRoles([this](const RoleCard& role) { return Distance(*this, role) == 1; });
    }
    void Talk(const char* line) const { Show().CardTalk(View(), line); }

    // Lunges at the roles beside it, one after the other.
    CountDown Strike(const char* words, bool curses) const {
        if (!View()) return {};
        Volley volley;
        for (const RolePtr& role : RolesBeside()) {
            const auto reach = [this, self = Self(), role, words] {
                Show().PlaySound("flash3");
                return Show().PlayLunge(View(), Board().GetCardView(role), 0.25f).End([this, self, words] {
                    Talk(words);
                    return Show().Wait(0.25f);
                });
            };
            volley.Add(Show().Wait(0.5f * static_cast<float>(volley.Count())).End(reach),
                       [this, self = Self(), role, curses] { return Land(role, curses); });
        }
        return volley.End();
    }

  private:
    CountDown Land(const RolePtr& role, bool curses) const {
        Show().PlaySound("flash9");
        Show().PlayParticle("particleDarkHurt", Board().GetCardView(role));
        const CountDown after =
            ChangeValue(role, Caused(-IntAttr("attackAHurt"), ChangeType::Physical, NatureType::Dark)).cd;
        if (curses) Curse(role);
        return after;
    }
};

// The void swordsman calls evil eyes, shoots and strikes.
class XuKongJianShi : public VoidGiant {
  public:
    using VoidGiant::VoidGiant;

    CountDown TurnEffect() override {
        const double draw = Dice().NextDouble();
        if (draw < 0.3f) return CallEye();
        if (draw < 0.8f) return Shoot();
        return Strike("monster.xukongjianshi.talk1", false);
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) Finds::Now().Achievement(AchieveIds::VoidSwordsman);
        return VoidGiant::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {"巨物；召唤邪眼；平A攻击造成",
                {IntAttr("attackAHurt"), RemarkTextColor::Nerf},
                "点伤害；对玩家造成",
                {IntAttr("attackBHurt"), RemarkTextColor::Nerf},
                "点远程伤害并诅咒"};
    }

  private:
    CountDown CallEye() const {
        const auto eyes =
            RunCards().GetMonsters([](const BaseMonster& monster) { return monster.Id() == MonsterIds::EvilEye; });
        const auto hosts = RunCards().GetMonsters(
            [](const BaseMonster& monster) { return monster.Id() != MonsterIds::EvilEye && !monster.IsBoss(); });
        if (static_cast<int>(eyes.size()) >= IntAttr("maxCallMonsterCount") || hosts.empty()) return {};
        const MonsterPtr host = RandomTools::RandomOne(hosts, &Dice());
        const ViewPtr view = Board().GetCardView(host);
        const MonsterPtr eye = CardFactory::CreateMonster(MonsterIds::EvilEye);
        if (!eye || !RunCards().ReplaceCard(host, eye)) return {};
        Show().PlaySound("magicPath3");
        Show().PlayParticle("particleDarkExplosionPurple", view);
        Talk("monster.xukongjianshi.talk2");
        return Board().DoReplaceEffect(view, eye, {1, 0, 1, 1});
    }
    CountDown Shoot() const {
        const RolePtr role = RunCards().GetAliveRandomRole();
        if (!role) return {};
        Show().PlaySound("magic16");
        const CountDown flight = Show().PlayTail("particleDarkTail", View(), Board().GetCardView(role), 0.5f);
        return flight.End([this, self = Self(), role] {
            Show().PlaySound("flash9");
            Show().PlayParticle("particleDarkExplosionNormal", Board().GetCardView(role));
            ChangeValue(role,
                        Caused(-IntAttr("attackBHurt"), ChangeType::Physical, NatureType::Dark, ChangeWay::Distance));
            Curse(role, {5});
            Talk("monster.xukongjianshi.talk3");
        });
    }
};

// The void walker puts out lights, curses and keeps its distance.
class XuKongXingZhe : public VoidGiant {
  public:
    using VoidGiant::VoidGiant;

    CountDown TurnEffect() override {
        const double draw = Dice().NextDouble();
        if (draw < 0.1f) return PutOutLight();
        if (draw < 0.3f) return Burst();
        if (draw < 0.75) return Flee();
        return Strike("monster.xukongxingzhe.talk2", true);
    }
    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) Finds::Now().Achievement(AchieveIds::VoidWalker);
        return VoidGiant::Die(changeInfo);
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(),
                "巨物；清除玩家照明；诅咒攻击，主动攻击附近玩家造成",
                {IntAttr("attackAHurt"), RemarkTextColor::Nerf},
                "点伤害；对距离",
                {IntAttr("attackBRange"), RemarkTextColor::Buff},
                "以内的生物造成",
                {IntAttr("attackBHurt"), RemarkTextColor::Nerf},
                "点伤害；会主动远离玩家"};
    }

  private:
    CountDown PutOutLight() const {
        const RolePtr role = RunCards().GetAliveRandomRole();
        if (!role || !role->HasTag(TagIds::FaGuang)) return {};
        Show().PlaySound("magic4");
        Show().PlayParticle("particleDarkPurify", Board().GetCardView(role));
        role->RemoveTag(TagIds::FaGuang);
        Talk("monster.xukongxingzhe.talk1");
        return {};
    }
    CountDown Burst() const {
        const int range = IntAttr("attackBRange");
        const auto targets = RunCards().GetBaseData([this, range](const BaseData& card) {
            return !card.isDead && (card.IsRole() || (card.IsMonster() && Distance(*this, card) <= range));
        });
        Show().PlayParticle("particleAttackCircle1", View());
        Show().PlaySound("magicPath2");
        return Show().Wait(0.5f).End([this, self = Self(), targets] {
            if (targets.empty()) return;
            const ValChangeInfo hit =
                Caused(-IntAttr("attackBHurt"), ChangeType::Magic, NatureType::Dark, ChangeWay::Space);
            Show().PlaySound("flash9");
            Volley::AtOnce([&] {
                for (const CardPtr& target : targets) {
                    Show().PlayParticle("particleDarkExplosionNormal", Board().GetCardView(target));
                    ChangeValue(target, hit);
                    Curse(target);
                }
            });
            Talk("monster.xukongxingzhe.talk3");
        });
    }
    CountDown Flee() const {
        const std::vector<RolePtr> near = RolesBeside();
        if (near.empty()) return {};
        const CardPtr target = FarthestFrom(*RandomTools::RandomOne(near, &Dice()));
        if (!target) return {};
        return CardUtils::CardExchange(Self(), target).End([this, self = Self()] {
            Talk("monster.xukongxingzhe.talk4");
        });
    }
};

// The rift draws its strength from all dark creatures, to which it is linked.
class XuKongLieFeng : public BaseMonster {
  public:
    using BaseMonster::BaseMonster;

    CountDown Die(const ValChangeInfo& changeInfo) override {
        if (!isDead) RunLog("虚空裂缝死亡", static_cast<int>(Linked().size()), " ", dataId);
        if (!isDead && !Linked().empty()) Finds::Now().Achievement(AchieveIds::VoidRiftCutOff);
        return BaseMonster::Die(changeInfo);
    }
    void LoadSuc() override {
        BaseMonster::LoadSuc();
        // Whoever fell in a step that was taken back stands again.
        links.clear();
    }
    std::vector<Decoration> Decorations() const override {
        std::vector<Decoration> belts;
        if (isDead) return belts;
        for (const MonsterPtr& monster : Linked()) belts.push_back({"lightBolt2", Pos(), {}, 1, monster->Pos()});
        return belts;
    }
    ColorTexts GetSkillRemark_ZH_CN() const override {
        return {GetGroupName(), "灵魂链接所有黑暗生物，数值为所有连接生物数值总和"};
    }
    void Members(engine::JsonMembers& json) override {
        BaseMonster::Members(json);
        json("addBuffVal", addBuffVal);
    }

  protected:
    void Listen() override {
        static const auto draw = [](const CardPtr& card) { static_cast<XuKongLieFeng&>(*card).Draw(); };
        static EventHandlerProxy<BoardRedrawn> redraws(draw);
        static EventHandlerProxy<CardValChangeData> changes([](const CardPtr& card, const CardValChangeData& change) {
            if (IsLinkable(*change.card)) draw(card);
        });
        redraws.AddCard(Self());
        changes.AddCard(Self());
    }
    void OnShow(const ViewPtr& view) override {
        BaseMonster::OnShow(view);
        Show().PlaySound("magic14");
    }

  private:
    static bool IsLinkable(const BaseData& card) {
        return card.IsMonster() && card.SubType() == MonsterManager::DarkGroup && !card.IsBoss();
    }
    std::vector<MonsterPtr> Linked() const {
        return RunCards().GetMonsters(
            [this](const BaseMonster& monster) { return IsLinkable(monster) && monster.Id() != Id(); });
    }
    void Draw() {
        if (isDead) return;
        TearLinks();
        int sum = 0;
        for (const MonsterPtr& monster : Linked()) {
            // An endless run's masters are linked, but give nothing.
            if (monster->MonsterType == duskvale::MonsterType::Normal) sum += monster->GetFinalVal();
        }
        const int more = sum - addBuffVal;
        addBuffVal = sum;
        RunLog("虚空裂缝：", dataId, " ", more);
        ValChange(CausedBySoul(more));
        Show().RefreshDecorations(Self());
    }

    // It is seen and heard when one of the others falls.
    void TearLinks() {
        for (const auto& [monster, cell] : links) {
            if (!monster->isDead) continue;
            Show().PlaySound("magic13");
            Show().PlayParticle("particleDarkSpark", Board().GetCellView(cell), 1);
        }
        links.clear();
        for (const MonsterPtr& monster : Linked()) links.emplace_back(monster, monster->Pos());
    }

    // The part of its value that the others give.
    int addBuffVal = 0;
    // Those that were last seen linked, and where.
    std::vector<std::pair<MonsterPtr, Cell>> links;
};

}  // namespace

std::vector<MonsterClass> VoidMonsters() {
    return {
        MonsterClass::Of<XuKongJianShi>("XuKongJianShi"),
        MonsterClass::Of<XuKongXingZhe>("XuKongXingZhe"),
        MonsterClass::Of<XuKongLieFeng>("XuKongLieFeng"),
    };
}

}  // namespace duskvale
