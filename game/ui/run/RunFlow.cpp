#include "game/ui/run/RunFlow.h"

#include <optional>
#include <string>
#include <utility>

#include "engine/base/Json.h"
#include "game/board/SceneMap.h"
#include "game/data/stores/PlayerOfRun.h"
#include "game/framework/base/Session.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/time/TimeUtil.h"
#include "game/framework/window/GameTips.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/NetEventManager.h"
#include "game/net/ReceiveEventLogic.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Codes.h"
#include "game/protocol/records/RunEnd.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/run/GameOverPanel.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/Modes.h"
#include "game/ui/run/ResultWindow.h"

namespace duskvale {

namespace {

// The run whose result somebody waits for, and the last one that he has seen.
std::optional<int> awaited, seen;
// While the server's answer is waited for, to leave the run with it.
std::optional<Lifetime> patience;
// To a new login, once the run has come to its end.
std::function<void()> toLogin;
const ResetWithRun resetRun(toLogin);
const ResetWithPlayer reset(awaited, seen, patience, RunFlow::brokenOff);

}  // namespace

void RunFlow::StoreRefreshResult(const NetEventData& event) {
    const bool isRefused = event.code == Constants::ReplyStatus::StoreRefreshRefused;
    if (event.code != 0 && !isRefused) return ReceiveEventLogic::DoErrorCodeHandle(event);
    const int nextCost = event.code == 0 ? engine::FromJson<int>(engine::Json::parse(event.data)) : -1;
    if (isRefused) GameTips::Open(event.msg);
    if (auto* window = UIM::Get<GameWindow>()) window->store().RefreshResult(event.code == 0, nextCost);
}

void RunFlow::TellOfBrokenOff() {
    if (const int stamina = std::exchange(brokenOff, 0))
        GameTips::Open("上次的冒险中断了，已返还" + std::to_string(stamina) + "点魂火");
}

void RunFlow::Start(const GameStartResult& start) {
    GameLogic::StartNewGame(WithPlayer(start));
    SceneMap::GameStart();
    if (auto* roles = UIM::Get<RoleSelectWindow>()) return roles->GameStart(start.roleInfos.front().roleId);
    UIM::Switch<GameWindow>(WindowSwitchMode::Frog);
}

void RunFlow::Report(Over over) {
    const BaseMapData& run = Run();
    GameOverReq report;
    report.gameId = run.gameId;
    report.stepCount = run.stepCount;
    report.mapLv = run.mapLevel;
    report.overType = static_cast<int>(over);
    report.exp = run.exp;
    report.unlockCard.assign(run.unlockCardIds.begin(), run.unlockCardIds.end());
    report.unlockMonster.assign(run.unlockMonsterIds.begin(), run.unlockMonsterIds.end());
    awaited = run.gameId;
    SendEventLogic::GameOver(report, run.GetGameData());
}

void RunFlow::ReportAndLeave(Over over) {
    constexpr int seconds = 15;
    if (patience) return;
    Report(over);
    if (LeaveForLogin()) return;
    patience.emplace();
    // A time of its own: the overlay is everybody's, and may go before that.
    TimeUtil::Delay(*patience, seconds).Call([] { LeaveWithoutResult(); });
    UIWait::Open(seconds, "正在结算...");
}

// Reports that were kept come back at any time: then the player's stores change, and he hears of it.
void RunFlow::Received(int gameId, const GameOverResult& result) {
    brokenOff = 0;  // it did have an end, which the server did not know yet
    if (awaited != gameId) {
        if (seen != gameId && !result.reward.empty()) GameTips::Open("上次冒险的奖励已到账");
        return;
    }
    seen = std::exchange(awaited, std::nullopt);
    if (std::exchange(patience, std::nullopt)) UIWait::Close();
    UIM::Close<GameOverPanel>();
    Run().unlockCardIds = {result.cards.begin(), result.cards.end()};
    if (auto* window = ResultWindow::Now()) return window->GameOver(result.reward);
    Leave();
}

void RunFlow::Leave() {
    Mode::Now().leave();
}

void RunFlow::LeaveWithoutResult() {
    if (LeaveForLogin()) return;
    awaited.reset();
    patience.reset();
    UIWait::Close();
    GameTips::Open("网络断开，联网后自动结算");
    UIM::Switch<LobbyWindow>(WindowSwitchMode::Frog);
}

void RunFlow::LoginEnded(const std::string& why, std::function<void()> leave) {
    // The lesson is not reported, and a match goes on without this device.
    const bool isPlaying =
        BaseMapData::isGaming && !BaseMapData::InMatch() && Run().chapterId > 0 && seen != Run().gameId;
    const ResultWindow* result = ResultWindow::Now();
    if (!isPlaying || patience || (result && result->IsWaiting())) return leave();
    if (!std::exchange(toLogin, std::move(leave))) GameTips::Open(why + "，本局结果会保存");
}

bool RunFlow::LeaveForLogin() {
    const auto leave = std::exchange(toLogin, nullptr);
    if (leave) leave();
    return leave != nullptr;
}

void RunFlow::Revive() {
    if (!UIM::IsShow<GameOverPanel>()) return;
    UIM::Close<GameOverPanel>();
    if (SoundManager::Instance) SoundManager::Instance->ResumeBg(true, 1, 0);
    TurnFlow::Do(PlayerAction::Revival(*RoleCard::Me), By::Player);
}

}  // namespace duskvale
