#include <gmock/gmock.h>

#include "game/data/config/CardTables.h"
#include "game/rules/run/Board.h"
#include "game/rules/run/LevelMapData.h"
#include "game/rules/run/PvpMessages.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunScreen.h"
#include "tests/rules/ComputerPlayer.h"
#include "tests/rules/RunFixture.h"
#include "tests/rules/StateText.h"

namespace duskvale {
namespace {

using testing::ElementsAre;

// A player who takes anything that he is offered.
class FickleScreen : public RunScreen {
  public:
    FickleScreen() {
        Use(this);
        Board().chooser = [this](const std::vector<ViewPtr>& candidates, int count) {
            std::vector<ViewPtr> rest = candidates, chosen;
            while (!rest.empty() && static_cast<int>(chosen.size()) < count) {
                const auto next = rest.begin() + random.Next(static_cast<int>(rest.size()));
                chosen.push_back(*next);
                rest.erase(next);
            }
            return chosen;
        };
    }
    ~FickleScreen() override { Board().chooser = nullptr; }

    void ChooseHandCards() override {
        LevelMapData& run = *LevelMapData::Instance();
        while (!run.tempHc.empty() && run.KeepHandCard(run.tempHc.back())) ++kept;
        run.EndDiscard();
    }

    int kept = 0;

  private:
    TinyMT32Random random{7};
};

// A deck of cards that ask whom they shall reach, and a small hand, so that some must be left behind.
GameStartResult StartOf(int seed) {
    GameStartResult start = RunWorld::StartAnywhere(seed);
    start.roleInfos[0].handCardCount = 1;
    for (const auto& [id, card] : CardTables::AllCards()) {
        for (const char* name : {"HuoQiuShuMagic", "MoFaShiMagic", "AnHeiFuProp", "AnHeiShengBeiCard"})
            if (card.className.ends_with(name)) start.cardIds.push_back(id);
    }
    return start;
}

// Plays a run to its end, by itself or as the log tells. What there is to see then.
std::string Play(const GameStartResult& start, const std::vector<PlayerAction>* log) {
    GameLogic::StartNewGame(start);
    TurnFlow::Open();
    if (log) TurnFlow::Replay(*log);
    bool isOver = false;
    Lifetime life;
    EM::Add<RunOver>(life, [&isOver] { isOver = true; });
    ComputerPlayer player(static_cast<std::uint32_t>(start.seed));
    constexpr int tooLong = 5000;
    for (int frame = 0; !isOver && frame < tooLong; ++frame) {
        FM::Update();
        TurnFlow::Idle();
        if (log || isOver || !TurnFlow::CanOperate()) continue;
        if (const auto action = player.Choose()) TurnFlow::Do(*action, By::Player);
    }
    EXPECT_TRUE(isOver);
    return StateText();
}

void End() {
    TurnFlow::Close();
    FM::Update();
}

TEST(ActionLog, AndTheStartRecordAreTheWholeRun) {
    constexpr int runs = 500;
    std::vector<std::vector<PlayerAction>> logs;
    std::vector<std::string> ends;
    std::size_t choices = 0;
    {
        RunWorld world;
        FickleScreen screen;
        for (int seed = 1; seed <= runs; ++seed) {
            ends.push_back(Play(StartOf(seed), nullptr));
            logs.push_back(BaseMapData::Instance->actions.All());
            for (const PlayerAction& action : logs.back()) choices += action.choices.size();
            End();
        }
        EXPECT_GT(screen.kept, 20);
        EXPECT_GT(choices, static_cast<std::size_t>(screen.kept) + 50);
    }
    RunWorld world;
    for (int seed = 1; seed <= runs; ++seed) {
        const auto& log = logs[static_cast<std::size_t>(seed - 1)];
        ASSERT_EQ(Play(StartOf(seed), &log), ends[static_cast<std::size_t>(seed - 1)]) << "seed " << seed;
        ASSERT_EQ(BaseMapData::Instance->actions.All(), log);
        End();
    }
    EXPECT_THAT(world.errors, testing::IsEmpty());
}

// Also by way of a match's message, which tells all chosen cells in one row.
TEST(ActionLog, EachQuestionHasItsOwnAnswer) {
    RunWorld world;
    FickleScreen screen;
    GameLogic::StartNewGame(RunWorld::Start(3, 1, GameMode::PvP));
    TurnFlow::Open();
    Board().Refresh(0, true);
    ActionLog& log = BaseMapData::Instance->actions;
    const auto ask = [](int count) {
        std::vector<Cell> cells;
        const Pick pick = Board().GetTargets(RoleCard::Me, Board().GetCards(), count, 0);
        for (const ViewPtr& view : *pick.views) cells.push_back(view->gridPos);
        return cells;
    };
    const MoveDir dir = RoleCard::Me->row > 0 ? MoveDir::Up : MoveDir::Down;
    log.Begin(PlayerAction::Move(*RoleCard::Me, dir), By::Player);
    const std::vector<Cell> first = ask(1), second = ask(2);
    ASSERT_EQ(second.size(), 2u);
    ASSERT_NE(first.front(), second.front());
    const PlayerAction played = log.All().back();
    EXPECT_THAT(played.choices, ElementsAre(testing::SizeIs(1), testing::SizeIs(2)));

    const Cell at = CardUtils::MoveToNext(RoleCard::Me->Pos(), dir);
    const std::optional<PlayerAction> told = FromMessage(ToMessage(played, at));
    ASSERT_TRUE(told);
    for (const PlayerAction& again : {played, *told}) {
        log.Begin(again, By::Record);
        EXPECT_EQ(ask(1), first);
        EXPECT_EQ(ask(2), second);
        EXPECT_EQ(log.All().back(), played);
    }
    TurnFlow::Close();
}

}  // namespace
}  // namespace duskvale
