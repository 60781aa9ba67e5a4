#include "game/rules/modes/DailyMapData.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/ids/AchieveIds.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardEvents.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/modes/ModeCardGenerators.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/ValueIn.h"

namespace duskvale {
namespace {

void ReplaceFirst(std::string& text, std::string_view what, int number) {
    const std::size_t at = text.find(what);
    if (at != std::string::npos) text.replace(at, what.size(), std::to_string(number));
}

}  // namespace

DailyMapData::DailyMapData() {
    EM::Add<CardDieData>(life, [this](const CardDieData& death) {
        if (BaseMapData::Instance.get() != this || !death.card->IsMonster()) return;
        if (death.sourceOwner && death.sourceOwner->IsMonster()) return;
        ++monsterKillCount[death.card->Id()];
    });
    EM::Add<CardEffectData>(life, [this](const CardEffectData& effect) {
        if (BaseMapData::Instance.get() == this && effect.suc) ++cardEffectCount[effect.card->Id()];
    });
}

void DailyMapData::Choose(int id) {
    SetActive();
    DailyMapData& run = *Instance();
    run.cfgId = id;
    run._cfg = CfgManager::GetChallengeCfg(id);
}

void DailyMapData::StartDailyGame(GameStartResult startInfo) {
    SetActive();
    DailyMapData& run = *Instance();
    // It holds for this run alone.
    const int chosen = std::exchange(run.cfgId, 0), id = chosen > 0 ? chosen : startInfo.mapNo;
    const DailyChallengeCfg* cfg = CfgManager::GetChallengeCfg(id);
    if (!cfg || startInfo.roleInfos.empty()) {
        RunScreen::Now().ShowTip("挑战配置加载失败，请重启游戏后再次尝试");
        engine::Log::Error("未找到相关挑战配置:" + std::to_string(id));
        throw std::runtime_error("the daily challenge " + std::to_string(id) + " cannot start");
    }
    run._cfg = cfg;
    run.cardGenerator = std::make_shared<ChallengeCardGenerator>(cfg->GetLvCfgVo(), cfg->GetStoreCfg());

    startInfo.cardIds.clear();
    for (const DailyCardNode& node : cfg->cardNodes) {
        if (node.dataType == static_cast<int>(CardDataType::Card)) startInfo.cardIds.push_back(node.dataId);
    }
    StartRoleInfo& info = startInfo.roleInfos.front();
    // Else the player has chosen one.
    if (cfg->role.roleId > 0) info.roleId = cfg->role.roleId;
    const RoleVo* role = CardTables::GetRole(info.roleId);
    info.armor = cfg->role.armor.value_or(info.armor);
    info.handCardCount = cfg->role.handCardCount.value_or(info.handCardCount);
    info.maxHp = cfg->role.maxHp.value_or(role ? role->GetMaxHp(1) : info.maxHp);
    info.nowHp = cfg->role.nowHp.value_or(info.nowHp);
    if (info.nowHp == 0) info.nowHp = info.maxHp;
    info.lv = std::max(1, ValueIn(startInfo.player.roleLevels, info.roleId));
    run.NewGame(startInfo);
}

void DailyMapData::InitRole(const GameStartResult& startInfo) {
    StartRoleInfo info = startInfo.roleInfos.front();
    info.userId = RoleUserId;
    const RoleVo* cfg = CardTables::GetRole(info.roleId);
    const RolePtr role =
        cfg ? CardFactory::CreateRole(cfg->CreateNew(info.maxHp, info.armor, info.handCardCount)) : nullptr;
    if (!role) throw std::runtime_error("a challenge has the unknown role " + std::to_string(info.roleId));
    role->SetRuneTrigger({});
    role->userId = info.userId;
    role->dataId = NextId();
    role->originalMaxHp = info.maxHp;
    role->nowHp = info.nowHp;
    role->maxHandCards = info.handCardCount;
    role->armor = info.armor;
    role->lv = info.lv;
    RoleCard::Me = role;
    roleInfoList = {role};
    _allCard[role->dataId] = role;
    _userInfos = {{info.userId, info}};
}

void DailyMapData::ResetData() {
    BaseMapData::ResetData();
    cardEffectCount.clear();
    monsterKillCount.clear();
}

void DailyMapData::NewLvAddCardsSuc() {
    RoleCard::Me->SetStepLeft(-1);
}

CountDown DailyMapData::TurnOver() {
    const CountDown turn = BaseMapData::TurnOver();
    EM::Send(RoleStepsChanged{});
    return turn;
}

MoveEndAddCardWay DailyMapData::GetAddCardWay(Cell /*pos*/, MoveDir /*dir*/) const {
    return _cfg->addCardWay;
}

int DailyMapData::GetCardLv(int cId) const {
    const auto listed = _cfg->cardLv.find(cId);
    return listed == _cfg->cardLv.end() ? BaseMapData::GetCardLv(cId) : listed->second;
}

CountDown DailyMapData::CheckGameOver() {
    if (CheckDead(RoleCard::Me)) return {};
    if (CheckGameGoal()) {
        GameOver();
    } else if (_cfg->addCardWay != MoveEndAddCardWay::None) {
        AddCards();
    } else {
        CheckNoWayOut(RoleCard::Me);
    }
    return {};
}

bool DailyMapData::CheckGameGoal() const {
    const auto& goals = _cfg->gameGoals;
    const auto met = std::count_if(goals.begin(), goals.end(), [this](const GameGoalNode& goal) {
        return CompareNum(GetGoalNowNum(goal), goal.num, goal.comparer);
    });
    const int needed = _cfg->goalsNeed > 0 ? _cfg->goalsNeed : static_cast<int>(goals.size());
    return met >= needed;
}

bool DailyMapData::CompareNum(int now, int num, ComparerType comparer) {
    switch (comparer) {
        case ComparerType::Eq:
            return now == num;
        case ComparerType::Gt:
            return now > num;
        case ComparerType::Lt:
            return now < num;
        case ComparerType::GtAndEq:
            return now >= num;
        case ComparerType::LtAndEq:
            return now <= num;
    }
    return false;
}

int DailyMapData::GetGoalNowNum(const GameGoalNode& goal) const {
    switch (goal.type) {
        case GoalType::KillMonster:
            return ValueIn(monsterKillCount, goal.id);
        case GoalType::UseCard:
            return ValueIn(cardEffectCount, goal.id);
        case GoalType::CardCount:
            return static_cast<int>(
                GetBaseData([&goal](const BaseData& card) { return !card.isDead && card.Id() == goal.id; }).size());
        case GoalType::Step:
            return stepCount;
        case GoalType::HpVal:
            return RoleCard::Me->nowHp;
    }
    return 0;
}

std::string DailyMapData::GetGoalRemark(const GameGoalNode& goal) const {
    std::string text = goal.remark;
    ReplaceFirst(text, "{now}", GetGoalNowNum(goal));
    ReplaceFirst(text, "{num}", goal.num);
    return text;
}

void DailyMapData::GameOver() {
    if (IsOver()) return;
    gameStatus = GameStatus::Suc;
    EM::Send(RunOver{});
    if (_cfg->achieveId <= 0) return;
    Finds::Now().Achievement(_cfg->achieveId);
    if (_cfg->achieveId == AchieveIds::SnakeChallenge && GameData::GetSnakeKill() == 0)
        Finds::Now().Achievement(AchieveIds::SnakeChallengeSnakesSpared);
}

std::any DailyMapData::ModeState() const {
    return std::pair(cardEffectCount, monsterKillCount);
}

void DailyMapData::SetModeState(const std::any& state) {
    std::tie(cardEffectCount, monsterKillCount) =
        std::any_cast<const std::pair<std::unordered_map<int, int>, std::unordered_map<int, int>>&>(state);
}

}  // namespace duskvale
