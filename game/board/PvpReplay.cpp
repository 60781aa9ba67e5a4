#include "game/board/PvpReplay.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/board/Handle.h"
#include "game/board/SceneCardManager.h"
#include "game/framework/base/EM.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/CardUtils.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {
namespace {

PvpMapData& Run() {
    return *PvpMapData::Instance();
}

std::vector<Cell> CellsOf(const PvpActionVo& data) {
    std::vector<Cell> cells;
    for (const std::vector<int>& cell : data.target) cells.push_back({cell[0], cell[1]});
    return cells;
}

// An undone step has put other roles in the places of those that an action knew.
RolePtr RoleOf(int userId) {
    return Run().GetRole([userId](const RoleCard& role) { return role.userId == userId; });
}

}  // namespace

PvpReplay::PvpReplay(SceneCardManager& cards) : cards(cards) {
    EM::Add<PvpActionData>(life, [this](const PvpActionData& action) {
        Handle::Cancel();
        waiting.push_back(action);
    });
}

bool PvpReplay::IsValid(const PvpActionData& action) {
    if (BaseMapData::NowGameMode() != GameMode::PvP || !action.role || !RoleOf(action.role->userId)) return false;
    const PvpActionVo& data = action.data;
    if (action.type == PvpActionData::Timeout) return data.step >= 0 && data.step <= Run().GetStep();
    const bool needsCell = data.type == PvpActionType::Player_Move || data.type == PvpActionType::Player_Attack;
    if (needsCell && data.target.empty()) return false;
    return std::all_of(data.target.begin(), data.target.end(), [](const std::vector<int>& cell) {
        return cell.size() == 2 && BaseMapData::CheckRange({cell[0], cell[1]});
    });
}

void PvpReplay::Step() {
    while (!waiting.empty() && !IsValid(waiting.front())) {
        engine::Log::Error("对手的操作无效，已忽略: " + std::to_string(waiting.front().data.ser));
        waiting.pop_front();
    }
    if (waiting.empty() || Board().MoviePlaying() || cards.IsMoving()) return;
    const PvpActionData action = waiting.front();
    const bool isOnTurn = RoleOf(action.role->userId)->gameState == RoleGameState::Playing;
    if (!isOnTurn && action.type != PvpActionData::Timeout) return;
    waiting.pop_front();
    Play(action);
}

void PvpReplay::Play(const PvpActionData& action) {
    if (action.type == PvpActionData::Timeout) return Timeout(action);
    const RolePtr role = RoleOf(action.role->userId);
    const std::vector<Cell> cells = CellsOf(action.data);
    switch (action.data.type) {
        case PvpActionType::Player_Move:
            Run().SetTurnTimeout(action.data.timeout);
            return Move(role, cells);
        case PvpActionType::Player_Use_Card:
            return UseCard(role, action.data, cells);
        case PvpActionType::Player_Attack:
            cards.RoleAttack(CardUtils::CalDirByPos(role->Pos(), cells.front()), role, 0);
            return;
        default:
            return;
    }
}

// The first cell is where it leads; the others were chosen for what the role met there.
void PvpReplay::Move(const RolePtr& role, std::vector<Cell> cells) {
    const MoveDir dir = CardUtils::CalDirByPos(role->Pos(), cells.front());
    cells.erase(cells.begin());
    Run().ResetLastCardSelectPos(std::move(cells));
    Board().AutoMove(role, dir);
}

void PvpReplay::UseCard(const RolePtr& role, const PvpActionVo& data, std::vector<Cell> cells) {
    NormalCardPtr card;
    if (role == RoleCard::Me) {
        // The player's own card, from before the match was left.
        const auto& hand = role->handCards;
        const auto held = std::find_if(hand.begin(), hand.end(), [&data](const NormalCardPtr& each) {
            const NormalCardPtr real = each->RealEffectCard();
            return real->Id() == data.card && real->GetNowLv() == data.cardLv;
        });
        if (held != hand.end()) card = *held;
    } else {
        card = CardFactory::CreateCard(data.card, data.cardLv);
    }
    if (!card) return engine::Log::Error("对手使用的卡片无效，已忽略: " + std::to_string(data.card));
    card->ResetExVal(data.cardExVal);
    Run().ResetLastCardSelectPos(std::move(cells));
    TurnFlow::UseHandCard(role, card);
}

// The player has let the time run out: what was begun in the turn is undone, and it costs some health.
void PvpReplay::Timeout(const PvpActionData& action) {
    Run().SetTurnTimeout(action.data.timeout);
    const int steps = Run().GetStep() - action.data.step;
    engine::Log::Info("倒退 " + std::to_string(steps));
    if (steps > 0) Run().RecoverStep(steps);
    const RolePtr role = RoleOf(action.role->userId);
    const ValChangeInfo loss(nullptr, -RoleCard::TimeoutLife, nullptr, ChangeType::System);
    const ValChangeResult result = role->ValChange(loss);
    role->TimeoutAdd();
    CardUtils::PlayValChangeText(Board().GetRoleCardView(role), loss, result);
    Run().EndTurn(role).End([hold = Board().HoldMovie()] {});
}

void PvpReplay::FastActions(const std::vector<PvpActionVo>& actions) {
    for (const PvpActionVo& data : actions) {
        if (data.actionPlayer == 0) continue;
        const bool isTimeout = data.type == PvpActionType::Player_Time_Out;
        waiting.push_back(
            {isTimeout ? PvpActionData::Timeout : PvpActionData::Action, RoleOf(data.actionPlayer), data});
    }
    if (!waiting.empty()) {
        struct Fast {
            Fast() { BaseMapData::isFastMode = true; }
            ~Fast() { BaseMapData::isFastMode = false; }
        } fast;
        while (!waiting.empty()) {
            const std::size_t before = waiting.size();
            Step();
            // Rules ask what the views show.
            Board().Refresh(CardDisplayType::None, CardDisplayType::None);
            if (waiting.size() < before) continue;
            engine::Log::Error("快速模式 玩家状态不对 剩余action" + std::to_string(waiting.size()));
            waiting.clear();
        }
    }
    cards.ResetDisplay();
    EM::Send(HandsReplaced{});
}

}  // namespace duskvale
