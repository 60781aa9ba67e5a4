// The board and its cards. The turns are in RunTurns.cpp, the history in RunHistory.cpp.
#include "game/rules/run/BaseMapData.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/FM.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/AutoModeHandler.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/MapHistory.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/run/ValueIn.h"

namespace duskvale {
namespace {

constexpr std::array AllDirs = {MoveDir::Up, MoveDir::Right, MoveDir::Down, MoveDir::Left};

template <class F>
void EachCell(F call) {
    for (int row = 0; row < BaseMapData::RowCount; ++row) {
        for (int col = 0; col < BaseMapData::ColCount; ++col) call(Cell{row, col});
    }
}

// The cards that have been put together from lists, each number once.
void AddOnce(std::vector<CardPtr>& cards, const CardPtr& card) {
    const bool isThere = std::any_of(cards.begin(), cards.end(), [&card](const CardPtr& held) {
        return held == card || held->dataId == card->dataId;
    });
    if (!isThere) cards.push_back(card);
}

}  // namespace

std::shared_ptr<BaseMapData> BaseMapData::Instance;
bool BaseMapData::isFastMode = false;
bool BaseMapData::isGaming = false;

static std::array<std::shared_ptr<BaseMapData>, 5> models;
static const ResetWithPlayer reset(BaseMapData::Instance, BaseMapData::isFastMode, BaseMapData::isGaming, models);

BaseMapData::BaseMapData() = default;
BaseMapData::~BaseMapData() = default;

std::shared_ptr<BaseMapData>& BaseMapData::HeldModel(duskvale::GameMode mode) {
    return models[static_cast<std::size_t>(mode)];
}

bool BaseMapData::IsLocalUser(int userId) {
    return GlobalData::Instance && GlobalData::Instance->nowUserId == userId;
}

void BaseMapData::Later(std::function<void()> step) {
    FM::Nextframe({life, [this, run = runNumber, step = std::move(step)] {
                       if (run == runNumber && Instance.get() == this) step();
                   }});
}

TinyMT32Random BaseMapData::Aside(const BaseData& card) const {
    const auto mix = [](std::uint32_t a, int b) { return (a ^ static_cast<std::uint32_t>(b)) * 2654435761u; };
    return TinyMT32Random(mix(mix(mix(Random.seed, Random.count), stepCount), card.dataId));
}

int BaseMapData::AddExp(int addVal) {
    exp += addVal;
    EM::Send(RoleExpChanged{RoleCard::Me ? RoleCard::Me->Id() : 0, addVal});
    return exp;
}

void BaseMapData::FoundSoul(int monsterId) {
    player.souls.insert(monsterId);
    Finds::Now().Soul(monsterId);
}

void BaseMapData::FoundFragment(int id) {
    player.fragments.insert(id);
    Finds::Now().Fragment(id);
}

int BaseMapData::SetQuestionCombo(bool isCombo) {
    return questionCombo = isCombo ? questionCombo + 1 : 0;
}

int BaseMapData::GetCardLv(int cId) const {
    return std::max(1, ValueIn(player.cardLevels, cId));
}

std::map<std::string, std::string> BaseMapData::GetGameData() const {
    std::map<std::string, std::string> report;
    const int adCards = gameData ? gameData->fuWenAdCount.IntValue() : 0;
    if (adCards > 0) report["fwac"] = std::to_string(adCards);
    return report;
}

const StartRoleInfo* BaseMapData::GetGameUserCfg(int userId) const {
    const auto found = _userInfos.find(userId);
    return found == _userInfos.end() ? nullptr : &found->second;
}

bool BaseMapData::IsNewMonster(const BaseMonster& monster) const {
    return !player.monsters.contains(monster.Id()) && !knowMonsterIds.contains(monster.Id());
}

CardPtr BaseMapData::GetBaseData(Cell cell, bool includeDead) const {
    if (!CheckRange(cell)) return nullptr;
    const CardPtr& card = At(cell);
    return card && card->isDead && !includeDead ? nullptr : card;
}

CardPtr BaseMapData::GetCardByDataId(int dataId) const {
    const auto found = _allCard.find(dataId);
    return found == _allCard.end() ? nullptr : found->second;
}

std::vector<CardPtr> BaseMapData::GetBaseData(const std::function<bool(const BaseData&)>& filter) const {
    std::vector<CardPtr> cards;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        if (card && (!filter || filter(*card))) cards.push_back(card);
    });
    return cards;
}

