#include <gmock/gmock.h>

#include "game/rules/border/Board.h"
#include "game/rules/modes/PvpMapData.h"
#include "tests/board/BoardStage.h"
#include "tests/rules/StateText.h"

namespace duskvale {
namespace {

using testing::IsEmpty;

// A match that this player watches: what both sides have done comes from elsewhere.
class PvpReplayTest : public testing::Test {
  protected:
    static constexpr int Opponent = 2;

    static GameStartResult Start() {
        GameStartResult start = RunWorld::Start(4, 1, GameMode::PvP);
        start.roleInfos.insert(start.roleInfos.begin(), start.roleInfos[0]);
        start.roleInfos[0].userId = Opponent;
        start.roleInfos[0].roleId = 4;
        return start;
    }
    static PvpMapData& Run() { return *PvpMapData::Instance(); }

    // The next role's move, as the relay would tell of it.
    static PvpActionVo NextMove() {
        const RolePtr role = Run().FindCurrentRoleCard();
        PvpActionVo action;
        action.type = PvpActionType::Player_Move;
        action.actionPlayer = role->userId;
        action.step = Run().GetStep();
        for (MoveDir dir : {MoveDir::Right, MoveDir::Down, MoveDir::Left, MoveDir::Up}) {
            const CardPtr target = Run().CheckMove(*role, dir);
            if (!target || (target->IsMonster() && target->GetFinalVal() >= role->nowHp)) continue;
            action.target = {{target->row, target->col}};
            break;
        }
        return action;
    }
    static void Send(const PvpActionVo& action) { EM::Send(PvpActionData{action}); }
    bool WaitUntilStill() {
        return stage.WaitUntil([] { return SceneMap::ActionCount() == 0 && !Board().MoviePlaying(); });
    }

    BoardStage stage;
};

TEST_F(PvpReplayTest, PlaysOneActionAfterTheOtherAndCatchesUpToTheSame) {
    stage.Open(Start());
    ASSERT_TRUE(WaitUntilStill());
    std::vector<PvpActionVo> actions;
    for (int i = 0; i < 8; ++i) {
        actions.push_back(NextMove());
        ASSERT_FALSE(actions.back().target.empty());
        Send(actions.back());
        EXPECT_EQ(SceneMap::ActionCount(), 1);
        ASSERT_TRUE(WaitUntilStill());
        EXPECT_EQ(Run().GetStep(), i + 1);
    }
    const std::string watched = StateText();
    stage.Close();

    stage.Open(Start());
    ASSERT_TRUE(WaitUntilStill());
    SceneMap::FastActions(actions);
    EXPECT_EQ(StateText(), watched);
    EXPECT_FALSE(BaseMapData::isFastMode);
    EXPECT_FALSE(Board().MoviePlaying());
    EXPECT_THAT(stage.world.errors, IsEmpty());
}

TEST_F(PvpReplayTest, LeavesOutWhatCannotBeRight) {
    stage.Open(Start());
    ASSERT_TRUE(WaitUntilStill());
    const std::string before = StateText();
    PvpActionVo nowhere = NextMove(), outside = nowhere, odd = nowhere, stranger = nowhere, card = nowhere;
    nowhere.target.clear();
    outside.target = {{7, 0}};
    odd.target = {{1}};
    stranger.actionPlayer = 99;
    card.type = PvpActionType::Player_Use_Card;
    card.card = -5;
    for (const PvpActionVo& action : {nowhere, outside, odd, stranger}) Send(action);
    EXPECT_TRUE(WaitUntilStill());
    // Nothing to be played: it must not keep the player from his turn.
    PvpActionVo turnEnd;
    turnEnd.type = PvpActionType::Turn_End;
    turnEnd.actionPlayer = RoleCard::Me->userId;
    Send(turnEnd);
    EXPECT_EQ(SceneMap::ActionCount(), 0);
    SceneMap::FastActions({card, outside});
    EXPECT_EQ(StateText(), before);
    EXPECT_FALSE(BaseMapData::isFastMode);
    Send(NextMove());
    ASSERT_TRUE(WaitUntilStill());
    EXPECT_EQ(Run().GetStep(), 1);
}

TEST_F(PvpReplayTest, ATurnThatRanOutIsUndoneAndCostsHealth) {
    stage.Open(Start());
    ASSERT_TRUE(WaitUntilStill());
    PvpActionVo timeout;
    timeout.type = PvpActionType::Player_Time_Out;
    timeout.actionPlayer = Opponent;
    timeout.step = Run().GetStep();
    const int before = Run().roleInfoList[0]->nowHp;
    Run().AddHistory();
    Send(timeout);
    ASSERT_TRUE(WaitUntilStill());
    EXPECT_EQ(Run().GetStep(), timeout.step);
    EXPECT_EQ(Run().roleInfoList[0]->nowHp, before - RoleCard::TimeoutLife);
    EXPECT_EQ(Run().FindCurrentRoleCard(), RoleCard::Me) << "it is the other one's turn";
}

// The window is on its way, and with it the cards: they must be dealt as for the other player.
TEST_F(PvpReplayTest, ATurnThatRunsOutBeforeTheCardsAreDealtWaitsForThem) {
    PvpActionVo timeout;
    timeout.type = PvpActionType::Player_Time_Out;
    timeout.actionPlayer = Opponent;
    stage.Open(Start());
    ASSERT_TRUE(WaitUntilStill());
    Send(timeout);
    ASSERT_TRUE(WaitUntilStill());
    const std::string usual = StateText();
    stage.Close();

    GameLogic::StartNewGame(Start());
    SceneMap::GameStart();
    Send(timeout);
    stage.Wait(1);
    EXPECT_EQ(SceneMap::ActionCount(), 1);
    TurnFlow::Open();
    ASSERT_TRUE(WaitUntilStill());
    EXPECT_EQ(StateText(), usual);
}

}  // namespace
}  // namespace duskvale
