#include "game/rules/run/GameData.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "engine/base/Log.h"
#include "game/data/config/CardVo.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"
#include "game/framework/base/Session.h"
#include "game/rules/border/Finds.h"
#include "game/rules/run/RunFacts.h"

namespace duskvale {
namespace {

// Sub-types: a weapon among equipment, a coin card among special cards, meat among food.
constexpr int Weapon = 0;
constexpr int CoinCard = 1;
constexpr int Meat = 3;

const RunFacts* now = nullptr;

const RunFacts& Run() {
    static const RunFacts none;
    return now ? *now : none;
}

void Reach(int achieve) {
    Finds::Now().Achievement(achieve);
}

struct Goal {
    int value;
    int achieve;
};

// Reports every goal that the value has reached, in the order given.
void ReachAll(int value, std::initializer_list<Goal> goals) {
    for (const Goal& goal : goals) {
        if (value >= goal.value) Reach(goal.achieve);
    }
}

// Reports the first goal that the value has reached; the highest is given first.
void ReachFirst(int value, std::initializer_list<Goal> goals) {
    for (const Goal& goal : goals) {
        if (value >= goal.value) return Reach(goal.achieve);
    }
}

}  // namespace

std::shared_ptr<GameData> GameData::nowData;
static const ResetWithPlayer reset(GameData::nowData, now);

void GameData::Begin(std::shared_ptr<GameData> data, const RunFacts& run) {
    nowData = std::move(data);
    now = &run;
}

void GameData::End() {
    now = nullptr;
}

void GameData::RoleBeHit() {
    if (!nowData) return;
    nowData->_safe = false;
    if (Run().RoleHasTag("DianKuang")) ++nowData->_beHitWhenCrazy;
}

int GameData::ResetCrazyBeHit() {
    return nowData ? std::exchange(nowData->_beHitWhenCrazy, 0) : 0;
}

void GameData::RoastFood(const CardVo& food, bool isInHand) {
    if (nowData && isInHand && food.subType == Meat) nowData->OnRoastedMeat();
}

void GameData::RefreshStore() {
    if (nowData) ReachAll(++nowData->_refreshStoreCount, {{6, AchieveIds::StoreRefreshed6Times}});
}

void GameData::BuyCard() {
    if (nowData) ReachAll(++nowData->_buyCardCount, {{21, AchieveIds::CardsBought21}});
}

void GameData::RuanNiFoodOut() {
    if (nowData && Run().LevelBoss() == MonsterIds::VioletSlime) ++nowData->_ruanNiOutFoodCount;
}

int GameData::GetRuanNiOutFoodCount() {
    const int count = nowData ? nowData->_ruanNiOutFoodCount.IntValue() : 0;
    engine::Log::Info("软泥食物数量:" + std::to_string(count));
    return count;
}

int GameData::GetTurnCastMagicTotal() {
    return nowData ? nowData->turnMagicCast.Value(Run().StepCount()) : 0;
}

int GameData::GetLevelMonsterKillNumber() {
    return nowData ? nowData->_levelMonsterKilled.IntValue() : 0;
}

int GameData::GetSuperMonsterKill() {
    return nowData ? nowData->superKilledTotal.IntValue() : 0;
}

int GameData::GetSnakeKill() {
    return nowData ? nowData->_snakeKilled : 0;
}

int GameData::GetChenDaShiReward(int level) {
    return nowData ? nowData->ChenDaShiReward(level).IntValue() : 0;
}

void GameData::GainChenDaShiReward(int level) {
    if (nowData) ++nowData->ChenDaShiReward(level);
}

Integer& GameData::ChenDaShiReward(int level) {
    if (!_chenDaShiRewardCount) _chenDaShiRewardCount.emplace();
    const auto place = static_cast<std::size_t>(std::max(level, 0));
    if (_chenDaShiRewardCount->size() <= place) _chenDaShiRewardCount->resize(place + 1);
    return (*_chenDaShiRewardCount)[place];
}

void GameData::FuWenAdGet(int count) {
    if (nowData) nowData->fuWenAdCount += count;
}

void GameData::OnMonsterDie(int monsterId, MonsterType rank, bool isByRole) {
    if (Run().IsRoleDead()) return;
    if (isByRole) {
        ++_levelMonsterKilled;
        ReachAll(++_monsterKilledContinuous,
                 {{25, AchieveIds::KillsInARow25}, {15, AchieveIds::KillsInARow15}, {7, AchieveIds::KillsInARow7}});
        ReachFirst(++_killedTotal,
                   {{200, AchieveIds::Kills200}, {100, AchieveIds::Kills100}, {50, AchieveIds::Kills50}});
        if (rank == MonsterType::Master) ++superKilledTotal;
        if (Run().IsChallenge() && monsterId == MonsterIds::Snake) {
            ++_snakeKilled;
        } else if (monsterId == MonsterIds::LostBean) {
            ReachAll(++_douDouBeKill, {{5, AchieveIds::DouDousKilled5}});
        }
    }
    if (rank == MonsterType::Boss && !Run().HasLivingMonster()) Reach(AchieveIds::BossDiedLast);
}

void GameData::OnCardEaten() {
    _monsterKilledContinuous = 0;
}

void GameData::OnCardGot(const CardVo& card, bool isRoast) {
    if (card.cardType == CardType::Equip && card.subType == Weapon) {
        ReachAll(++_weaponGetCount, {{30, AchieveIds::Weapons30}});
    } else if (card.cardType == CardType::Special && card.subType == CoinCard) {
        ReachAll(++_levelCoinCardGet, {{3, AchieveIds::ThreeCoinCardsInLevel}});
    } else if (card.cardType == CardType::Food && card.subType == Meat && isRoast) {
        OnRoastedMeat();
    }
}

void GameData::OnRoastedMeat() {
    ReachAll(++_roastedMeatCount, {{5, AchieveIds::FiveRoastedMeats}});
    Reach(AchieveIds::RoastedMeat);
}

void GameData::OnCardUsed(const CardVo& card, bool isByRole) {
    const bool isMagic = card.cardType == CardType::Magic;
    if (isMagic) turnMagicCast.Add(Run().StepCount(), 1);
    if (!isByRole) return;
    if (isMagic) OnMagicCast();
    if (card.id != CardIds::HuoQiuShu) _huoQiuLianXu = {};
}

void GameData::OnMagicCast() {
    ReachFirst(++_magicCastTotal,
               {{100, AchieveIds::MagicCards100}, {60, AchieveIds::MagicCards60}, {30, AchieveIds::MagicCards30}});
    ReachAll(++_levelMagicCast, {{10, AchieveIds::MagicCardsInLevel10}});
}

void GameData::OnArmorChange(int change) {
    if (change <= 0) return;
    ReachAll(change,
             {{40, AchieveIds::Armor40AtOnce}, {20, AchieveIds::Armor20AtOnce}, {10, AchieveIds::Armor10AtOnce}});
    ReachAll(_armorTotal += change, {{80, AchieveIds::ArmorInAll80}});
    ReachAll(Run().RoleArmor(), {{50, AchieveIds::Armor50}});
}

void GameData::OnCoinChange(int change) {
    if (change > 0) ReachFirst(_coinTotal += change, {{3000, AchieveIds::Coins3000}, {1000, AchieveIds::Coins1000}});
}

void GameData::OnFoodHeal(int change) {
    if (change > 0)
        ReachAll(_footHpResume += change,
                 {{200, AchieveIds::FoodHealed200}, {100, AchieveIds::FoodHealed100}, {50, AchieveIds::FoodHealed50}});
}

void GameData::OnMaxHpChange() {
    ReachAll(Run().RoleMaxHp(), {{100, AchieveIds::MaxHp100}});
}

void GameData::OnRoleDodge(const std::function<bool()>& wouldKill) {
    ReachAll(_roleDodge.Add(Run().StepCount()), {{3, AchieveIds::DodgedInThreeSteps}});
    if (wouldKill && wouldKill()) Reach(AchieveIds::DodgedDeath);
}

void GameData::OnRoleTagChange() {
    const RunFacts& run = Run();
    if (run.RoleHasTag("ZhongDu") && run.RoleHasTag("LiuXue") && run.RoleHasTag("ZuZhou"))
        Reach(AchieveIds::PoisonedBleedingCursed);
}

void GameData::OnHit(const Hit& hit) {
    if (hit.monster && hit.damage > 0) OnDamage(hit);
    if (hit.sourceCard != CardIds::HuoQiuShu) return;
    auto& [target, inARow] = _huoQiuLianXu;
    if (target == hit.dataId) {
        ReachAll(++inARow, {{3, AchieveIds::FireballsAtOneTarget3}});
    } else {
        _huoQiuLianXu = {hit.dataId, 1};
    }
    if (hit.isDead && hit.monster == MonsterType::Boss) Reach(AchieveIds::BossKilledByFireball);
}

void GameData::OnDamage(const Hit& hit) {
    ReachAll(_hurtInfo.Add(Run().StepCount(), hit.damage),
             {{30, AchieveIds::DamageInStep30}, {50, AchieveIds::DamageInStep50}, {80, AchieveIds::DamageInStep80}});
    if (hit.monster == MonsterType::Boss && Run().TurnInLevel() <= 1) Reach(AchieveIds::BossHurtBeforeItActs);
}

void GameData::OnNextLevel() {
    _levelMagicCast = _levelCoinCardGet = _levelMonsterKilled = 0;
    if (_safe) ReachAll(++_safeLevel, {{3, AchieveIds::ThreeLevelsUnhurt}});
    _safe = true;
}

void GameData::Members(engine::JsonMembers& json) {
    json("mk", _monsterKilledContinuous);
    json("rd", _roleDodge);
    json("hurt", _hurtInfo);
    json("tmc", turnMagicCast);
    json("kt", _killedTotal);
    json("skt", superKilledTotal);
    json("at", _armorTotal);
    json("ct", _coinTotal);
    json("mct", _magicCastTotal);
    json("lmc", _levelMagicCast);
    json("lmk", _levelMonsterKilled);
    json("sf", _safe);
    json("sfl", _safeLevel);
    json("wgc", _weaponGetCount);
    json("fhr", _footHpResume);
    json("lsId", _lastStoreId);
    json("lccg", _levelCoinCardGet);
    json("rmc", _roastedMeatCount);
    json("rsc", _refreshStoreCount);
    json("bcc", _buyCardCount);
    json("rnofc", _ruanNiOutFoodCount);
    json("hqlx", _huoQiuLianXu);
    json("snake", _snakeKilled);
    json("hitCrazy", _beHitWhenCrazy);
    json("ddk", _douDouBeKill);
    json("cds", _chenDaShiRewardCount);
    json("fwac", fuWenAdCount);
}

}  // namespace duskvale
