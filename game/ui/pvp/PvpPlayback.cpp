#include "game/ui/pvp/PvpPlayback.h"

#include "engine/base/Clock.h"
#include "game/board/SceneCardManager.h"
#include "game/board/SceneMap.h"
#include "game/data/stores/PlayerOfRun.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/net/Payload.h"
#include "game/rules/border/Board.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/RunEvents.h"
#include "game/ui/pvp/PvpReportWindow.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/Modes.h"

namespace duskvale {
namespace {

PerPlayer<PvpPlayback> playback;

}  // namespace

PvpPlayback::PvpPlayback() {
    EM::Add<RunLeft>(life, [this] { Stop(); });
}

void PvpPlayback::OnRecord(const NetEventData& event) {
    const auto match = PayloadOf<PvpNetReconnectVo>(event);
    // The player may have gone on to something else meanwhile.
    if (match && UIM::IsShow<PvpReportWindow>()) playback->Start(*match);
}

void PvpPlayback::Start(const PvpNetReconnectVo& match) {
    actions.assign(match.actions.rbegin(), match.actions.rend());
    restSince = lastGiven = engine::Clock::MonotonicMs();
    UIM::Close<PvpReportWindow>();
    PvpLink::Use(this);
    GameLogic::StartNewGame(WithPlayer(match.startResult));
    SceneMap::GameStart();
    UIM::Switch<GameWindow>(WindowCloseMovie::Fade, WindowOpenMovie::None);
    FM::RegisterUpdate({this, "Frame", [this] { Frame(); }, life});
}

void PvpPlayback::Frame() {
    // Time to see what has come of an action; and after so long nothing more will come of it.
    constexpr int pause = 900, longest = 20000;
    const auto* window = UIM::Get<GameWindow>();
    if (!window || !window->isOpen) return;
    const std::int64_t now = engine::Clock::MonotonicMs();
    const bool isAtRest =
        window->CanTouch() && SceneMap::ActionCount() == 0 && !Board().MoviePlaying() && !SceneMap::Cards()->IsMoving();
    if (!isAtRest) restSince = now;
    const bool isStuck = now - lastGiven > longest;
    if (now - restSince < pause && !isStuck) return;
    if (actions.empty() || isStuck) {
        // Once, although the window takes a moment to go.
        FM::CancelUpdate({this, "Frame", [] {}});
        GameTips::Open("回放结束");
        return Mode::Of(GameMode::PvP).leave();
    }
    restSince = lastGiven = now;
    const PvpActionVo next = actions.back();
    actions.pop_back();
    EM::Send(PvpActionData{next});
}

void PvpPlayback::Stop() {
    if (&PvpLink::Now() != this) return;
    PvpLink::Use(nullptr);
    FM::CancelUpdate({this, "Frame", [] {}});
    actions.clear();
}

}  // namespace duskvale