std::vector<CardPtr> BaseMapData::GetBaseData(const CardFilterCfg& cfg, const CardPtr& user) const {
    const auto living = [this](const auto& filter) {
        return GetBaseData([&filter](const BaseData& card) { return !card.isDead && filter(card); });
    };
    const auto isNormalCard = [](const BaseData& card) { return !card.IsRole() && !card.IsMonster(); };
    const auto hasSubType = [&cfg](const BaseData& card) { return cfg.subType == -1 || card.SubType() == cfg.subType; };
    const auto isWanted = [&cfg](const BaseData& card) { return cfg.includeBoss == 1 || !card.IsBoss(); };

    switch (cfg.groupType) {
        case TargetGroupSelectorType::AllEnemy: {
            std::vector<CardPtr> cards = GetAllEffectCard(false);
            std::erase_if(cards, [&](const CardPtr& card) { return !CheckIsEnemy(card, user); });
            return cards;
        }
        case TargetGroupSelectorType::CardUser:
            return {user};
        case TargetGroupSelectorType::AllCardExceptRoleAndBoss:
            return living([](const BaseData& card) { return !card.IsRole() && !card.IsBoss(); });
        case TargetGroupSelectorType::Default:
            break;
    }
    const bool hasTarget = cfg.targetID > 0;
    switch (cfg.dataType) {
        case static_cast<int>(CardDataType::Role):
            return living(
                [&](const BaseData& card) { return card.IsRole() && (!hasTarget || card.Id() == cfg.targetID); });
        case static_cast<int>(CardDataType::Monster):
            return living([&](const BaseData& card) {
                if (!card.IsMonster()) return false;
                return hasTarget ? card.Id() == cfg.targetID : hasSubType(card) && isWanted(card);
            });
        case -1:
            return living(isWanted);
        default:
            return living([&](const BaseData& card) {
                if (hasTarget) return isNormalCard(card) && card.Id() == cfg.targetID;
                if (cfg.mainType == CardType::None) return isNormalCard(card);
                return card.DataType() == cfg.mainType && hasSubType(card);
            });
    }
}

std::vector<MonsterPtr> BaseMapData::GetMonsters(const std::function<bool(const BaseMonster&)>& filter) const {
    std::vector<MonsterPtr> monsters;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        if (!card || card->isDead || !card->IsMonster()) return;
        auto monster = std::static_pointer_cast<BaseMonster>(card);
        if (!filter || filter(*monster)) monsters.push_back(std::move(monster));
    });
    return monsters;
}

std::vector<NormalCardPtr> BaseMapData::GetNormalCards(const std::function<bool(const NormalCard&)>& filter) const {
    std::vector<NormalCardPtr> cards;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        if (!card || card->isDead || card->IsMonster() || card->IsRole()) return;
        auto normal = std::static_pointer_cast<NormalCard>(card);
        if (!filter || filter(*normal)) cards.push_back(std::move(normal));
    });
    return cards;
}

std::vector<CardPtr> BaseMapData::GetRowCards(int row) const {
    std::vector<CardPtr> cards;
    for (int col = 0; col < ColCount; ++col) {
        if (CardPtr card = GetBaseData({row, col})) cards.push_back(std::move(card));
    }
    return cards;
}

std::vector<CardPtr> BaseMapData::GetColCards(int col) const {
    std::vector<CardPtr> cards;
    for (int row = 0; row < RowCount; ++row) {
        if (CardPtr card = GetBaseData({row, col})) cards.push_back(std::move(card));
    }
    return cards;
}

std::vector<CardPtr> BaseMapData::GetAllEffectCard(bool includeHide) const {
    std::vector<CardPtr> cards = GetBaseData([](const BaseData& card) { return !card.isDead; });
    if (includeHide) {
        for (const CardPtr& card : hideCards) AddOnce(cards, card);
    }
    return cards;
}

std::vector<Cell> BaseMapData::GetEmptyPos() const {
    std::vector<Cell> cells;
    EachCell([&](Cell cell) {
        const CardPtr& card = At(cell);
        const bool isFree = card ? card->isDead : std::any_of(AllDirs.begin(), AllDirs.end(), [&](MoveDir dir) {
            return GetBaseData(CardUtils::MoveToNext(cell, dir), true) != nullptr;
        });
        if (isFree) cells.push_back(cell);
    });
    return cells;
}

std::vector<Cell> BaseMapData::GetCanTelepotPos(const BaseData& user) const {
    const Cell me = user.Pos();
    std::vector<Cell> cells;
    EachCell([&](Cell cell) {
        if (cell == me) return;
        const bool isOpen = At(cell) || std::any_of(AllDirs.begin(), AllDirs.end(), [&](MoveDir dir) {
                                const Cell next = CardUtils::MoveToNext(cell, dir);
                                return next != me && GetBaseData(next, true) != nullptr;
                            });
        if (isOpen) cells.push_back(cell);
    });
    return cells;
}

