/*
 * Carries out the numbered actions of guide steps. CheckFun sorts them by when the guide moves on:
 * the first switch holds those that wait for an animation or a window, or do not move on here; the
 * others move on first and act afterwards.
 */
#include "game/board/describe/CardDescribeWindow.h"
#include "game/framework/base/EM.h"
#include "game/framework/window/UIM.h"
#include "game/rules/border/Board.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/decks/CardGroupList.h"
#include "game/ui/decks/EditCardGroup.h"
#include "game/ui/decks/UpgradeConfirm.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/guide/TutorialRun.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/pvp/PvpGuidePanel.h"
#include "game/ui/run/FootPanel.h"
#include "game/ui/run/GameWindow.h"
#include "game/ui/run/UnlockCardPanel.h"
#include "game/ui/tasks/DayPanel.h"

namespace duskvale {
namespace {

// The numbers by which steps name them.
enum Function {
    // Steps refer to these numbers, which run on from 1. A new action belongs at the end, as one
    // put in between would shift all that follow.
    ShowSteps = 1,
    PutStepsBack,
    DescribeCard,
    EndDescription,
    Nothing,
    OpenSevenDays,
    ShowOwnedCards,
    CloseOwnedCards,
    FillDeck,
    SaveDeck,
    BeginSafety,
    EndSafety,
    CloseCardUpgrade,
    ToLobby,
    OpenMatchGuide,
    TurnMatchGuide,
    CloseMatchGuide
};

void Describe(int cell) {
    // With four columns, cell 6 is row 5 / 4 = 1 and column 5 % 4 = 1. An empty cell opens
    // nothing.
    const int at = cell - 1;
    const ViewPtr view = Board().GetCardView(Cell{at / BaseMapData::ColCount, at % BaseMapData::ColCount});
    if (view) UIM::Open<CardDescribeWindow>([view](CardDescribeWindow& window) { window.SetData(view); });
}

void LeaveDecks() {
    if (auto* editor = UIM::Get<EditCardGroup>()) editor->CloseAndSend();
    UIM::Close<CardGroupList>();
    UIM::Switch<LobbyWindow>();
}

}  // namespace

void GuideManager::CheckFun(int code) {
    const auto self = shared_from_this();
    // The callback may run much later. self keeps the manager alive until then, and alive makes
    // the call do nothing once the step it was made for is gone.
    const auto goOn = [self, alive = WeakOwner(step)] {
        if (alive.IsAlive()) self->Next();
    };
    auto* run = UIM::Get<GameWindow>();
    switch (code) {
        case ShowSteps:
            // Without a game window there is no animation to wait for, so the guide goes on at
            // once.
            return run ? static_cast<void>(run->foot().SetStepGuide().End(goOn)) : goOn();
        case PutStepsBack:
            return run ? static_cast<void>(run->foot().StepGuideAnimation().End(goOn)) : goOn();
        case OpenSevenDays:
            return UIM::Open<DayPanel>([goOn](DayPanel&) { goOn(); });
        case OpenMatchGuide:
            return UIM::Open<PvpGuidePanel>([goOn](PvpGuidePanel&) { goOn(); });
        // Neither this nor Nothing calls goOn, so the guide stays on its step until something else
        // moves it.
        case ToLobby:
            return UIM::Switch<LobbyWindow>();
        case Nothing:
            return;
        default:
            break;
    }
    // Read before goOn, since Next may put another step's values into vo.
    const int cell = vo.posi;
    // From here on the guide has already moved, so an action that sends an event or closes a
    // window meets the step after. A number without a case does no more than this.
    goOn();
    switch (code) {
        case DescribeCard:
            return Describe(cell);
        case EndDescription:
            return EM::Send(CardDetailsDone{});
        case ShowOwnedCards:
            return UnlockCardPanel::OpenGuideCard();
        case CloseOwnedCards:
            return UIM::Close<UnlockCardPanel>();
        case FillDeck:
            if (auto* editor = UIM::Get<EditCardGroup>()) editor->AddGuideCard();
            return;
        case SaveDeck:
            return LeaveDecks();
        case BeginSafety:
            return TutorialRun::SetSafe(true);
        case EndSafety:
            return TutorialRun::SetSafe(false);
        case CloseCardUpgrade:
            return UIM::Close<UpgradeConfirm>();
        case TurnMatchGuide:
            if (auto* lesson = UIM::Get<PvpGuidePanel>()) {
                lesson->Move();
                lesson->ShowOtherTurn();
            }
            return;
        case CloseMatchGuide:
            return UIM::Close<PvpGuidePanel>();
        default:
            return;
    }
}

}  // namespace duskvale
