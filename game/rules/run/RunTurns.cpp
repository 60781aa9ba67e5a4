// The life of a run: its start, the fixed order of a turn, the hand, and its end.
#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/base/Clock.h"
#include "game/data/config/CardTables.h"
#include "game/data/ids/AchieveIds.h"
#include "game/data/ids/CardIds.h"
#include "game/data/stores/UserFuWenData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Finds.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameData.h"
#include "game/rules/run/MapHistory.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunLog.h"
#include "game/rules/run/TurnTempData.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {

void BaseMapData::NewGame(const GameStartResult& startInfo) {
    Session::EndRun();
    ResetData();
    openConsequences = 0;
    lastBlow = {};
    settledTokens.clear();
    seed = static_cast<std::uint32_t>(startInfo.seed);
    if (seed == 0) seed = static_cast<std::uint32_t>(engine::Clock::UnixMs());
    useCardIds = startInfo.cardIds;
    player = startInfo.player;
    _allCard.clear();
    levelDifficultyMode = startInfo.difficult;
    gameId = startInfo.gameId;
    nodeNo = startInfo.mapNo;
    chapterId = startInfo.chapter;
    Random = TinyMT32Random(seed, true);
    cardGenerator->NewGame(Random, useCardIds);
    InitRole(startInfo);
    gameStatus = GameStatus::NewGame;
    mapHistory.clear();
    sealedSteps = 0;
    actions = {};
}

std::vector<std::shared_ptr<FuWenData>> BaseMapData::RunesOf(const StartRoleInfo& info) {
    std::vector<std::shared_ptr<FuWenData>> runes;
    for (const UserRuneVo& rune : info.runes) runes.push_back(UserFuWenData::CreateData(rune));
    return runes;
}

void BaseMapData::InitRole(const GameStartResult& startInfo) {
    roleInfoList.clear();
    _userInfos.clear();
    RoleCard::Me = nullptr;
    for (const StartRoleInfo& info : startInfo.roleInfos) {
        const RoleVo* cfg = CardTables::GetRole(info.roleId);
        RolePtr role =
            cfg ? CardFactory::CreateRole(cfg->CreateNew(info.maxHp, info.armor, info.handCardCount)) : nullptr;
        if (!role) throw std::runtime_error("a run starts with the unknown role " + std::to_string(info.roleId));
        role->userId = info.userId;
        role->Init({});
        role->SetProperties(info);
        role->SetRuneTrigger(RunesOf(info));
        role->nowHp = info.nowHp > 0 ? info.nowHp : role->MaxHp();
        if (GlobalData::IsNowUser(info.userId)) RoleCard::Me = role;
        roleInfoList.push_back(role);
        _userInfos[info.userId] = info;
    }
    if (roleInfoList.empty()) throw std::runtime_error("a run starts without a role");
    if (!RoleCard::Me) RoleCard::Me = roleInfoList.front();
    for (const RolePtr& role : roleInfoList) {
        role->dataId = NextId();
        _allCard[role->dataId] = role;
    }
}

void BaseMapData::ResetData() {
    static_cast<RunCounts&>(*this) = {};
    gameId = 0;
    mapLevel = 1;
    chapterId = -1;
    gameStatus = GameStatus::Normal;
    unlockCardIds.clear();
    unlockMonsterIds.clear();
    knowMonsterIds.clear();
    gameData = std::make_shared<GameData>();
    GameData::Begin(gameData, *this);
    hideCards.clear();
    data = {};
}

void BaseMapData::GameStart() {
    if (gameStatus != GameStatus::NewGame) return;
    gameStatus = GameStatus::Normal;
    for (const RolePtr& role : roleInfoList) role->NewGameStart();
    NewLevelAddCard();
    TryTurnStart();
}

void BaseMapData::NewLevelAddCard() {
    const std::vector<CardPtr> cards = cardGenerator->InitMap();
    RunLog("初始化数量:", static_cast<int>(cards.size()));
    for (const CardPtr& card : cards) {
        if (card) SetData(card, card->Pos());
    }
    NewLvAddCardsSuc();
    ++version;
}

void BaseMapData::TryTurnStart() {
    const bool isOver = std::all_of(roleInfoList.begin(), roleInfoList.end(),
                                    [](const RolePtr& role) { return role->gameState == RoleGameState::TurnEnd; });
    if (!isOver || roleInfoList.empty()) return;
    for (const RolePtr& role : roleInfoList) role->TurnStart();
    const RolePtr first = roleInfoList.front();
    GiveTurn(first);
    EM::Send(OperatorData{first, OperatorType::TurnStart});
}

void BaseMapData::GiveTurn(const RolePtr& role) {
    role->gameState = RoleGameState::Playing;
    EM::Send(NowTurnRoleChanged{role});
    RunLog("当前回合玩家:", role->userId);
}

