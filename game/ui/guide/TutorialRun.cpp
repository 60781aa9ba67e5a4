#include "game/ui/guide/TutorialRun.h"

#include "game/board/SceneMap.h"
#include "game/data/ids/CardIds.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Session.h"
#include "game/framework/time/FM.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/run/RunEvents.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/run/GameWindow.h"

namespace duskvale {
namespace {

// Before the windows that show the end of a run.
constexpr int first = 1000;

// How long the run is kept from being lost.
struct Rescue {
    Lifetime lesson, safety;
};
PerPlayer<Rescue> rescue;

// Whatever still moves belongs to the board as it was.
void AtRest(const std::function<void()>& step) {
    FM::Nextframe({rescue->lesson, [step] { Board().MoviePlaying() ? AtRest(step) : step(); }});
}

void Say(const char* text) {
    Show().CardTalk(Board().GetRoleCardView(RoleCard::Me), text);
}

void TryAgain() {
    LevelMapData& run = *LevelMapData::Instance();
    if (run.chapterId >= 0 || !run.IsOver()) return;
    if (run.gameStatus == GameStatus::Suc) return GuideManager::EndLesson();
    const bool isStuck = run.gameStatus == GameStatus::NoWayOut;
    run.gameStatus = GameStatus::Moving;
    AtRest([isStuck] {
        LevelMapData::Instance()->RepeatLevel();
        Say(isStuck ? "走到死路了游戏会失败哦，再来一次吧          " : "下一次我一定可以打败它");
    });
}

void Rise() {
    BaseMapData& run = Run();
    if (run.gameStatus != GameStatus::Die && run.gameStatus != GameStatus::NoWayOut) return;
    const bool isStuck = run.gameStatus == GameStatus::NoWayOut;
    run.gameStatus = GameStatus::Normal;
    if (isStuck) {
        Say("没路了，这次为你补上");
        run.AddCards();
        return;
    }
    RoleCard::Me->Resurrection();
    RoleCard::Me->gameState = RoleGameState::TurnEnd;
    Say("下一次我一定可以打败它");
    constexpr int level = 5;
    Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(CardIds::BingYu, level), Spot::Middle());
    run.TryTurnStart();
}

}  // namespace

void TutorialRun::Start() {
    rescue->lesson.Renew();
    EM::Add<RunOver>(rescue->lesson, TryAgain, first);
    LevelMapData::StartGuideGame();
    SceneMap::GameStart();
    UIM::Open<GameWindow>();
}

void TutorialRun::SetSafe(bool safe) {
    rescue->safety.Renew();
    if (safe) EM::Add<RunOver>(rescue->safety, Rise, first);
}

}  // namespace duskvale
