#include "game/board/PvpReplay.h"

#include <optional>

#include "engine/base/Log.h"
#include "game/board/Handle.h"
#include "game/board/SceneCardManager.h"
#include "game/framework/base/EM.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/cards/RoleEvents.h"
#include "game/rules/match/PvpMessages.h"

namespace duskvale {
namespace {

PvpMapData& Match() {
    return *PvpMapData::Instance();
}

}  // namespace

PvpReplay::PvpReplay(SceneCardManager& cards) : cards(cards) {
    EM::Add<PvpActionData>(life, [this](const PvpActionData& action) {
        Handle::Cancel();
        Add(action.data);
    });
}

void PvpReplay::Add(const PvpActionVo& message) {
    // The match may have been left meanwhile.
    if (BaseMapData::Instance != PvpMapData::Instance()) return;
    // The ends of turns and of the match happen here by themselves.
    using enum PvpActionType;
    for (PvpActionType played : {Player_Move, Player_Attack, Player_Use_Card, Player_Time_Out})
        if (message.type == played) waiting.push_back(message);
}

void PvpReplay::Step() {
    const auto isStill = [this] {
        return !Board().MoviePlaying() && !cards.IsMoving() && Board().IsUpToDate() && Run().IsSettled();
    };
    // A turn that runs out before the cards are dealt would change them.
    if (!BaseMapData::InMatch() || !BaseMapData::isGaming || !isStill()) return;
    Match().AtRest();
    while (!waiting.empty()) {
        const PvpActionVo message = waiting.front();
        const bool isTimeout = message.type == PvpActionType::Player_Time_Out;
        const RolePtr role = Match().RoleOf(message.actionPlayer);
        if (role && role->gameState != RoleGameState::Playing && !isTimeout) return;
        waiting.pop_front();
        Match().lastAction = message.ser;
        if (const std::optional<PlayerAction> action = FromMessage(message)) {
            const bool tellsTime = isTimeout || message.type == PvpActionType::Player_Move;
            if (tellsTime) Match().SetTurnTimeout(message.timeout);
            return Board().AutoMove(*action, By::Record);
        }
        engine::Log::Error("对手的操作无效，已忽略: " + std::to_string(message.ser));
    }
}

void PvpReplay::FastActions(const std::vector<PvpActionVo>& actions) {
    for (const PvpActionVo& data : actions) {
        if (data.actionPlayer != 0) Add(data);
    }
    const CatchingUp fast;
    while (!waiting.empty()) {
        const std::size_t before = waiting.size();
        // Rules ask what the views show.
        Board().Refresh(CardDisplayType::None, CardDisplayType::None);
        Step();
        if (waiting.size() < before) continue;
        engine::Log::Error("快速模式 玩家状态不对 剩余action" + std::to_string(waiting.size()));
        waiting.clear();
    }
    Board().Refresh(CardDisplayType::None, CardDisplayType::None);
    cards.ResetDisplay();
    EM::Send(HandsReplaced{});
}

}  // namespace duskvale