CountDown BaseMapData::Follow(const CountDown& consequence) {
    if (consequence.IsFinished()) return consequence;
    ++openConsequences;
    return consequence.End([this, run = WeakOwner(Session::RunLife())] {
        if (!run.IsAlive() || --openConsequences > 0) return;
        for (const CountDown& waiting : std::exchange(settledTokens, {})) waiting.Next();
    });
}

CountDown BaseMapData::Settled() {
    if (openConsequences == 0) return {};
    settledTokens.push_back(CountDown::Start(1));
    // Who else has waited may have set something new going.
    return settledTokens.back().End([this] { return Settled(); });
}

CardPtr BaseMapData::PlayerMove(const RolePtr& roleCard, MoveDir direction) {
    CardPtr target = CheckMove(*roleCard, direction);
    if (!target) return nullptr;
    AddHistory();
    lastMove = direction;
    roleLastPos = roleCard->Pos();
    At(roleLastPos) = nullptr;
    At(target->Pos()) = roleCard;
    roleCard->SetPos(target->Pos());
    gameStatus = GameStatus::Moving;
    roleCard->gameState = RoleGameState::Move;
    return target;
}

CountDown BaseMapData::PlayerMoveEndAddCards(Cell pos, MoveDir dir) {
    switch (GetAddCardWay(pos, dir)) {
        case MoveEndAddCardWay::Original:
            return ShowAdded(AddCards(), {});
        case MoveEndAddCardWay::FollowPlayer:
            return FillBehind(pos, CardUtils::Reverse(dir));
        default:
            return {};
    }
}

CountDown BaseMapData::FillBehind(Cell pos, MoveDir back) {
    // The cards in line behind the cell that the role has left close up towards it.
    struct Slide {
        ViewPtr view;
        Cell from;
    };
    std::vector<Slide> slides;
    Cell cur = pos;
    bool gapBefore = !At(cur);
    for (Cell next = CardUtils::MoveToNext(cur, back); CheckRange(next); next = CardUtils::MoveToNext(next, back)) {
        const CardPtr card = At(next);
        if (card && card->IsRole()) break;
        if (!card) {
            gapBefore = true;
        } else if (gapBefore) {
            At(next) = nullptr;
            At(cur) = card;
            card->SetPos(cur);
            slides.push_back({Board().GetCellView(cur), next});
        }
        cur = next;
    }
    const std::vector<CardPtr> added = AddCards();
    std::vector<CountDown> tokens;
    for (const Slide& slide : slides) {
        Board().SetData(slide.view, GetBaseData(slide.view->gridPos, true));
        tokens.push_back(Board().SlideIn(slide.view, slide.from));
    }
    return ShowAdded(added, std::move(tokens));
}

CountDown BaseMapData::ShowAdded(const std::vector<CardPtr>& added, std::vector<CountDown> tokens) {
    for (const CardPtr& card : added) {
        const ViewPtr view = Board().GetCellView(card->Pos());
        Board().Hide(view);
        Board().SetData(view, card);
        tokens.push_back(Board().Show(view, CardDisplayType::Scale));
    }
    return CountDown::Start(tokens);
}

CountDown BaseMapData::MoveEnd(const RolePtr& roleCard, bool /*isTimeout*/) {
    if (runLogEnabled) {
        RunLog("开始处理[", roleCard->GetName(), "]的移动结束逻辑，玩家当前位置:", roleCard->row, ",", roleCard->col);
    }
    roleCard->gameState = RoleGameState::TurnSettlement;
    if (roleCard->StepLeft() > 0) roleCard->SetStepLeft(roleCard->StepLeft() - 1);
    EM::Send(MoveCompleted{roleCard});
    const CountDown tags = CheckDead(roleCard) ? CountDown() : roleCard->DoTag();
    return tags.End([this, roleCard] {
        roleCard->gameState = RoleGameState::TurnEnd;
        return RoleTurnOver(roleCard);
    });
}

CountDown BaseMapData::RoleTurnOver(const RolePtr& roleCard) {
    if (runLogEnabled) RunLog("玩家", roleCard->userId, "[", roleCard->GetName(), "]的回合结束逻辑");
    return roleCard->TurnOver().End([this] { return CheckGameOver(); }).End([this]() -> CountDown {
        if (const RolePtr next =
                GetRole([](const RoleCard& role) { return role.gameState == RoleGameState::Waiting; })) {
            GiveTurn(next);
            return {};
        }
        // Nobody hurts a winner.
        const bool isWon = gameStatus == GameStatus::Suc;
        const CountDown others = isWon ? CountDown() : DoCardTurn().End([this] { return DoCardTag(); });
        return others.End([this] { return TurnOver(); }).End([this] { return SendTurnEnd(); });
    });
}

