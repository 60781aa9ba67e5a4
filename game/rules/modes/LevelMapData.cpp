#include "game/rules/modes/LevelMapData.h"

#include <algorithm>
#include <array>

#include "engine/base/Log.h"
#include "game/data/config/ChapterCfg.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/EM.h"
#include "game/framework/save/GlobalData.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/Picture.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/modes/ModeCardGenerators.h"
#include "game/rules/monsters/BaseMonster.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

using enum MoveDir;
// Walked in a boss level, these steps in a row bring a secret.
constexpr std::array MovePwd = {Up, Up, Down, Down, Left, Right, Left, Right, Up, Down};

}  // namespace

// What an undone step brings back besides the board.
struct LevelMapData::State {
    int mapLevel;
    int storeCount;
    std::vector<MoveDir> movePwd;
    bool hasInputPwd;
};

LevelMapData::LevelMapData() {
    EM::Add<ReviveGranted>(life, [this] { Revive(); });
}

void LevelMapData::StartLevelGame(const GameStartResult& startInfo) {
    SetActive();
    LevelMapData& run = *Instance();
    run.nodeCfg = ChapterCfgManager::GetChapterNode(startInfo.chapter, startInfo.mapNo);
    run.cardGenerator = std::make_shared<LevelCardGenerator>();
    run.NewGame(startInfo);
}

void LevelMapData::StartGuideGame() {
    StartRoleInfo role;
    role.roleId = 1;
    role.maxHp = 20;
    role.handCardCount = 3;
    if (const auto& user = UserInfoData::Instance) {
        role.nickName = user->nickName;
        role.avatar = user->avatar;
        role.avatarBorder = user->avatarBorder;
    }
    if (const auto& device = GlobalData::Instance) role.userId = device->nowUserId.value_or(0);

    GameStartResult start;
    start.roleInfos = {role};
    start.chapter = -1;
    start.mapNo = 1;
    start.gameMode = GameMode::Level;
    start.cardIds = {CardIds::HuBi, CardIds::DuanJian, CardIds::HuLuoBo, CardIds::DuanJian};
    StartLevelGame(start);
}

const ChapterLvCfg* LevelMapData::LvCfg() const {
    return ChapterCfgManager::GetLvCfg(chapterId, nodeNo, levelDifficultyMode, mapLevel);
}

void LevelMapData::LoadSuc() {
    nodeCfg = ChapterCfgManager::GetChapterNode(chapterId, nodeNo);
    RefreshBossLvCfg();
    CheckBoss();
}

void LevelMapData::ResetData() {
    reviveCount = levelCoin = levelAd = storeCount = stepsBefore = undone = 0;
    bossCard = _sucBoss = nullptr;
    _bossState.clear();
    _movePwd.clear();
    tempHc.clear();
    _hasInputPwd = nextLevelQueued = discardDone = false;
    BaseMapData::ResetData();
}

int LevelMapData::LevelBoss() const {
    return bossCard ? bossCard->Id() : 0;
}

// ---- Levels --------------------------------------------------------------------------------------------------------

void LevelMapData::NewLvAddCardsSuc() {
    const ChapterLvCfg* level = LvCfg();
    const int steps = level ? level->step : 0;
    RoleCard::Me->SetStepLeft(steps > 0 ? steps : RoleCard::Me->TurnStep());
    storeCount = static_cast<int>(
        GetNormalCards([](const NormalCard& card) { return card.Id() == CardIds::KaPianShangDian; }).size());
    _sucBoss = nullptr;
    RefreshBossLvCfg();
    CheckBoss();
}

void LevelMapData::RefreshBossLvCfg() {
    const ChapterLvCfg* level = LvCfg();
    bossMode = level && level->isBossLv;
    autoPass = level && level->autoPass;
    if (bossMode) RoleCard::Me->SetStepLeft(-1);
}

