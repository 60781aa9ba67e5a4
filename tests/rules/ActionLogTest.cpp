/*
 * Plays seeded runs to their end, keeps the actions that each has logged, and plays them again
 * from the same start record and that log. The end states must be equal, so whatever a screen or a
 * player decides has to be in the log. During the recording a screen answers at random from a
 * generator of its own; in the replay there is no such screen, and no computer player chooses. The
 * last test puts questions to the board directly and checks that their answers are kept apart and
 * in order.
 */
#include <gmock/gmock.h>

#include "game/data/config/CardTables.h"
#include "game/data/ids/RuneIds.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/RunScreen.h"
#include "game/rules/match/ComputerPlayer.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/modes/EndLessMapData.h"
#include "game/rules/modes/LevelMapData.h"
#include "game/rules/run/Quiz.h"
#include "game/rules/run/RunEvents.h"
#include "game/rules/run/RunStore.h"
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
        // Draws without putting back, so no candidate is chosen twice; with fewer candidates than
        // count, all of them are returned.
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
    // The chooser has captured this object and must not outlive it.
    ~FickleScreen() override { Board().chooser = nullptr; }

    void ChooseHandCards() override {
        LevelMapData& run = *LevelMapData::Instance();
        while (!run.tempHc.empty() && run.KeepHandCard(run.tempHc.back())) ++kept;
        run.EndDiscard();
    }

    CountDown OpenStore(int) override {
        RunStore store;
        for (int choice = random.Next(30); choice > 0; --choice) {
            // Of the six numbers, 0 to 2 try to buy at that place and 3 to 5 refresh the goods.
            const int place = random.Next(6);
            if (place >= 3)
                store.RefreshResult(true, store.RefreshCost() + 1);
            else if (store.Buy(static_cast<std::size_t>(place), random.Next(2) == 0))
                ++bought;
        }
        store.Leave();
        return {};
    }

    CountDown OpenQuiz(const NormalCardPtr& card, const CardPtr& user) override {
        Quiz quiz(card, user);
        // Of the ten numbers, 0 gives no answer, 1 the wrong one, and 2 to 9 the right one.
        const int answer = random.Next(10);
        right += quiz.Answer(answer == 0 ? std::nullopt : std::optional(quiz.question().answer == (answer > 1)));
        return quiz.End();
    }

    CountDown ChooseBuff() override {
        const int draws = 1 + random.Next(2);
        EndlessBuffLogic::Offers offers;
        // A second draw replaces the offers of the first, and TakeBuff is told how many draws were
        // made.
        for (int draw = 0; draw < draws; ++draw) offers = EndlessBuffLogic::RandomBuff();
        const auto& offer = offers.at(static_cast<std::size_t>(random.Next(4)));
        if (offer) EndLessMapData::Instance()->TakeBuff(*offer, draws);
        return {};
    }

    int kept = 0, bought = 0, right = 0;

  private:
    // The fixed seed starts one sequence that goes on through all runs of a screen, so a run's own
    // seed does not determine the answers.
    TinyMT32Random random{7};
};

// A deck of cards that ask something, a small hand, so that some must be left behind, and every rune.
GameStartResult StartOf(int seed) {
    GameStartResult start = RunWorld::StartAnywhere(seed);
    start.roleInfos[0].handCardCount = 1;
    for (int kind = RuneIds::Greed; kind <= RuneIds::Recovery; ++kind) {
        UserRuneVo rune;
        rune.type = kind;
        rune.quality = 4;
        start.roleInfos[0].runes.push_back(rune);
    }
    for (const auto& [id, card] : CardTables::AllCards()) {
        for (const char* name :
             {"HuoQiuShuMagic", "MoFaShiMagic", "AnHeiFuProp", "AnHeiShengBeiCard", "ShangDianCard", "WenDaZhiShuCard"})
            if (card.className.ends_with(name)) start.cardIds.push_back(id);
    }
    return start;
}

// What there is to see at the end of a run, and what it has found.
struct End {
    std::string state;
    std::vector<int> achievements, fragments, souls;
    bool operator==(const End&) const = default;
};

// Every other player goes on when he has lost, where he may.
bool GoesOn(int seed) {
    const BaseMapData& run = *BaseMapData::Instance;
    return seed % 2 == 0 && run.gameStatus != GameStatus::Suc && run.CanRevive();
}

// Plays a run to its end, by itself or as the log tells. Now and then a step is taken back.
End Play(RunWorld& world, const GameStartResult& start, const std::vector<PlayerAction>* log) {
    GameLogic::StartNewGame(start);
    TurnFlow::Open();
    // To spend in stores.
    RoleCard::Me->AddCoins(1000);
    // Coins are added by a plain call and not as an action, so both kinds of play must do it, and
    // before the log runs.
    if (log) TurnFlow::Replay(*log);
    bool isOver = false;
    Lifetime life;
    // The listener refers to isOver, which is declared before life and so is destroyed after it.
    EM::Add<RunOver>(life, [&isOver] { isOver = BaseMapData::Instance->IsOver(); });
    ComputerPlayer player(static_cast<std::uint32_t>(start.seed));
    TinyMT32Random regret(static_cast<std::uint32_t>(start.seed));
    constexpr int tooLong = 5000;
    for (int frame = 0; !isOver && frame < tooLong; ++frame) {
        FM::Update();
        // In a replay the log itself holds the revival, so here only the flag is cleared and the
        // frames go on.
        if (isOver && GoesOn(start.seed)) {
            isOver = false;
            if (!log) TurnFlow::Do(PlayerAction::Revival(*RoleCard::Me), By::Player);
        }
        TurnFlow::Idle();
        if (log || isOver || !TurnFlow::CanOperate()) continue;
        // A number is drawn from regret only where a step back is possible; one in six then takes
        // it.
        if (BaseMapData::Instance->CanUndo() == BaseMapData::Undo::Possible && regret.Next(6) == 0)
            TurnFlow::Do(PlayerAction::Undo(*RoleCard::Me), By::Player);
        else if (const auto action = player.Choose())
            TurnFlow::Do(*action, By::Player);
    }
    EXPECT_TRUE(isOver);
    FindsRecorder& finds = world.reports;
    // The finds are emptied as they are read, because one world serves many runs and the next must
    // start with none.
    return {StateText(), finds.Take(), std::exchange(finds.fragments, {}), std::exchange(finds.souls, {})};
}