// One card after the other: what it draws and meets must not depend on how long the pictures of another take. A card
// that an earlier one has removed from the run is left out.
template <class Step>
CountDown BaseMapData::EachCard(bool includeHide, bool includeRoles, Step step) {
    CountDown before;
    for (const CardPtr& card : GetAllEffectCard(includeHide)) {
        const auto next = [this, card, includeRoles, step] {
            const bool takesPart = card->IsRole() ? includeRoles : _allCard.contains(card->dataId);
            return takesPart ? step(*card).End([this] { return Settled(); }) : CountDown();
        };
        before = before.IsFinished() ? next() : before.End(next);
    }
    return before;
}

CountDown BaseMapData::DoCardTurn() {
    return EachCard(true, true,
                    [](BaseData& card) { return card.HasTag(TagIds::XuanYun) ? CountDown() : card.TurnEffect(); });
}

CountDown BaseMapData::DoCardTag() {
    return EachCard(false, false, [](BaseData& card) { return card.DoTag(); });
}

CountDown BaseMapData::TurnOver() {
    ++stepCount;
    ++turnInLevel;
    return EachCard(true, false, [](BaseData& card) { return card.TurnOver(); }).End([this] {
        if (gameStatus == GameStatus::Moving) gameStatus = GameStatus::Normal;
        TurnTempData::Clear();
        return CheckGameOver();
    });
}

bool BaseMapData::CheckDead(const RolePtr& roleCard) {
    if (!roleCard->IsOutOfHp()) return false;
    // A run ends once.
    if (!IsOver()) {
        gameStatus = GameStatus::Die;
        RunLog("游戏结束:Die");
        Later([] { EM::Send(RunOver{}); });
    }
    return true;
}

void BaseMapData::CheckNoWayOut(const RolePtr& roleCard) {
    if (gameStatus != GameStatus::Normal || CheckNext(roleCard)) return;
    gameStatus = GameStatus::NoWayOut;
    if (roleCard == RoleCard::Me && lastEffectCard && lastEffectCard->Id() == CardIds::DiaoYuGan) {
        Finds::Now().Achievement(AchieveIds::SavedByFishingRod);
    }
    Later([] { EM::Send(RunOver{}); });
}

bool BaseMapData::CheckNext(const RolePtr& roleCard) const {
    if (CheckAround(*roleCard)) return true;
    const auto& hand = RoleCard::Me->handCards;
    return std::any_of(hand.begin(), hand.end(), [](const NormalCardPtr& card) { return card->MayContinue(); });
}

// The hands of other players are only counted: which card leaves them is not known here.
bool BaseMapData::TakeFromHand(RoleCard& role, NormalCardPtr card) {
    auto& hand = role.handCards;
    if (&role != RoleCard::Me.get()) {
        if (hand.empty()) return false;
        hand.pop_back();
        return true;
    }
    const auto found = std::find(hand.begin(), hand.end(), card);
    if (found == hand.end()) return false;
    _allCard.erase(card->dataId);
    hand.erase(found);
    return true;
}

void BaseMapData::UseHandCard(const RolePtr& roleCard, NormalCardPtr card) {
    AddHistory();
    const bool isTaken = TakeFromHand(*roleCard, card);
    if (isTaken || roleCard != RoleCard::Me) EM::Send(HandCardChangeData{roleCard, card, false});
}

bool BaseMapData::HasRoomInHand(const RoleCard& role) const {
    constexpr int leastLimit = 20;
    const int limit = MayOverfillHand() ? std::max(role.maxHandCards, leastLimit) : role.maxHandCards;
    return static_cast<int>(role.handCards.size()) < limit;
}

bool BaseMapData::AddToHand(const RolePtr& roleCard, const NormalCardPtr& card) {
    auto& hand = roleCard->handCards;
    if (!HasRoomInHand(*roleCard)) {
        if (MayOverfillHand()) RunScreen::Now().ShowTip("手牌插槽已满,无法获取更多手牌");
        return false;
    }
    if (roleCard == RoleCard::Me) {
        if (std::find(hand.begin(), hand.end(), card) != hand.end()) return false;
        _allCard[card->dataId] = card;
    }
    hand.push_back(card);
    EM::Send(HandCardChangeData{roleCard, card, true});
    return true;
}

void BaseMapData::RemoveHandCard(const RolePtr& roleCard, NormalCardPtr card) {
    bool isTaken = TakeFromHand(*roleCard, card);
    if (!isTaken && roleCard == RoleCard::Me && card) {
        const auto& hand = roleCard->handCards;
        const auto equal = std::find_if(hand.begin(), hand.end(), [&card](const NormalCardPtr& held) {
            return held->Id() == card->Id() && held->GetNowLv() == card->GetNowLv();
        });
        isTaken = equal != hand.end() && TakeFromHand(*roleCard, *equal);
    }
    if (!isTaken) return;
    EM::Send(HandCardChangeData{roleCard, card, false});
    // A card that could have kept play going has left.
    if (roleCard == RoleCard::Me && card->MayContinue()) CheckNoWayOut(roleCard);
}

}  // namespace duskvale
