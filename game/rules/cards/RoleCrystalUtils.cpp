#include "game/rules/cards/RoleCrystalUtils.h"

#include <algorithm>
#include <stdexcept>

#include "game/data/ids/CardIds.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/cards/RuleTools.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

void GiveCard(const RolePtr& role, int id) {
    if (const NormalCardPtr card = CardFactory::CreateCard(id)) {
        Board().AddHandCard(role, card, Board().GetCardView(role));
    }
}

ValChangeInfo Blow(const RolePtr& role, int damage) {
    return {role, -damage, role, ChangeType::Soul, NatureType::None, ChangeWay::Space};
}

// Up to 3 damage for every monster, and perhaps a stun for those who survive.
CountDown RedTripleCrystalEffect(const RolePtr& role) {
    struct Hit {
        MonsterPtr monster;
        ValChangeInfo change;
        bool stuns = false;
    };
    const std::vector<MonsterPtr> monsters = RunCards().GetMonsters();
    if (monsters.empty()) return {};
    Show().PlaySound("explosive2");
    std::vector<Hit> hits;
    for (const MonsterPtr& monster : monsters) {
        const int damage = RunCards().Random.Next(3) + 1;
        hits.push_back({monster, Blow(role, damage)});
    }
    Volley volley;
    for (const Hit& hit : hits) {
        const ViewPtr view = Board().GetCardView(hit.monster);
        volley.Add(Show().PlayEffect(CardEffectName::Bomb, view), [hit, view] {
            const ValChangeResult result = hit.monster->ValChange(hit.change);
            CardUtils::PlayValChangeText(view, hit.change, result);
            if (!hit.monster->isDead && RunCards().Random.NextDouble() < 0.5) hit.monster->AddTag(TagIds::XuanYun, 3);
        });
    }
    return volley.End();
}

CountDown AddRandomCard(const RolePtr& role, CardType type, int subType) {
    if (const NormalCardPtr drawn = RunCards().cardGenerator->RandomInAllCard(type, subType, true)) {
        GiveCard(role, drawn->Id());
    }
    return {};
}

CountDown AddRandomWeapon(const RolePtr& role) {
    return AddRandomCard(role, CardType::Equip, static_cast<int>(EquipType::Weapon));
}

CountDown AddWeaponAndFood(const RolePtr& role) {
    AddRandomWeapon(role);
    return AddRandomCard(role, CardType::Food, -1);
}

CountDown AddLeafByRate(const RolePtr& role) {
    const double draw = RunCards().Random.NextDouble();
    if (draw <= 0.3) GiveCard(role, CardIds::ZaiShengYe);
    return {};
}

// Of several that are equally strong the first on the board.
std::vector<MonsterPtr> TargetsOf(CrystalHurtTargetType type) {
    const std::vector<MonsterPtr> all =
        RunCards().GetMonsters([](const BaseMonster& monster) { return !monster.IsBoss(); });
    if (all.empty()) return {};
    const auto value = [](const MonsterPtr& monster) { return monster->GetFinalVal(); };
    switch (type) {
        case CrystalHurtTargetType::Monster_All:
            return all;
        case CrystalHurtTargetType::Monster_Max_Val:
            return {*std::ranges::max_element(all, {}, value)};
        case CrystalHurtTargetType::Monster_Min_Val:
            return {*std::ranges::min_element(all, {}, value)};
    }
    throw std::out_of_range("错误的目标类型：" + std::to_string(static_cast<int>(type)));
}

CountDown Hurt(const RolePtr& role, int damage, CrystalHurtTargetType type) {
    const std::vector<MonsterPtr> targets = damage > 0 ? TargetsOf(type) : std::vector<MonsterPtr>();
    if (targets.empty()) return {};
    Show().PlaySound("explosive2");
    Volley volley;
    for (const MonsterPtr& target : targets) {
        volley.Add(Show().PlayEffect(CardEffectName::Bomb, Board().GetCardView(target)),
                   [target, blow = Blow(role, damage)] { return ChangeValue(target, blow).cd; });
    }
    return volley.End();
}