void LevelMapData::CheckBoss() {
    if (!autoPass) return;
    const auto isBoss = [](const BaseData& card) { return card.IsBoss(); };
    std::vector<MonsterPtr> bosses = GetMonsters(isBoss);
    for (const CardPtr& card : hideCards) {
        if (card->IsBoss() && !card->isDead) bosses.push_back(std::static_pointer_cast<BaseMonster>(card));
    }
    bossCard = bosses.empty() ? nullptr : bosses.front();
    if (!bossCard) engine::Log::Info("boss为空");
}

void LevelMapData::TryTurnStart() {
    // Asked first: a boss who falls only now has to say farewell before the next level comes.
    const bool isLevelOver = RoleCard::Me->StepLeft() == 0;
    BaseMapData::TryTurnStart();
    if (isLevelOver) QueueNextLevel();
}

// The end of a level can be found more than once in a frame, but the run goes on by one level only.
void LevelMapData::QueueNextLevel() {
    if (std::exchange(nextLevelQueued, true)) return;
    // Until then nobody plays on the empty board.
    Later([this, hold = Board().HoldMovie()]() mutable {
        hold.Release();
        nextLevelQueued = false;
        NextLevel();
    });
}

void LevelMapData::NextLevel() {
    const auto difficulty = static_cast<std::size_t>(levelDifficultyMode);
    const std::size_t levels =
        nodeCfg && difficulty < nodeCfg->lvArray.size() ? nodeCfg->lvArray[difficulty].size() : 0;
    if (IsOver()) return;
    if (mapLevel >= static_cast<int>(levels)) {
        gameStatus = GameStatus::Suc;
        EM::Send(RunOver{});
        return;
    }
    if (gameStatus == GameStatus::Discard && discardDone) {
        tempHc.clear();
        gameStatus = GameStatus::Normal;
    } else if (gameStatus == GameStatus::Normal) {
        CheckDiscardMode();
        if (gameStatus == GameStatus::Discard) return RunScreen::Now().ChooseHandCards();
    } else {
        return;
    }
    discardDone = false;

    ClearCardData();
    for (const RolePtr& role : roleInfoList) _allCard[role->dataId] = role;
    stepsBefore = GetStep();
    undone = 0;
    ++mapLevel;
    cardGenerator->NewLv();
    NewLevelAddCard();
    turnInLevel = levelCoin = 0;
    _movePwd.clear();
    TurnTempData::Clear();
    EM::Send(NextLevelReached{});
}

void LevelMapData::JumpLevel(int jumpCount) {
    if (bossMode) return RunScreen::Now().ShowTip("首领挡住了去路");
    ClearCardData();
    ++version;
    mapLevel += jumpCount - 1;
    RoleCard::Me->SetStepLeft(0);
    TryTurnStart();
}

void LevelMapData::RepeatLevel() {
    gameStatus = GameStatus::Normal;
    --mapLevel;
    RoleCard::Me->Resurrection();
    RoleCard::Me->gameState = RoleGameState::TurnEnd;
    NextLevel();
    TryTurnStart();
}

void LevelMapData::ClearCardData() {
    for (auto& row : data) {
        for (CardPtr& card : row) {
            if (card) _allCard.erase(card->dataId);
            card = nullptr;
        }
    }
    while (!hideCards.empty()) RemoveFromHideCard(hideCards.back());
}

// ---- The hand at the end of a level --------------------------------------------------------------------------------

void LevelMapData::CheckDiscardMode() {
    RoleCard& role = *RoleCard::Me;
    const int surplus = static_cast<int>(role.handCards.size()) - role.maxHandCards;
    if (surplus <= 0) return;
    if (role.HasTag(TagIds::DianKuang)) {
        // The mad do not choose.
        for (const NormalCardPtr& card : RandomTools::Sampling(role.handCards, surplus, &Random)) {
            Run().RemoveHandCard(RoleCard::Me, card);
        }
        return;
    }
    gameStatus = GameStatus::Discard;
    tempHc.assign(role.handCards.begin(), role.handCards.end());
    for (const CardPtr& card : tempHc) _allCard.erase(card->dataId);
    role.handCards.clear();
    EM::Send(HandsReplaced{});
}

