#include "game/rules/modes/EndLessMapData.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Json.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/config/GoodsManager.h"
#include "game/data/goods/GameGoods.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/FuWenData.h"
#include "game/framework/base/EM.h"
#include "game/protocol/records/RewardItemVo.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/modes/ModeCardGenerators.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/FuwenManager.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"

namespace duskvale {
namespace {

bool IsBuffCard(const BaseData& card) {
    return !card.IsMonster() && !card.IsRole() && card.Id() == CardIds::WuJinNengLi;
}

bool IsCoin(const RewardItemVo& reward) {
    constexpr int coinSubType = 1;
    const GoodsCfg* goods = reward.type == RewardType::Currency ? GoodsManager::GetGameGoods(reward.id) : nullptr;
    return goods && goods->subType == coinSubType;
}

}  // namespace

// What an undone step brings back besides the board.
struct EndLessMapData::State {
    int maxEnergy;
    int nowEnergy;
    int superMonsterNo;
    int playerBuffLv;
    int nowStar;
    decltype(_monsterReward) monsterReward, starReward;
    decltype(_allBuff) allBuff;
};

void EndLessMapData::StartEndlessGame(const GameStartResult& startInfo) {
    if (!ChapterCfgManager::GetEndlessCfg(startInfo.chapter, startInfo.mapNo))
        throw std::runtime_error("an endless run starts on the unknown floor " + std::to_string(startInfo.mapNo));
    SetActive();
    Instance()->cardGenerator = std::make_shared<EndlessCardGenerator>();
    Instance()->NewGame(startInfo);
}

const EndlessCfg* EndLessMapData::NowEndLessCfg() const {
    return ChapterCfgManager::GetEndlessCfg(chapterId, nodeNo);
}

int EndLessMapData::EndlessMonsterGrow() const {
    const EndlessCfg* floor = NowEndLessCfg();
    return floor ? floor->monsterGrow : 0;
}

int EndLessMapData::EndlessSuperMonsterStep() const {
    const EndlessCfg* floor = NowEndLessCfg();
    return floor ? floor->superMonsterStep : 0;
}

void EndLessMapData::ResetData() {
    _monsterReward.clear();
    _nowStarReward.clear();
    _allBuff.clear();
    // The energy is left: without a need the first buff card comes at once, and starts it anew.
    _playerBuffLv = nowStar = maxEnergy = superMonsterNo = 0;
    BaseMapData::ResetData();
}

void EndLessMapData::GameStart() {
    BaseMapData::GameStart();
    EndlessBuffLogic::Init();
}

void EndLessMapData::Strengthen(BaseMonster& monster) const {
    monster.InitEndlessVal({});
}

void EndLessMapData::TryTurnStart() {
    gameStatus = GameStatus::Normal;
    BaseMapData::TryTurnStart();
}

bool EndLessMapData::CheckDead(const RolePtr& roleCard) {
    if (!roleCard->IsOutOfHp()) return false;
    GameOver();
    return true;
}

void EndLessMapData::GameOver() {
    if (gameStatus == GameStatus::Suc) return;
    gameStatus = GameStatus::Suc;
    RunLog("游戏结束:Suc");
    EM::Send(RunOver{});
}

CountDown EndLessMapData::CheckGameOver() {
    CheckDead(RoleCard::Me);
    AddCards();
    return {};
}

MoveEndAddCardWay EndLessMapData::GetAddCardWay(Cell pos, MoveDir /*dir*/) const {
    return At(pos) ? MoveEndAddCardWay::None : MoveEndAddCardWay::FollowPlayer;
}

CountDown EndLessMapData::TurnOver() {
    const CountDown turn = BaseMapData::TurnOver();
    AddBuffEnergy();
    CheckStar();
    constexpr std::array<std::array<int, 2>, 3> goals = {
        {{100, AchieveIds::EndlessSteps100}, {200, AchieveIds::EndlessSteps200}, {500, AchieveIds::EndlessSteps500}}};
    for (const auto& [steps, achieve] : goals) {
        if (stepCount == steps) Finds::Now().Achievement(achieve);
    }
    return turn;
}

// ---- Buff cards, elite monsters and stars --------------------------------------------------------------------------

void EndLessMapData::AddBuffEnergy() {
    if (!GetBaseData(IsBuffCard).empty()) return;
    ++nowEnergy;
    RunScreen::Now().ShowBuffEnergy(nowEnergy, maxEnergy);
}

bool EndLessMapData::CheckNeedBuff() const {
    return _playerBuffLv < 100 && nowEnergy >= maxEnergy;
}

bool EndLessMapData::CheckNeedSuperMonster() const {
    const EndlessCfg* floor = NowEndLessCfg();
    return floor && stepCount > 0 && stepCount >= superMonsterNo + floor->superMonsterStep;
}

bool EndLessMapData::SetData(const CardPtr& card, Cell cell) {
    if (!BaseMapData::SetData(card, cell)) return false;
    if (IsBuffCard(*card)) {
        maxEnergy = EndlessBuffLogic::GetNextEnergy(++_playerBuffLv);
        nowEnergy = 0;
    } else if (card->IsMonster() && CheckNeedSuperMonster()) {
        auto& monster = static_cast<BaseMonster&>(*card);
        if (monster._cfg->canBeSuper) {
            monster.ChangeToSuper();
            superMonsterNo = std::min(stepCount, superMonsterNo + NowEndLessCfg()->superMonsterStep);
        }
    }
    return true;
}

void EndLessMapData::CheckStar() {
    const EndlessCfg* floor = NowEndLessCfg();
    if (!floor) return;
    const int starCount = static_cast<int>(std::min<std::size_t>(floor->starConfig.size(), 3));
    int reached = 0;
    // The highest star that the steps are enough for; those below it are passed over.
    for (int star = starCount; star > nowStar && reached == 0; --star) {
        if (stepCount >= floor->starConfig[static_cast<std::size_t>(star - 1)]) reached = star;
    }
    RunScreen::Now().ShowStepStars(reached);
    if (reached == 0) return;
    nowStar = reached;
    Show().PlaySound("star1");
    const auto index = static_cast<std::size_t>(reached - 1);
    if (index >= floor->rewards.size() || floor->rewards[index].empty()) return;
    const std::vector<RewardItemVo>& rewards = floor->rewards[index];
    RunScreen::Now().PlayRewards(rewards, reached);
    _nowStarReward.insert(_nowStarReward.end(), rewards.begin(), rewards.end());
}

void EndLessMapData::MasterMonsterKilled(const BaseMonster& monster, const ViewPtr& view) {
    std::vector<RewardItemVo> flown;
    for (const RewardItemVo& loot : monster.reward) {
        if (IsCoin(loot)) {
            constexpr int coinsShown = 5;
            const RolePtr role = RoleCard::Me;
            Show().PlaySound("coin2");
            const CountDown flight = Show().PlayCoins(coinsShown, view, Spot(*role, Spot::Avatar));
            Follow(flight.End([role, loot] { role->AddCoins(loot.num); }));
            continue;
        }
        const auto held = std::find_if(_monsterReward.begin(), _monsterReward.end(), [&loot](const auto& other) {
            return other.type == loot.type && other.id == loot.id;
        });
        if (held == _monsterReward.end()) {
            _monsterReward.push_back(loot);
        } else {
            held->num += loot.num;
        }
        flown.push_back(loot);
    }
    if (!flown.empty()) RunScreen::Now().PlayRewards(flown, Spot(view));
}

std::vector<RewardItemVo> EndLessMapData::GetAllRewardList() const {
    std::vector<RewardItemVo> rewards = _monsterReward;
    rewards.insert(rewards.end(), _nowStarReward.begin(), _nowStarReward.end());
    return rewards;
}

std::map<std::string, std::string> EndLessMapData::GetGameData() const {
    auto report = BaseMapData::GetGameData();
    engine::Json rewards = engine::Json::array();
    for (const RewardItemVo& reward : _monsterReward) {
        rewards.push_back({{"type", static_cast<int>(reward.type)},
                           {"id", reward.id},
                           {"num", reward.num},
                           {"isPre", false},
                           {"att", nullptr},
                           {"isEx", 0}});
    }
    report["mr"] = rewards.dump();
    report["mmk"] = std::to_string(GameData::GetSuperMonsterKill());
    return report;
}

// ---- Buffs that were taken -----------------------------------------------------------------------------------------

int EndLessMapData::GetBuffVal(const std::string& key) const {
    const EndlessBuffVo* buff = _allBuff.Get(key);
    return buff ? buff->num : 0;
}

int EndLessMapData::GetCardLv(int cId) const {
    return BaseMapData::GetCardLv(cId) + GetBuffVal(EndlessBuffLogic::GetCardLvBuffKey(cId));
}

int EndLessMapData::GetTempTypeValAdd(const BaseData& card) const {
    if (_allBuff.empty()) return 0;
    if (card.DataType() == CardType::Food) return GetBuffVal("ExFoodVal");
    if (card.DataType() != CardType::Equip) return 0;
    if (card.SubType() == static_cast<int>(EquipType::Weapon)) return GetBuffVal("ExWeaponVal");
    return card.SubType() == static_cast<int>(EquipType::Armour) ? GetBuffVal("ExArmorVal") : 0;
}

// The offers are drawn by the clock as well, so the whole buff is noted. Each draw moves the run's own luck on.
void EndLessMapData::TakeBuff(const EndlessBuffVo& offer, int draws) {
    actions.Note({draws, static_cast<int>(offer.type), offer.num, offer.cId, offer.fuWenCfgId});
    AddBuff(offer);
}

void EndLessMapData::TakeBuffAgain() {
    constexpr std::size_t numbers = 5;
    const Choice taken = actions.Answer(numbers).value_or(Choice());
    if (taken.size() != numbers) return;
    for (int draw = 0; draw < taken[0]; ++draw) EndlessBuffLogic::RandomBuff();
    TakeBuff({static_cast<EndlessBuffType>(taken[1]), taken[2], 0, taken[3], taken[4]}, taken[0]);
}

void EndLessMapData::AddBuff(const EndlessBuffVo& offer) {
    const RolePtr role = RoleCard::Me;
    if (offer.type != EndlessBuffType::ResumeHp && offer.type != EndlessBuffType::AddArmor) {
        EndlessBuffVo& held = _allBuff[EndlessBuffLogic::GetBuffKey(offer)];
        held = {offer.type, held.num + offer.num, 0, offer.cId, offer.fuWenCfgId};
    }
    switch (offer.type) {
        case EndlessBuffType::MaxHp:
            role->AddMaxHp(offer.num, role, role, offer.num);
            break;
        case EndlessBuffType::Rune:
            RaiseRune(offer.fuWenCfgId, offer.num);
            break;
        case EndlessBuffType::ResumeHp: {
            const ValChangeInfo heal(role, role->MaxHp() * offer.num / 100, role, ChangeType::Soul, NatureType::None,
                                     ChangeWay::Space);
            CardUtils::PlayValChangeText(Board().GetRoleCardView(role), heal, role->ValChange(heal));
            break;
        }
        case EndlessBuffType::MaxHandCard:
            role->maxHandCards += offer.num;
            break;
        case EndlessBuffType::ExWeaponVal:
            if (role->NowWeapon) EM::Send(WeaponValueChanged{role});
            break;
        case EndlessBuffType::AddArmor:
            role->AddArmor(offer.num);
            break;
        case EndlessBuffType::CardLv:
        case EndlessBuffType::ExArmorVal:
        case EndlessBuffType::ExFoodVal:
        case EndlessBuffType::Hurt:
            // Whoever needs them asks for them.
            break;
        default:
            throw std::out_of_range("an endless buff of the unknown type " +
                                    std::to_string(static_cast<int>(offer.type)));
    }
    EM::Send(EndlessBuffChanged{offer});
}

void EndLessMapData::RaiseRune(int runeId, int by) {
    auto rune = std::make_shared<FuWenData>();
    rune->fuWenCfgId = runeId;
    rune->quality = EndlessBuffLogic::RuneQuality(runeId) + by;
    FuwenManager::TempRuneUpgrade(*RoleCard::Me, rune);
}

std::vector<std::string> EndLessMapData::GetBuffs() const {
    std::vector<std::string> texts;
    for (const auto& [key, buff] : _allBuff) {
        if (buff.type == EndlessBuffType::Rune) {
            const int quality = EndlessBuffLogic::RuneQuality(buff.fuWenCfgId);
            texts.push_back(GameGoods::CreateByFuWenId(buff.fuWenCfgId, quality, 1).remark);
        } else {
            texts.push_back(buff.GetRemark());
        }
    }
    return texts;
}

// ---- Undone steps, and the snapshot --------------------------------------------------------------------------------

std::any EndLessMapData::ModeState() const {
    return State{maxEnergy, nowEnergy,      superMonsterNo, _playerBuffLv,
                 nowStar,   _monsterReward, _nowStarReward, _allBuff};
}

void EndLessMapData::SetModeState(const std::any& state) {
    const auto& before = std::any_cast<const State&>(state);
    maxEnergy = before.maxEnergy;
    nowEnergy = before.nowEnergy;
    superMonsterNo = before.superMonsterNo;
    _playerBuffLv = before.playerBuffLv;
    nowStar = before.nowStar;
    _monsterReward = before.monsterReward;
    _nowStarReward = before.starReward;
    _allBuff = before.allBuff;
}

void EndLessMapData::Members(engine::JsonMembers& json) {
    BaseMapData::Members(json);
    json("smn", superMonsterNo);
    json("ac", _monsterReward);
    json("ab", _allBuff);
    json("pbl", _playerBuffLv);
    json("men", maxEnergy);
    json("nen", nowEnergy);
    json("ns", nowStar);
    json("nsr", _nowStarReward);
}

}  // namespace duskvale
