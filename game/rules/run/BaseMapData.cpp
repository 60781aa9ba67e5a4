// What a run counts and answers. Its cards are in CardsOfRun.cpp, its turns in RunTurns.cpp, the history in
// RunHistory.cpp.
#include "game/rules/run/BaseMapData.h"

#include <algorithm>
#include <array>

#include "game/data/config/JiYiCfgManager.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/PvpLink.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/MapHistory.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/ValueIn.h"

namespace duskvale {

std::shared_ptr<BaseMapData> BaseMapData::Instance;
bool BaseMapData::isFastMode = false;
bool BaseMapData::isGaming = false;

static std::array<std::shared_ptr<BaseMapData>, static_cast<std::size_t>(GameMode::Count)> models;
static const ResetWithPlayer reset(BaseMapData::Instance, BaseMapData::isFastMode, models);
static const ResetWithRun resetRun(BaseMapData::isGaming);

CardsOfRun& RunCards() {
    return Run();
}

BaseMapData::BaseMapData() = default;
BaseMapData::~BaseMapData() = default;

std::shared_ptr<BaseMapData>& BaseMapData::HeldModel(duskvale::GameMode mode) {
    return models[static_cast<std::size_t>(mode)];
}

void BaseMapData::Later(std::function<void()> step) {
    FM::Nextframe({Session::RunLife(), std::move(step)});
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
    Seal(Undo::Gain);
    player.souls.insert(monsterId);
    Finds::Now().Soul(monsterId);
}

void BaseMapData::FoundFragment(int id) {
    Seal(Undo::Gain);
    player.fragments.insert(id);
    Finds::Now().Fragment(id);
    if (const JiYiPartCfg* part = JiYiCfgManager::GetCfg(id)) RunScreen::Now().ShowTip("获得" + part->Name());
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

bool BaseMapData::SetData(const CardPtr& card, Cell cell) {
    if (!CardsOfRun::SetData(card, cell)) return false;
    if (card->IsMonster() && !player.monsters.contains(card->Id())) unlockMonsterIds.insert(card->Id());
    return true;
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

}  // namespace duskvale