CardPtr BaseMapData::CheckMove(const RoleCard& roleCard, MoveDir direction) const {
    if (direction == MoveDir::None) return nullptr;
    CardPtr target = GetBaseData(CardUtils::MoveToNext(roleCard.Pos(), direction), true);
    if (!target || target->IsRole()) return nullptr;
    const bool isFloor = target->DataType() == CardType::Floor;
    const bool isOpen = !isFloor || static_cast<const NormalCard&>(*target).cfg->GetTypeCfg<FloorCardVo>().canPass;
    return isOpen ? target : nullptr;
}

bool BaseMapData::CheckAround(const RoleCard& roleCard) const {
    return std::any_of(AllDirs.begin(), AllDirs.end(),
                       [&](MoveDir dir) { return CheckMove(roleCard, dir) != nullptr; });
}

bool BaseMapData::CheckIsEnemy(const CardPtr& card1, const CardPtr& card2) const {
    if (!card1 || !card2 || card1 == card2) return false;
    const auto fights = [](const BaseData& card) { return card.IsRole() || card.IsMonster(); };
    return fights(*card1) && fights(*card2) && card1->DataType() != card2->DataType();
}

std::vector<RolePtr> BaseMapData::GetRoles(const std::function<bool(const RoleCard&)>& filter) const {
    std::vector<RolePtr> roles;
    for (const RolePtr& role : roleInfoList) {
        if (!filter || filter(*role)) roles.push_back(role);
    }
    return roles;
}

RolePtr BaseMapData::GetRole(const std::function<bool(const RoleCard&)>& filter) const {
    for (const RolePtr& role : roleInfoList) {
        if (filter(*role)) return role;
    }
    return nullptr;
}

RolePtr BaseMapData::GetAliveRandomRole() {
    return RandomTools::RandomOne(GetRoles([](const RoleCard& role) { return !role.isDead; }), &Random);
}

RolePtr BaseMapData::FindCurrentRoleCard() const {
    return GetRole([](const RoleCard& role) { return role.gameState == RoleGameState::Playing; });
}

RolePtr BaseMapData::RoleInTurn() const {
    return GetRole([](const RoleCard& role) {
        return role.gameState != RoleGameState::Waiting && role.gameState != RoleGameState::TurnEnd;
    });
}

RolePtr BaseMapData::RoleOf(int userId) const {
    return GetRole([userId](const RoleCard& role) { return role.userId == userId; });
}

RolePtr BaseMapData::FindRoleCard(int id) const {
    return GetRole([id](const RoleCard& role) { return role.Id() == id; });
}

bool BaseMapData::SetData(const CardPtr& card, Cell cell) {
    CardPtr& place = At(cell);
    if (place && place->dataId >= 0 && !place->isDead) {
        engine::Log::Warning("卡片位置" + std::to_string(cell.row) + "," + std::to_string(cell.col) +
                             "不为空，无法替换");
        return false;
    }
    place = card;
    card->SetPos(cell);
    _allCard[card->dataId] = card;
    if (card->IsMonster() && !player.monsters.contains(card->Id())) unlockMonsterIds.insert(card->Id());
    if (runLogEnabled) RunLog("位置:", cell.row, " ", cell.col, ",设置卡片:", card->GetName());
    return true;
}

bool BaseMapData::AddCard(const CardPtr& card, Cell cell) {
    if (!card || !CheckRange(cell)) return false;
    if (GetBaseData(cell) || !SetData(card, cell)) {
        if (runLogEnabled) RunLog("添加卡片[", card->GetName(), "]到:", cell.row, ",", cell.col, "失败");
        return false;
    }
    RunLog("添加卡片", cell.row, ",", cell.col, "成功");
    ++version;
    return true;
}

std::vector<CardPtr> BaseMapData::AddCards() {
    std::vector<CardPtr> added;
    EachCell([&](Cell cell) {
        if (At(cell)) return;
        const CardPtr card = cardGenerator->GetNextToMap();
        if (card && SetData(card, cell)) added.push_back(card);
    });
    ++version;
    return added;
}

void BaseMapData::RemoveCard(CardPtr card) {
    if (!CheckRange(card->Pos())) return;
    if (runLogEnabled) RunLog("移除卡片[", card->GetName(), "]:", card->row, ",", card->col);
    if (At(card->Pos()) == card) At(card->Pos()) = nullptr;
    _allCard.erase(card->dataId);
    ++version;
}