void Close() {
    TurnFlow::Close();
    FM::Update();
}

TEST(ActionLog, AndTheStartRecordAreTheWholeRun) {
    constexpr int runs = 500;
    std::vector<std::vector<PlayerAction>> logs;
    std::vector<End> ends;
    std::size_t choices = 0, fragments = 0;
    int revivals = 0, undone = 0;
    {
        RunWorld world;
        FickleScreen screen;
        DuskvaleGameConfig::Now = std::make_shared<DuskvaleGameConfig>();
        // The config with this price exists only while recording and is gone before the replay,
        // which must get by with the log.
        DuskvaleGameConfig::Now->storeRefreshBaseCost = 1;
        for (int seed = 1; seed <= runs; ++seed) {
            ends.push_back(Play(world, StartOf(seed), nullptr));
            fragments += ends.back().fragments.size();
            logs.push_back(BaseMapData::Instance->actions.All());
            for (const PlayerAction& action : logs.back()) {
                choices += action.choices.size();
                revivals += action.kind == PlayerAction::Kind::Revival;
                undone += action.kind == PlayerAction::Kind::Undo;
            }
            Close();
        }
        // These bounds prove that the runs did meet stores, quizzes, revivals and steps back;
        // without them, the comparison below could pass on runs that asked nothing.
        EXPECT_GT(screen.kept, 20);
        EXPECT_GT(screen.bought, 100);
        EXPECT_GT(screen.right, 100);
        EXPECT_GT(fragments, 5u);
        EXPECT_GT(revivals, 50);
        EXPECT_GT(undone, 200);
        EXPECT_GT(choices, static_cast<std::size_t>(screen.kept) + 50);
        DuskvaleGameConfig::Now.reset();
    }
    // Without a window, and without the server's prices.
    RunWorld world;
    for (int seed = 1; seed <= runs; ++seed) {
        const auto& log = logs[static_cast<std::size_t>(seed - 1)];
        const End& before = ends[static_cast<std::size_t>(seed - 1)];
        const End again = Play(world, StartOf(seed), &log);
        // The state is compared alone first, since a difference in text is readable, while End has
        // no printer of its own.
        ASSERT_EQ(again.state, before.state) << "seed " << seed;
        ASSERT_EQ(again, before) << "seed " << seed;
        // The replay must log the same actions again, none added and none lost.
        ASSERT_EQ(BaseMapData::Instance->actions.All(), log);
        Close();
    }
    // Each also holds for an empty list; it forbids only errors of another text.
    EXPECT_THAT(world.errors, testing::Each("回退1步"));
}

// What an endless run offers depends on the hour as well.
TEST(ActionLog, KnowsTheBuffsOfAnEndlessRun) {
    int buffs = 0;
    for (int seed = 1; seed <= 30; ++seed) {
        GameStartResult start = RunWorld::Start(seed, 1 + seed % 5, GameMode::EndLess);
        start.roleInfos[0].maxHp = 60;
        std::vector<PlayerAction> log;
        std::string end;
        {
            RunWorld world;
            FickleScreen screen;
            end = Play(world, start, nullptr).state;
            log = BaseMapData::Instance->actions.All();
            buffs += EndLessMapData::Instance()->GetBuffCount();
            Close();
        }
        RunWorld world;
        // Only the replay holds the clock here, so buffs offered anew by the hour, and not taken
        // from the log, would change the end.
        engine::Clock::Hold(1'700'000'000'000 + seed);
        ASSERT_EQ(Play(world, start, &log).state, end) << "seed " << seed;
        Close();
    }
    EXPECT_GT(buffs, 30);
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
    // From row 0 the way up would leave the board.
    const MoveDir dir = RoleCard::Me->row > 0 ? MoveDir::Up : MoveDir::Down;
    log.Begin(PlayerAction::Move(*RoleCard::Me, dir), By::Player);
    const std::vector<Cell> first = ask(1), second = ask(2);
    ASSERT_EQ(second.size(), 2u);
    // Different first cells make it show if one answer were given to both questions.
    ASSERT_NE(first.front(), second.front());
    // A copy, as each Begin below adds to the log.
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
    PlayerAction greedy = played;
    // One cell is named twice here; asked for two targets, the board gives it once.
    greedy.choices = {Choice(2, played.choices[0][0])};
    log.Begin(greedy, By::Record);
    EXPECT_EQ(ask(2), first) << "nobody is a target twice";
    TurnFlow::Close();
}

}  // namespace
}  // namespace duskvale