CountDown HurtBoss(const RolePtr& role, int damage) {
    const MonsterPtr boss = damage > 0 ? Run().Boss() : nullptr;
    if (!boss || RunCards().GetBaseData(boss->Pos()) != boss) return {};
    Show().PlaySound("blade2");
    Show().PlayEffect(CardEffectName::Blade, Board().GetCardView(boss), 1.5f);
    return ChangeValue(boss, Blow(role, damage)).cd;
}

void DoFailureFormula(const RolePtr& role, const std::string& key) {
    RunScreen::Now().ShowFormula(key, "无效配方");
    Show().PlaySound("crystalDamage");
    Show().PlayParticle("particleBrokenLight", Spot(Board().GetCardView(role), Spot::Crystals));
    EM::Send(CrystalCombineData{key, false});
}

}  // namespace

CountDown RoleCrystalUtils::DoCorrectFormula(const RolePtr& role, const std::string& key, const Formula& formula) {
    const CountDown hurt = Hurt(role, formula.HurtVal, formula.HurtTargetType);
    if (formula.ArmorVal > 0) role->AddArmor(formula.ArmorVal, ArmorChangeSource::Role);
    if (formula.HpVal > 0) {
        const ValChangeInfo change(role, formula.HpVal, role, ChangeType::Magic, NatureType::None, ChangeWay::Space);
        const ValChangeResult result = role->ValChange(change);
        CardUtils::PlayValChangeText(Board().GetCardView(role), change, result);
    }
    for (int id : formula.CardIds) GiveCard(role, id);
    const CountDown bossHurt = HurtBoss(role, formula.BossHurtVal);
    RunScreen::Now().ShowFormula(key, formula.Remark);
    if (role == RoleCard::Me) Finds::Now().CrystalFormula(formula.Id);
    const CountDown effect = formula.AdditionEffect ? formula.AdditionEffect(role) : CountDown();
    EM::Send(CrystalCombineData{key, true});
    const bool strikes = formula.HurtVal > 0 || formula.BossHurtVal > 0;
    return strikes ? CountDown::Start({hurt, bossHurt, effect}) : effect;
}

const OrderedMap<std::string, Formula> RoleCrystalUtils::AllFormula = {
    {"000", {0, 0, 0, {}, "对全体怪造成最高3点伤害并有50%几率造成眩晕", RedTripleCrystalEffect}},
    {"111", {1, 0, 0, {CardIds::LingHunBuOu}, "获得1张灵魂布偶", nullptr}},
    {"222", {2, 0, 10, {}, "恢复10点生命，30%几率获得再生叶", AddLeafByRate}},
    {"010", {3, 0, 0, {}, "获得1张武器并获得1张食物", AddWeaponAndFood}},
    {"020", {4, 0, 0, {}, "获得1张武器并获得1张食物", AddWeaponAndFood}},
    {"101", {5, 5, 0, {}, "获得5点护甲并获得1张武器", AddRandomWeapon}},
    {"121", {6, 5, 0, {}, "获得5点护甲并获得1张武器", AddRandomWeapon}},
    {"202", {7, 5, 5, {}, "恢复5点生命值并获得5点护甲", nullptr}},
    {"212", {8, 5, 5, {}, "恢复5点生命值并获得5点护甲", nullptr}},
};

CountDown RoleCrystalUtils::CheckFormula(const RolePtr& role) {
    if (role->Crystals().size() != RoleCard::MaxCrystals) return {};
    std::string key;
    for (int color : role->Crystals()) key += std::to_string(color);
    role->ClearCrystal();
    if (const ViewPtr view = Board().GetCardView(role)) Show().RefreshCrystal(view);
    if (const Formula* formula = AllFormula.Get(key)) return DoCorrectFormula(role, key, *formula);
    DoFailureFormula(role, key);
    return {};
}

}  // namespace duskvale
