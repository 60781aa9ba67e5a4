#include "game/rules/run/AutoModeHandler.h"

#include <algorithm>
#include <vector>

#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/RandomTools.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/tags/TagIds.h"

namespace duskvale {
namespace {

// The newest last.
std::vector<AutoModeHandler*> handlers;
const ResetWithRun reset(handlers);

}  // namespace

CrazyAutoMode CrazyAutoMode::Instance;

AutoModeHandler* AutoModeHandler::NowHandler() {
    while (!handlers.empty() && !handlers.back()->CheckValid()) handlers.pop_back();
    return handlers.empty() ? nullptr : handlers.back();
}

void AutoModeHandler::AddHandler(AutoModeHandler* handler) {
    if (handler && std::find(handlers.begin(), handlers.end(), handler) == handlers.end()) handlers.push_back(handler);
}

void AutoModeHandler::RemoveHandler(AutoModeHandler* handler) {
    std::erase(handlers, handler);
}

bool CrazyAutoMode::CheckValid() const {
    return RoleCard::Me && RoleCard::Me->HasTag(TagIds::DianKuang);
}

void CrazyAutoMode::AutoOperate(const RolePtr& roleCard) {
    BaseMapData& run = Run();
    std::vector<MoveDir> open;
    for (MoveDir dir : {MoveDir::Up, MoveDir::Left, MoveDir::Down, MoveDir::Right}) {
        if (run.CheckMove(*roleCard, dir)) open.push_back(dir);
    }
    if (open.empty()) {
        run.gameStatus = GameStatus::NoWayOut;
        EM::Send(RunOver{});
    } else {
        Board().AutoMove(PlayerAction::Move(*RoleCard::Me, RandomTools::RandomOne(open, &run.Random)), By::Player);
    }
    Show().ShowMadness(Madness::Full);
}

}  // namespace duskvale