bool BaseMapData::ReplaceCard(const CardPtr& oldCard, const CardPtr& newCard) {
    const Cell cell = oldCard->Pos();
    if (!CheckRange(cell) || At(cell) != oldCard) return false;
    RemoveCard(oldCard);
    SetData(newCard, cell);
    ++version;
    return true;
}

void BaseMapData::ExchangeCard(const CardPtr& card1, const CardPtr& card2) {
    const Cell first = card1->Pos();
    const Cell second = card2->Pos();
    if (!CheckRange(first) || !CheckRange(second)) return;
    At(first) = card2;
    At(second) = card1;
    card1->SetPos(second);
    card2->SetPos(first);
    ++version;
}

void BaseMapData::RemoveAllCards() {
    EachCell([&](Cell cell) {
        if (const CardPtr card = std::exchange(At(cell), nullptr)) _allCard.erase(card->dataId);
    });
    ++version;
}

void BaseMapData::Shuffle() {
    std::vector<CardPtr> cards = GetBaseData([](const BaseData& card) { return !card.IsRole(); });
    RandomTools::Shuffle(cards, &Random);
    auto next = cards.begin();
    EachCell([&](Cell cell) {
        CardPtr& place = At(cell);
        if (!place || place->IsRole()) return;
        place = *next++;
        place->SetPos(cell);
    });
    ++version;
}

RolePtr BaseMapData::PlayerBehind(const RolePtr& carrier) const {
    return IsMatch() ? carrier : RoleCard::Me;
}

bool BaseMapData::IsMyTurn() const {
    return !IsMatch() || (RoleCard::Me->gameState == RoleGameState::Playing && !PvpLink::Now().IsPlayback());
}

void BaseMapData::MoveBackWhenDie(const RolePtr& roleCard, const CardPtr& backCard) {
    At(roleCard->Pos()) = nullptr;
    At(roleLastPos) = roleCard;
    roleCard->SetPos(roleLastPos);
    AddCard(backCard, backCard->Pos());
}

void BaseMapData::AddIntoHideCard(const CardPtr& card) {
    _allCard[card->dataId] = card;
    for (CardPtr& held : hideCards) {
        if (held->dataId == card->dataId) {
            held = card;
            return;
        }
    }
    hideCards.push_back(card);
}

void BaseMapData::RemoveFromHideCard(CardPtr card) {
    _allCard.erase(card->dataId);
    const auto found = std::find_if(hideCards.begin(), hideCards.end(),
                                    [&card](const CardPtr& held) { return held->dataId == card->dataId; });
    if (found != hideCards.end()) hideCards.erase(found);
}

bool BaseMapData::HasLivingMonster() const {
    return !GetMonsters().empty();
}

bool BaseMapData::IsRoleDead() const {
    return RoleCard::Me && RoleCard::Me->isDead;
}

int BaseMapData::RoleArmor() const {
    return RoleCard::Me ? RoleCard::Me->armor : 0;
}

int BaseMapData::RoleMaxHp() const {
    return RoleCard::Me ? RoleCard::Me->MaxHp() : 0;
}

bool BaseMapData::RoleHasTag(const std::string& tagId) const {
    return RoleCard::Me && RoleCard::Me->HasTag(tagId);
}

void BaseMapData::Members(engine::JsonMembers& json) {
    json("id", gameId);
    json("d", data);
    json("_i", _idIndex);
    json("ml", mapLevel);
    json("nodeNo", nodeNo);
    json("ch", chapterId);
    json("dm", levelDifficultyMode);
    json("ms", gameStatus);
    json("v", version);
    json("r", roleInfoList);
    json("sc", stepCount);
    json("tl", turnInLevel);
    json("gsd", gameData);
    json("darknessLayer", darknessLayer);
    json("questionCombo", questionCombo);
    json("hic", hideCards);
    json("exp", exp);
    json("uci", unlockCardIds);
    json("umi", unlockMonsterIds);
    if (json.IsReading()) IndexCards();
}

void BaseMapData::IndexCards() {
    std::erase(roleInfoList, nullptr);
    std::erase(hideCards, nullptr);
    _allCard.clear();
    const auto add = [this](const auto& cards) {
        for (const auto& card : cards)
            if (card) _allCard[card->dataId] = card;
    };
    for (const auto& row : data) add(row);
    add(hideCards);
    add(roleInfoList);
    for (const RolePtr& role : roleInfoList) add(role->handCards);
}

}  // namespace duskvale
