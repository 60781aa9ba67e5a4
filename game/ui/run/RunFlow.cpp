#include "game/ui/run/RunFlow.h"

#include "engine/base/Json.h"
#include "game/board/SceneMap.h"
#include "game/data/Constants.h"
#include "game/data/records/RunRecords.h"
#include "game/framework/EM.h"
#include "game/framework/GameTips.h"
#include "game/framework/SoundManager.h"
#include "game/framework/UIM.h"
#include "game/framework/UIWait.h"
#include "game/net/NetEventManager.h"
#include "game/net/SendEventLogic.h"
#include "game/rules/run/BaseMapData.h"
#include "game/rules/run/GameLogic.h"
#include "game/ui/run/SettlementWindow.h"
#include "game/ui/run/UnlockCardPanel.h"

namespace duskvale {

namespace WindowName = Constants::WindowName;

namespace {

void SwitchTo(const char* key) {
    UIM::SwitchWindow(UIM::CanOpen(key) ? key : WindowName::Lobby, WindowSwitchMode::Frog);
}

}  // namespace

void RunFlow::Init() {
    NetEventManager::RegisterEvent(Constants::ReceiveEventCode::AdCheckResult, [](const NetEventData& event) {
        constexpr const char* revive = "4";
        if (event.code == 0 && event.data == revive) Revive();
    });
}

void RunFlow::Reset() {
    awaited.reset();
}

void RunFlow::Start(const GameStartResult& start) {
    GameLogic::StartNewGame(start);
    SceneMap::GameStart();
    UIM::SwitchWindow(WindowName::GameWindow, WindowSwitchMode::Frog);
}

void RunFlow::Report(Over over) {
    const BaseMapData& run = *BaseMapData::Instance;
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
    UIWait::Open(seconds, "正在结算...", [] { LeaveWithoutResult(); });
    Report(over);
}

// Reports that were kept come back at any time: then only the player's stores change.
void RunFlow::Received(int gameId, const GameOverResult& result) {
    if (awaited != gameId) return;
    awaited.reset();
    UIM::CloseWindow(WindowName::GameOverPanel);
    BaseMapData::Instance->unlockCardIds = {result.cards.begin(), result.cards.end()};
    if (UIM::IsShow(WindowName::SettlementWindow))
        return UIM::GetWindow<SettlementWindow>(WindowName::SettlementWindow)->GameOver(result.reward);
    UIWait::Close();
    Leave();
}

void RunFlow::Leave() {
    if (BaseMapData::NowGameMode() != GameMode::Level) return SwitchTo(WindowName::Lobby);
    UnlockCardPanel::Open([] { SwitchTo(WindowName::ChapterSelect); });
    BaseMapData::Instance->ResetData();
}

void RunFlow::LeaveWithoutResult() {
    awaited.reset();
    GameTips::Open("暂时无法连接服务器，本次结果会在联网后自动结算");
    SwitchTo(WindowName::Lobby);
}

void RunFlow::Revive() {
    if (!UIM::IsShow(WindowName::GameOverPanel)) return;
    UIM::CloseWindow(WindowName::GameOverPanel);
    if (SoundManager::Instance) SoundManager::Instance->ResumeBg(true, 1, 0);
    EM::Send(Constants::Event::Resurrection);
}

}  // namespace duskvale
