/*
 * Checks the referee that replays a match between two players from its start and its list of
 * actions, judges the next action and tells who has to act. Play rebuilds the run as one player
 * sees it, and Refusal and Do then work on the run that was played last, so the order of these
 * calls matters. The other tests send actions through messages and JSON and expect the same action
 * back, or put a link in place and watch what is told to it.
 */
#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/items/BaseFood.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/match/Referee.h"
#include "game/rules/run/BaseCardGenerator.h"
#include "game/rules/tags/MindTags.h"
#include "game/rules/tags/TagIds.h"
#include "tests/rules/MatchPlayer.h"

namespace duskvale {
namespace {

class RefereeTest : public testing::Test {
  protected:
    static constexpr int Ann = 1, Bob = 2;

    // The record that a player gets: his own deck is in it.
    static GameStartResult Start(int seed, int player) {
        // Both roles begin as copies, then the second becomes Bob with a role from 1 to 5. Deck
        // levels run from 2 to 5, so they differ from the board's level 1: card 7 with seed 1 gets
        // 2 + 8 % 4 = 2.
        GameStartResult start = RunWorld::Start(seed, 1, GameMode::PvP);
        start.roleInfos.push_back(start.roleInfos[0]);
        start.roleInfos[1].userId = Bob;
        start.roleInfos[1].roleId = 1 + seed % 5;
        start.cardIds = player == Ann ? std::vector{1, 7, 17, 37, 45} : std::vector{11, 14, 47, 63, 66};
        for (const int card : start.cardIds) start.player.cardLevels[card] = 2 + (card + seed) % 4;
        return start;
    }
    // Player and step are taken from the state, so the message fits just this point of the match.
    static PvpActionVo TimeOut(const Referee::State& state) {
        PvpActionVo action;
        action.type = PvpActionType::Player_Time_Out;
        action.actionPlayer = state.nextPlayer;
        action.step = state.step;
        return action;
    }