bool LevelMapData::KeepHandCard(CardPtr card) {
    const RolePtr role = RoleCard::Me;
    const auto found = std::find(tempHc.begin(), tempHc.end(), card);
    if (found == tempHc.end() || static_cast<int>(role->handCards.size()) >= role->maxHandCards) return false;
    actions.Note({static_cast<int>(found - tempHc.begin())});
    tempHc.erase(found);
    return AddToHand(role, std::static_pointer_cast<NormalCard>(card));
}

void LevelMapData::EndDiscard() {
    discardDone = true;
    TryTurnStart();
    EM::Send(OperatorData{RoleCard::Me, OperatorType::DelHandCard});
}

// ---- The end of a turn ---------------------------------------------------------------------------------------------

void LevelMapData::CheckNoWayOut(const RolePtr& roleCard) {
    if (!bossMode) BaseMapData::CheckNoWayOut(roleCard);
}

CountDown LevelMapData::CheckGameOver() {
    const RolePtr role = RoleCard::Me;
    if (CheckDead(role)) return {};
    // A level that is over waits for the next one.
    if (role->StepLeft() == 0) {
        if (!bossMode) {
            ClearCardData();
            ++version;
        }
        return {};
    }
    if (bossMode) return CheckBossModeSuc();
    CheckNoWayOut(role);
    return {};
}

CountDown LevelMapData::CheckBossModeSuc() {
    if (autoPass) {
        const MonsterPtr before = bossCard;
        CheckBoss();
        if (!bossCard) _sucBoss = before;
    }
    if (_sucBoss) {
        RoleCard::Me->SetStepLeft(0);
        return BossLevelSuc(std::exchange(_sucBoss, nullptr));
    }
    AddCards();
    return {};
}

void LevelMapData::BossModeSuc(const MonsterPtr& boss) {
    if (bossMode && !autoPass) _sucBoss = boss;
}

CountDown LevelMapData::BossLevelSuc(const MonsterPtr& boss) {
    // Only snapshots tell it, but its draw moves the run's luck on: without it every later level is another.
    levelCoin = GetLevelCoin();
    MovieHold hold = Board().HoldMovie();
    const CountDown lastWords = RunScreen::Now().BossFarewell(boss);
    return lastWords.End([boss] { return Show().PlayBossExit(boss); }).End([this, hold]() mutable {
        ClearCardData();
        ++version;
        NextLevel();
        hold.Release();
    });
}

MoveEndAddCardWay LevelMapData::GetAddCardWay(Cell pos, MoveDir /*dir*/) const {
    return bossMode && !At(pos) ? MoveEndAddCardWay::FollowPlayer : MoveEndAddCardWay::None;
}

bool LevelMapData::SetData(const CardPtr& card, Cell cell) {
    if (!BaseMapData::SetData(card, cell)) return false;
    if (!card->IsMonster() && !card->IsRole() && card->Id() == CardIds::KaPianShangDian) ++storeCount;
    return true;
}

void LevelMapData::Revive() {
    if (BaseMapData::Instance.get() != this || !RoleCard::Me) return;
    gameStatus = GameStatus::Normal;
    ++reviveCount;
    Seal(Undo::Fall);
    RoleCard::Me->Resurrection();
    // Killed by a card, the role has not finished its turn.
    RoleCard::Me->gameState = RoleGameState::TurnEnd;
    if (gameStatus == GameStatus::Normal) AddCards();
    TryTurnStart();
}

int LevelMapData::GetLevelCoin() {
    const int kills = GameData::GetLevelMonsterKillNumber();
    const int draw = Random.Next(5);
    return std::min(20, std::max(2, draw + kills / 2)) + 10;
}

int LevelMapData::GetLevelAd() {
    const int draw = Random.Next(100);
    if (draw < 10) return 2;
    if (draw < 20) return 3;
    if (draw > 90) return 10;
    return draw > 80 ? 8 : 5;
}

