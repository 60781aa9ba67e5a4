/*
 * Plays the same moves twice, the second time with a SlowBoard, and compares the game at each
 * turn. The first test replays a RecordedRun; the second lets ServedMatch play a match of two
 * players and repeats its actions. In both, the reference is finished before the SlowBoard is
 * made, since both games use the same global state. PlayUntil then drives rules and picture frame
 * by frame until the next action may come, so a difference is reported at the turn where it first
 * shows.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <numeric>

#include "game/data/config/CfgManager.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/match/Referee.h"
#include "tests/rules/RecordedRun.h"
#include "tests/rules/SlowBoard.h"

namespace duskvale {
namespace {

// One way to play the recorded runs. The name ends up in the name of the test, so it may hold only
// letters, digits and underscores.
struct Play {
    const char* name;
    RunWorld::Deal deal;
    int maxHp;
};

int Setting(const char* name, int usual) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

// False when it hangs.
template <class Ready>
bool PlayUntil(SlowBoard& board, Ready isReady) {
    constexpr int tooLong = 1000;
    for (int frame = 0; frame < tooLong; ++frame) {
        FM::Update();
        board.Frame();
        // isReady is asked only after a whole frame, so what the last action has begun gets its
        // chance to start.
        TurnFlow::Idle();
        if (isReady()) return true;
    }
    return false;
}

class SlowBoardTest : public testing::TestWithParam<Play> {};

// However long pictures take, a seed and its moves give the same run.
//     DUSKVALE_FIRST=20001 DUSKVALE_RUNS=5000 ./test_rules --gtest_filter=*SlowBoard*
TEST_P(SlowBoardTest, ChangesNothing) {
    RunWorld world(GetParam().deal);
    const int first = Setting("DUSKVALE_FIRST", 1);
    std::vector<int> seeds(static_cast<std::size_t>(Setting("DUSKVALE_RUNS", 300)));
    std::iota(seeds.begin(), seeds.end(), first);
    // These have differed once, in ways that few runs come to.
    if (first == 1) seeds.insert(seeds.end(), {9328, 27778, 33325, 63634, 76244, 205224, 283016});
    for (int seed : seeds) {
        const RecordedRun record(seed, 1000, GetParam().maxHp);
        SlowBoard board(static_cast<std::uint32_t>(seed));
        GameLogic::StartNewGame(record.start);
        TurnFlow::Open();
        for (std::size_t turn = 0; turn < record.turns.size(); ++turn) {
            ASSERT_TRUE(PlayUntil(board, TurnFlow::CanOperate)) << "the run hangs: " << record.Describe(turn);
            // The recorded state is the one before the action, so it is compared first and the
            // action is done after.
            ASSERT_EQ(StateText(), record.turns[turn].state) << record.Describe(turn);
            TurnFlow::Do(record.turns[turn].action, By::Player);
        }
        // Close and one more update come while the board still exists; it is destroyed at the end
        // of this loop body.
        TurnFlow::Close();
        FM::Update();
    }
    EXPECT_THAT(world.errors, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Runs, SlowBoardTest,
                         testing::Values(Play{"Shipped", RunWorld::Deal::AsShipped, 0},
                                         Play{"Long", RunWorld::Deal::AsShipped, 120},
                                         Play{"WithEverything", RunWorld::Deal::Everything, 120}),
                         [](const auto& info) { return info.param.name; });

// A match as the server plays it, which has no picture. Both players wear every rune.
class ServedMatch {
  public:
    // The first board is that of a match without actions. So boards[n] is the state before
    // actions[n], and there is one board more than there are actions.
    explicit ServedMatch(int seed) : start(StartOf(seed)), boards{Referee::Play(start, RunWorld::UserId, {}).digest} {
        constexpr std::size_t most = 80;
        ComputerPlayer computer(static_cast<std::uint32_t>(seed));
        const auto hasFallen = [](const RolePtr& role) { return role->IsOutOfHp(); };
        while (actions.size() < most && std::ranges::none_of(Run().roleInfoList, hasFallen)) {
            TurnFlow::Do(Choose(computer), By::Record);
            Referee::Settle();
            // The replay gets the action as the run has recorded it, not as Choose returned it.
            actions.push_back(Run().actions.All().back());
            boards.push_back(MatchDigest());
        }
        TurnFlow::Close();
    }
    std::string Describe(std::size_t turn) const {
        const std::string text = "seed " + std::to_string(start.seed) + ", turn " + std::to_string(turn);
        if (turn == 0) return text;
        // Turn 3 is the state after actions[2], which was done on boards[2]. Turn 0 has no action
        // before it.
        const PlayerAction& before = actions[turn - 1];
        return text + ", after action " + std::to_string(static_cast<int>(before.kind)) + " of player " +
               std::to_string(before.userId) + " with card " + std::to_string(before.card.id) + " from\n" +
               boards[turn - 1];
    }

    // Has to stay declared above boards: members are initialised in this order, and the first
    // board is made from start.
    const GameStartResult start;
    std::vector<PlayerAction> actions;
    // At the start, and after each action.
    std::vector<std::string> boards;

  private:
    static GameStartResult StartOf(int seed) {
        GameStartResult start = RecordedRun::StartOf(seed, 60);
        start.gameMode = GameMode::PvP;
        start.chapter = start.mapNo = 1;
        for (const auto& [kind, rune] : CfgManager::GetAllFuWen()) {
            UserRuneVo& worn = start.roleInfos[0].runes.emplace_back();
            worn.id = worn.type = kind;
            worn.quality = worn.star = 4;
        }
        // The copy is taken after the runes were added, so the second player wears them, too.
        start.roleInfos.push_back(start.roleInfos[0]);
        start.roleInfos[1].userId = RunWorld::UserId + 1;
        start.roleInfos[1].roleId = 1 + seed % 5;
        // The dark ones corrode, which brings madness now and then.
        for (const int card : {16, 49, 50, 71}) start.cardIds.push_back(card);
        // Comes after the dark cards were added, so they get a level as well. Levels go from 1 to
        // 5: card 16 with seed 4 gets 1 + 20 % 5 = 1.
        for (const int card : start.cardIds) start.player.cardLevels[card] = 1 + (card + seed) % 5;
        return start;
    }
    PlayerAction Choose(ComputerPlayer& computer) const {
        const RolePtr next = Run().FindCurrentRoleCard();
        // The step decides the kind of turn. Steps 15, 31 and 47 time out, though 15 could be
        // divided by 3; at other multiples of 3 the other player, if his hand is not empty, plays
        // a card from the list of the start.
        const auto step = static_cast<std::size_t>(Run().GetStep());
        if (step % 16 == 15) return PlayerAction::Timeout(*next, Run().GetStep());
        // Of the other one's hand nobody but him knows more than the number of its cards.
        if (next != RoleCard::Me && !next->handCards.empty() && step % 3 == 0)
            return {.kind = PlayerAction::Kind::HandCard,
                    .userId = next->userId,
                    .card = {start.cardIds[step % start.cardIds.size()], 1}};
        // The computer chooses for RoleCard::Me, so the player whose turn it is takes that place
        // for the call. Me is put back right after, or the check above would take the wrong player
        // for the other one.
        const RolePtr me = std::exchange(RoleCard::Me, next);
        const std::optional<PlayerAction> action = computer.Choose();
        RoleCard::Me = me;
        // When the computer finds nothing to do the turn times out, so the match still gets an
        // action.
        return action ? *action : PlayerAction::Timeout(*next, Run().GetStep());
    }
};

// Both players see on their screens the very match that the server plays. DUSKVALE_FIRST and _RUNS are for it, too.
TEST(SlowMatch, IsTheServers) {
    RunWorld world;
    const int first = Setting("DUSKVALE_FIRST", 1), count = Setting("DUSKVALE_RUNS", 300);
    for (int seed = first; seed < first + count; ++seed) {
        const ServedMatch match(seed);
        SlowBoard board(static_cast<std::uint32_t>(seed));
        GameLogic::StartNewGame(match.start);
        TurnFlow::Open();
        // The next action may belong to either player, so this waits for board and map to come to
        // rest and does not ask whether the player may act.
        const auto isStill = [] {
            return !Board().MoviePlaying() && Board().IsUpToDate() && BaseMapData::Instance->IsSettled();
        };
        for (std::size_t turn = 0; turn < match.boards.size(); ++turn) {
            ASSERT_TRUE(PlayUntil(board, isStill)) << "the match hangs: " << match.Describe(turn);
            ASSERT_EQ(MatchDigest(), match.boards[turn]) << match.Describe(turn);
            // The last board has no action after it and is only compared.
            if (turn < match.actions.size()) TurnFlow::Do(match.actions[turn], By::Record);
        }
        TurnFlow::Close();
        FM::Update();
    }
    EXPECT_THAT(world.errors, testing::IsEmpty());
}

}  // namespace
}  // namespace duskvale