    RunWorld world;
    std::vector<PvpActionVo> done;
};

TEST_F(RefereeTest, LetsHonestMatchesPassAndSeesTheSameFromBothSides) {
    int finished = 0;
    for (int seed = 1; seed <= 15; ++seed) {
        done.clear();
        MatchPlayer computer(seed);
        Referee::State state = Referee::Play(Start(seed, Ann), Ann, done);
        // The limit keeps a match that never ends from hanging the test; it then has no loser and
        // is missing from the count of 15.
        while (state.loser == 0 && done.size() < 400) {
            const int player = state.nextPlayer;
            // Careful players live long: some let their turns run out.
            std::optional<PvpActionVo> action = TimeOut(state);
            // The actions at 2, 5, 8 and so on are time-outs, and so is any turn for which the
            // computer finds nothing to do.
            if (done.size() % 3 != 2) action = computer.Act(Start(seed, player), player, done);
            if (!action) action = TimeOut(state);
            // Rebuilds the position before the action, since choosing it may have left another run
            // in place.
            Referee::Play(Start(seed, player), player, done);
            // Time-outs skip this check because Refusal turns them down, as the last test shows.
            if (action->type != PvpActionType::Player_Time_Out) {
                ASSERT_EQ(Referee::Refusal(*action), "") << "seed " << seed << ", action " << done.size();
            }
            state = Referee::Do(*action);
            done.push_back(*action);
            // The ids are 1 and 2, so 3 minus one of them is the other. His own replay, with his
            // own deck, must reach the same digest after every action.
            const int other = Ann + Bob - player;
            ASSERT_EQ(Referee::Play(Start(seed, other), other, done).digest, state.digest)
                << "seed " << seed << ", action " << done.size() << " of kind " << static_cast<int>(action->type)
                << " card " << action->card;
        }
        finished += state.loser != 0;
    }
    EXPECT_EQ(finished, 15);
}

TEST_F(RefereeTest, OnlyDecksAreUpgraded) {
    const GameStartResult start = Start(1, Ann);
    // The start goes through JSON and back, so the card levels have to survive the trip.
    Referee::Play(engine::FromJson<GameStartResult>(engine::ToJson(start)), Ann, done);
    auto& hand = RoleCard::Me->handCards;
    // Needs the namespace: inside a test, plain Run would find the member of testing::Test.
    hand = {duskvale::Run().cardGenerator->GetNextUserCard(Ann)};
    const int id = hand[0]->Id(), level = start.player.cardLevels.at(id);
    EXPECT_EQ(hand[0]->GetNowLv(), std::min(level, hand[0]->MaxLevel()));
    EXPECT_EQ(CardFactory::CreateCard(id)->GetNowLv(), 1) << "both sides see the board's";
    PvpActionVo action = ToMessage(PlayerAction::HandCard(*RoleCard::Me, hand[0]), {});
    EXPECT_EQ(Referee::Refusal(action), "");
    // A level one higher than the card in hand has is enough to be refused.
    ++action.cardLv;
    EXPECT_NE(Referee::Refusal(action), "");
}

TEST_F(RefereeTest, TellsWhichOfTwoEqualCardsIsPlayed) {
    Referee::Play(Start(1, Ann), Ann, done);
    auto& hand = RoleCard::Me->handCards;
    constexpr int mushroom = 23;
    // Same id and same level: a message built from these two alone would lead both actions back to
    // one card.
    hand = {CardFactory::CreateCard(mushroom, 1), CardFactory::CreateCard(mushroom, 1)};
    std::dynamic_pointer_cast<BaseFood>(hand[1])->isRoast = true;
    for (const NormalCardPtr& card : hand) {
        const PlayerAction action = PlayerAction::HandCard(*RoleCard::Me, card);
        const engine::Json sent = engine::ToJson(ToMessage(action, {}));
        EXPECT_EQ(FromMessage(engine::FromJson<PvpActionVo>(sent)), action);
    }
}

// Or it would take him for one who gives up, and the record would lack the last card.
TEST_F(RefereeTest, HearsOfTheCardBeforeItsPlayersFall) {
    struct Wire : PvpLink {
        // Unhooks itself on every way out of the test, so no later test reports to a dead object.
        ~Wire() override { PvpLink::Use(nullptr); }
        void SendOperation(const PvpActionVo&) override { told.push_back("card"); }
        void SendGameOver() override { told.push_back("fall"); }
        std::vector<std::string> told;
    } wire;
    Referee::Play(Start(1, Ann), Ann, done);
    // Put in place only after the replay, so what is told begins with the card played below.
    PvpLink::Use(&wire);
    RoleCard& me = *RoleCard::Me;
    me.nowHp = 1;
    // The next dose surely brings madness.
    me.AddTag(TagIds::QinShi, -1, true);
    me.GetTag<CorrodeTag>(TagIds::QinShi)->AddLevel(999999);
    constexpr int darkTalisman = 49;
    me.handCards = {CardFactory::CreateCard(darkTalisman, 1)};
    TurnFlow::Do(PlayerAction::HandCard(me, me.handCards[0]), By::Player);
    Referee::Settle();
    EXPECT_EQ(wire.told, (std::vector<std::string>{"card", "fall"}));
}

TEST_F(RefereeTest, HearsExactlyWhatWasChosen) {
    Referee::Play(Start(1, Ann), Ann, done);
    // Nothing was in sight, then one card was; and a question from a long list was answered.
    PlayerAction action = PlayerAction::Move(*RoleCard::Me, RoleCard::Me->row == 0 ? MoveDir::Down : MoveDir::Up);
    // The empty first choice has to survive as an empty one. If it were dropped, 6 would move up
    // and be taken for the answer to an earlier choice.
    action.choices = {{}, {6}, {64, 1}};
    const Cell at = CardUtils::MoveToNext(RoleCard::Me->Pos(), action.dir);
    const auto text = engine::ToJson(ToMessage(action, at)).dump();
    const auto heard = FromMessage(engine::FromJson<PvpActionVo>(engine::Json::parse(text)));
    ASSERT_TRUE(heard) << text;
    EXPECT_EQ(*heard, action) << text;
}

TEST_F(RefereeTest, RefusesWhatCannotBe) {
    const Referee::State state = Referee::Play(Start(1, Ann), Ann, done);
    ASSERT_EQ(state.nextPlayer, Ann);
    // Builds the message by hand instead of from an action, so that it can hold things no real
    // action would.
    const auto refusal = [](int player, PvpActionType type, PvpActionVo::Cells target, int card = 0) {
        PvpActionVo action;
        action.type = type;
        action.actionPlayer = player;
        action.target = std::move(target);
        action.card = card;
        action.cardLv = 1;
        return Referee::Refusal(action);
    };
    using enum PvpActionType;
    const Cell me = RoleCard::Me->Pos();
    // A neighbouring row that is on the board from wherever the role stands. This move is accepted
    // first, so the refusals below are due to what each changes.
    const int row = me.row == 0 ? 1 : me.row - 1;
    EXPECT_EQ(refusal(Ann, Player_Move, {{row, me.col}}), "");
    // Among them are no cell at all, a cell without a column, his own cell, one two steps off (row
    // 2 from row 0, row 1 from row 3), and a good cell followed by a second one.
    for (const auto& target : {PvpActionVo::Cells{},
                               {{4, 0}},
                               {{0, -1}},
                               {{1}},
                               {{me.row, me.col}},
                               {{me.row == 0 ? 2 : 1, me.col}},
                               {{row, me.col}, {9, 9}}}) {
        EXPECT_NE(refusal(Ann, Player_Move, target), "") << engine::Json(target).dump();
    }
    EXPECT_NE(refusal(Bob, Player_Move, {{row, me.col}}), "");
    EXPECT_NE(refusal(99, Player_Move, {{row, me.col}}), "");
    EXPECT_NE(refusal(Ann, Player_Use_Card, {}, 72), "");
    EXPECT_NE(refusal(Ann, Player_Attack, {{row, me.col}}), "");
    // Neither a time-out nor the end of a turn is accepted as something a player does himself.
    EXPECT_NE(refusal(Ann, Player_Time_Out, {}), "");
    EXPECT_NE(refusal(Ann, Turn_End, {}), "");
    // Out of his turn.
    Referee::Play(Start(1, Bob), Bob, done);
    const Cell bob = RoleCard::Me->Pos();
    // Seen from Bob's side and with a good target, only the turn is wrong, so the exact reason can
    // be expected.
    EXPECT_EQ(refusal(Bob, Player_Move, {{bob.row == 0 ? 1 : bob.row - 1, bob.col}}), "the other one's turn");
}

}  // namespace
}  // namespace duskvale
