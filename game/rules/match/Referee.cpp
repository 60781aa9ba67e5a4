#include "game/rules/match/Referee.h"

#include "game/data/config/GameConfig.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/time/FM.h"
#include "game/rules/border/CardView.h"
#include "game/rules/cards/NormalCard.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/items/BaseWeapon.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/TurnFlow.h"

namespace duskvale {
namespace {

Referee::State Now() {
    Referee::State state;
    const auto& roles = Run().roleInfoList;
    if (const RolePtr next = Run().FindCurrentRoleCard()) state.nextPlayer = next->userId;
    state.step = Run().GetStep();
    state.rounds = Run().stepCount;
    for (const RolePtr& role : roles)
        if (role->IsOutOfHp() && state.loser == 0) state.loser = role->userId;
    state.owner = StateOf(*roles.at(0));
    state.guest = StateOf(*roles.at(1));
    if (const auto& done = Run().actions.All(); !done.empty()) state.choices = done.back().choices;
    state.digest = MatchDigest();
    return state;
}

}  // namespace

void Referee::Settle() {
    for (int frame = 0; frame < 3; ++frame) {
        FM::Update();
        TurnFlow::Idle();
    }
}

void Referee::Learn(const std::string& bundle) {
    GameConfig::ParseCfg(bundle);
    GlobalData::Instance = std::make_shared<GlobalData>();
    GameLogic::Init();
}

Referee::State Referee::Play(const GameStartResult& start, int player, const std::vector<PvpActionVo>& done) {
    TurnFlow::Close();
    GlobalData::Instance->nowUserId = player;
    GameLogic::StartNewGame(start);
    TurnFlow::Open();
    Settle();
    for (const PvpActionVo& action : done) {
        if (const auto played = FromMessage(action)) TurnFlow::Do(*played, By::Record);
        Settle();
    }
    return Now();
}

std::string Referee::Refusal(const PvpActionVo& next) {
    const RolePtr role = Run().RoleOf(next.actionPlayer);
    if (!role || role != RoleCard::Me) return "a player of another match";
    if (role->gameState != RoleGameState::Playing) return "the other one's turn";
    if (next.type == PvpActionType::Player_Time_Out) return "a time-out that a player tells";
    const std::optional<PlayerAction> action = FromMessage(next);
    if (!action) return "a cell out of the board, or a card that is not in the hand";
    const Cell at = next.target.empty() ? Cell{} : Cell{next.target[0][0], next.target[0][1]};
    switch (action->kind) {
        case PlayerAction::Kind::Move: {
            const CardPtr target = Run().CheckMove(*role, action->dir);
            return target && target->Pos() == at ? "" : "a way that is not open";
        }
        case PlayerAction::Kind::Attack:
            return TurnFlow::Aim(role, action->dir) && role->NowWeapon->targets.front()->c->Pos() == at
                       ? ""
                       : "an attack that reaches nothing";
        default: {
            const NormalCardPtr& held = role->handCards.at(static_cast<std::size_t>(action->card.place));
            return PlayerAction::HandCard(*role, held).card == action->card ? "" : "another card than in the hand";
        }
    }
}

Referee::State Referee::Do(const PvpActionVo& next) {
    TurnFlow::Do(*FromMessage(next), By::Record);
    Settle();
    return Now();
}

}  // namespace duskvale