LevelMapData::BossState LevelMapData::GetBossState(int bossId) const {
    const auto found = _bossState.find(bossId);
    return found == _bossState.end() ? NotShown : found->second;
}

// ---- The secret of the boss levels ---------------------------------------------------------------------------------

CardPtr LevelMapData::PlayerMove(const RolePtr& roleCard, MoveDir direction) {
    CardPtr target = BaseMapData::PlayerMove(roleCard, direction);
    if (target) AddMovePwd(direction);
    return target;
}

void LevelMapData::AddMovePwd(MoveDir direction) {
    if (!bossMode || _hasInputPwd) return;
    if (direction != MovePwd[_movePwd.size()]) {
        _movePwd.clear();
        return;
    }
    _movePwd.push_back(direction);
    if (_movePwd.size() == MovePwd.size()) RewardMovePwd();
}

void LevelMapData::RewardMovePwd() {
    Finds::Now().Achievement(AchieveIds::SecretSteps);
    _hasInputPwd = true;
    _movePwd.clear();

    // Clockwise from above.
    constexpr std::array<Cell, 8> around = {{{-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}}};
    const Cell me = RoleCard::Me->Pos();
    std::vector<Cell> cells;
    for (Cell step : around) {
        const Cell cell{me.row + step.row, me.col + step.col};
        const CardPtr card = GetBaseData(cell, true);
        if (card && !card->IsRole() && card != bossCard) cells.push_back(cell);
    }
    if (cells.empty()) return;
    const Cell cell = cells[static_cast<std::size_t>(Random.Next(static_cast<int>(cells.size())))];
    CardUtils::CardReplace(Board().GetCellView(cell), CardFactory::CreateCard(CardIds::MiJi, 0));
}

// ---- Undone steps, and the snapshot --------------------------------------------------------------------------------

BaseMapData::Undo LevelMapData::CanUndo() const {
    static const DuskvaleGameConfig usual;
    const DuskvaleGameConfig& settings = DuskvaleGameConfig::Now ? *DuskvaleGameConfig::Now : usual;
    const bool isLesson = chapterId < 1;
    if (isLesson) return Undo::Never;
    if (undone >= settings.undosPerLevel) return Undo::Used;
    if (GetStep() <= stepsBefore) return Undo::NoStep;
    // Who has fallen may be revived.
    if (IsOver()) return Undo::Fall;
    return GetStep() <= sealedSteps ? sealedBy : Undo::Possible;
}

void LevelMapData::UndoStep() {
    ++undone;
    BaseMapData::UndoStep();
}

std::any LevelMapData::ModeState() const {
    return State{mapLevel, storeCount, _movePwd, _hasInputPwd};
}

void LevelMapData::SetModeState(const std::any& state) {
    const auto& before = std::any_cast<const State&>(state);
    storeCount = before.storeCount;
    _movePwd = before.movePwd;
    _hasInputPwd = before.hasInputPwd;
    _sucBoss = nullptr;
    if (mapLevel != before.mapLevel) {
        // The step was the last one of the level before.
        mapLevel = before.mapLevel;
        cardGenerator->NewLv();
        const ChapterLvCfg* level = LvCfg();
        bossMode = level && level->isBossLv;
        autoPass = level && level->autoPass;
    }
    if (bossCard) bossCard = std::dynamic_pointer_cast<BaseMonster>(GetCardByDataId(bossCard->dataId));
    CheckBoss();
}

void LevelMapData::Members(engine::JsonMembers& json) {
    BaseMapData::Members(json);
    json("thc", tempHc);
    json("rc", reviveCount);
    json("lc", levelCoin);
    json("mpwd", _movePwd);
    json("hip", _hasInputPwd);
    json("la", levelAd);
    json("bs", _bossState);
    json("boss", bossCard);
    json("storeCount", storeCount);
}

}  // namespace duskvale
