#include <gtest/gtest.h>

#include "game/protocol/Codes.h"
#include "game/protocol/link/Frames.h"
#include "server/matches/Matches.h"
#include "tests/rules/MatchPlayer.h"

namespace duskvale::server {
namespace {

using engine::Json;
namespace Told = Constants::SocketReceiveEvent;

// Players who know of their matches only what the server sends them.
class MatchesTest : public testing::Test {
  protected:
    explicit MatchesTest(int rounds = 25) : rounds(rounds) {}

    static constexpr int Ann = 11, Bob = 12, Cid = 13;
    struct Device {
        std::vector<int> types;
        GameStartResult start;
        std::vector<PvpActionVo> actions;
        std::optional<UserPvpGameResult> result;
        std::vector<int> Types() { return std::exchange(types, {}); }
    };

    void Receive(int player, int type, const std::string& text) {
        Device& device = devices[player];
        device.types.push_back(type);
        if (type == Told::GameStart) device.start = Read<GameStartResult>(text);
        if (type == Told::Action) device.actions.push_back(Read<PvpActionVo>(text));
        if (type == Told::GameOver) device.result = Read<UserPvpGameResult>(text);
        if (type == Told::GameHistory) {
            const auto match = Read<PvpNetReconnectVo>(text);
            device.start = match.startResult;
            device.actions = match.actions;
        }
    }
    template <class Record>
    static Record Read(const std::string& text) {
        return engine::FromJson<Record>(Json::parse(text));
    }
    void Say(int player, int type, const std::string& text) {
        matches.Said(player, {static_cast<std::int16_t>(type), text});
    }
    static CardSetNode Deck(std::vector<int> cards) {
        CardSetNode deck;
        deck.cardId = std::move(cards);
        return deck;
    }
    void Search(int player) { Say(player, 102, R"({"roleId": 1, "cardSet": 1})"); }
    void Do(int player, PvpActionVo action) {
        action.ser = static_cast<int>(devices[player].actions.size()) + 1;
        Say(player, 103, engine::ToJson(action).dump());
    }
    void Begin() {
        Search(Ann);
        Search(Bob);
        for (int player : {Ann, Bob}) devices[player].types.clear();
    }
    int Next() {
        Device& device = devices[Ann];
        return Referee::Play(device.start, Ann, device.actions).nextPlayer;
    }

    const int rounds;
    RunWorld world;
    std::map<int, Device> devices;
    Matches matches{{[this](int player, std::int16_t type, const std::string& text) {
                         if (offline.contains(player)) return false;
                         Receive(player, type, text);
                         return true;
                     },
                     [this](int player, const PvpMatchReq& wanted) -> Matches::Admission {
                         if (wanted.roleId != 1) return "not his";
                         StartRoleInfo role = RunWorld::Start(1).roleInfos[0];
                         role.userId = player;
                         role.lv = levels[player];
                         role.maxHp += runes[player];
                         return Matches::Entrant{role, Deck({player == Ann ? 7 : 11, 17, 37}), tiers[player]};
                     },
                     [](const Matches::Entrant&) {
                         return Matches::Entrant{RunWorld::Start(1).roleInfos[0], Deck({1, 7, 17, 37}), 1, 0, 4};
                     },
                     [](int) { return UserPvpInfo(); },
                     [this](const Matches::Outcome& outcome) {
                         if (isDiskFull) throw std::runtime_error("no room");
                         outcomes.push_back(outcome);
                         return std::array<UserPvpInfo, 2>();
                     }},
                    {30000, 5000, rounds}};
    std::set<int> offline;
    bool isDiskFull = false;
    std::map<int, int> tiers, levels;
    // The health that they bring.
    std::map<int, int> runes;
    std::vector<Matches::Outcome> outcomes;
};

using Types = std::vector<int>;

TEST_F(MatchesTest, PlaysMatchesToTheirEnd) {
    for (int round = 0; round < 5; ++round) {
        devices.clear();
        Begin();
        EXPECT_EQ(devices[Ann].start.seed, devices[Bob].start.seed);
        EXPECT_NE(devices[Ann].start.cardIds, devices[Bob].start.cardIds);
        MatchPlayer computer(round);
        int played = 0;
        for (; matches.Count() > 0; ++played) {
            const int player = Next();
            Device& device = devices[player];
            const auto action = computer.Act(device.start, player, device.actions);
            if (action && played % 3 != 2) {
                const std::size_t before = device.actions.size();
                Do(player, *action);
                ASSERT_EQ(device.actions.size(), before + 1) << "round " << round << ", action " << played;
            } else {
                engine::Clock::Advance(40000);
                matches.Tick();
            }
            ASSERT_EQ(engine::ToJson(devices[Ann].actions), engine::ToJson(devices[Bob].actions));
        }
        ASSERT_TRUE(devices[Ann].result && devices[Bob].result);
        EXPECT_NE(devices[Ann].result->win, devices[Bob].result->win);
        const bool hasFallen = Referee::Play(devices[Ann].start, Ann, devices[Ann].actions).loser != 0;
        EXPECT_EQ(devices[Ann].result->end, hasFallen ? MatchEnd::Fall : MatchEnd::LastRound);
        const PvpNetReconnectVo& record = outcomes.back().records[outcomes.back().sides[0].role.userId == Ann ? 0 : 1];
        EXPECT_EQ(record.startResult.cardIds, devices[Ann].start.cardIds);
        EXPECT_EQ(engine::ToJson(record.actions), engine::ToJson(devices[Ann].actions));
    }
}

class ShortMatchesTest : public MatchesTest {
  protected:
    ShortMatchesTest() : MatchesTest(2) {}
};

TEST_F(ShortMatchesTest, TheHealthierOneWinsAfterTheLastRound) {
    Begin();
    for (int turn = 0; turn < 4; ++turn) {
        ASSERT_EQ(matches.Count(), 1u) << "turn " << turn;
        engine::Clock::Advance(40000);
        matches.Tick();
    }
    ASSERT_EQ(matches.Count(), 0u);
    const PvpActionVo& last = devices[Ann].actions.back();
    const int owner = devices[Ann].start.roleInfos[0].userId;
    EXPECT_EQ(devices[owner].result->win, last.owner.nowHp >= last.guest.nowHp);
    EXPECT_EQ(devices[owner].result->rounds, 2);
    EXPECT_EQ(devices[owner].result->end, MatchEnd::LastRound);
}

TEST_F(MatchesTest, WhoFindsNobodyPlaysAgainstAComputer) {
    Search(Ann);
    engine::Clock::Advance(9000);
    matches.Tick();
    EXPECT_EQ(devices[Ann].Types(), (Types{606}));
    engine::Clock::Advance(1000);
    matches.Tick();
    ASSERT_EQ(devices[Ann].Types(), (Types{602}));
    const int computer = devices[Ann].start.roleInfos.at(1).userId;
    EXPECT_LT(computer, 0);
    MatchPlayer ann(1);
    int acted = 0;
    for (int ticks = 0; matches.Count() > 0 && ticks < 5000; ++ticks) {
        Device& device = devices[Ann];
        if (Next() == Ann) {
            const auto action = ann.Act(device.start, Ann, device.actions);
            if (action) Do(Ann, *action);
        } else {
            const std::size_t before = device.actions.size();
            matches.Tick();
            EXPECT_EQ(device.actions.size(), before) << "nobody acts at once";
            engine::Clock::Advance(4000);
        }
        matches.Tick();
        if (!device.actions.empty()) acted += device.actions.back().actionPlayer == computer;
    }
    ASSERT_TRUE(devices[Ann].result);
    // One of them may fall before the last round. He plays in all others.
    EXPECT_GE(acted, devices[Ann].result->rounds - 1);
    EXPECT_GT(acted, 0);
}

TEST_F(MatchesTest, ASearchEndsWithAnOpponentOrWhenItIsGivenUp) {
    Search(Ann);
    Search(Ann);
    Say(Ann, 104, "\"\"");
    Search(Bob);
    EXPECT_EQ(devices[Ann].Types(), (Types{606, 606, 607}));
    EXPECT_EQ(devices[Bob].Types(), (Types{606}));
    matches.Left(Bob, false);
    Search(Ann);
    EXPECT_EQ(matches.Count(), 0u);
    Say(Bob, 102, R"({"roleId": 9})");
    EXPECT_EQ(devices[Bob].Types(), (Types{607}));
    Search(Bob);
    EXPECT_EQ(devices[Ann].Types(), (Types{606, 602}));
}

TEST_F(MatchesTest, WhatCannotBeIsRefusedAndTheServersBoardHolds) {
    Begin();
    const int player = Next(), other = Ann + Bob - player;
    MatchPlayer computer(1);
    const auto good = computer.Act(devices[player].start, player, {});
    ASSERT_TRUE(good);
    const auto with = [&good](const std::function<void(PvpActionVo&)>& change) {
        PvpActionVo action = *good;
        change(action);
        return action;
    };
    using enum PvpActionType;
    const std::pair<const char*, PvpActionVo> cases[] = {
        {"a cell out of the board", with([](auto& action) {
             action.target = {{7, 7}};
         })},
        {"half a cell", with([](auto& action) { action.target = {{1}}; })},
        {"nowhere", with([](auto& action) { action.target = {}; })},
        {"across the board", with([](auto& action) { action.target[0][0] = (action.target[0][0] + 2) % 4; })},
        {"for the other one", with([&](auto& action) { action.actionPlayer = other; })},
        {"for somebody of another match", with([](auto& action) { action.actionPlayer = 99; })},
        {"a card that is not in the hand", with([](auto& action) { action.type = Player_Use_Card, action.card = 72; })},
        {"a card that there is not", with([](auto& action) { action.type = Player_Use_Card, action.card = -5; })},
        {"without a weapon", with([](auto& action) { action.type = Player_Attack; })},
        {"the server's own word", with([](auto& action) { action.type = Player_Time_Out; })},
        {"an unknown kind", with([](auto& action) { action.type = static_cast<PvpActionType>(77); })},
    };
    for (const auto& [what, bad] : cases) {
        Do(player, bad);
        EXPECT_EQ(devices[player].Types(), (Types{608})) << what;
        EXPECT_EQ(devices[other].Types(), Types{}) << what;
    }
    Do(other, *good);
    EXPECT_EQ(devices[other].Types(), (Types{608})) << "not his turn";
    EXPECT_THROW(Say(player, 103, "[]"), std::exception);
    EXPECT_THROW(Say(player, 77, ""), std::exception);
    Do(99, *good);
    Do(player, *good);
    EXPECT_EQ(devices[other].Types(), (Types{603}));
}

TEST_F(MatchesTest, TheClockActsForWhoeverIsAwayUntilHeIsBackOrGivesUp) {
    Begin();
    const int first = Next(), other = Ann + Bob - first;
    matches.Left(first, true);
    engine::Clock::Advance(35500);
    matches.Tick();
    EXPECT_EQ(devices[other].Types(), Types{}) << "an action may still be on its way";
    engine::Clock::Advance(1000);
    matches.Tick();
    ASSERT_EQ(devices[other].Types(), (Types{603}));
    const PvpActionVo& timeout = devices[other].actions.back();
    EXPECT_EQ(timeout.type, PvpActionType::Player_Time_Out);
    EXPECT_EQ(timeout.actionPlayer, first);
    EXPECT_EQ(timeout.timeout, engine::Clock::UnixMs() + 30000);
    EXPECT_EQ(Next(), other);
    devices[first] = {};
    matches.Arrived(first);
    EXPECT_EQ(devices[first].Types(), (Types{601, 608}));
    EXPECT_EQ(devices[first].actions.size(), 1u);
    PvpActionVo defeat;
    defeat.type = PvpActionType::Game_Over;
    Do(first, defeat);
    EXPECT_FALSE(devices[first].result->win);
    EXPECT_TRUE(devices[other].result->win);
    EXPECT_EQ(devices[other].result->end, MatchEnd::GivenUp);
    Do(first, defeat);
    EXPECT_EQ(matches.Count(), 0u);
    ASSERT_EQ(outcomes.size(), 1u);
    EXPECT_EQ(outcomes[0].sides.at(static_cast<std::size_t>(outcomes[0].winner)).role.userId, other);
}

TEST_F(MatchesTest, ACalendarThatIsSetBackHoldsNobodyUp) {
    constexpr std::int64_t day = 86400000;
    const auto setBack = [] { engine::Clock::Hold(engine::Clock::UnixMs() - day); };
    Search(Ann);
    setBack();
    engine::Clock::Advance(10000);
    matches.Tick();
    ASSERT_EQ(matches.Count(), 1u) << "a computer has come";
    setBack();
    engine::Clock::Advance(10000);
    matches.Arrived(Ann);
    EXPECT_EQ(devices[Ann].start.timeout, engine::Clock::UnixMs() + 25000) << "the end of the turn, by his calendar";
    engine::Clock::Advance(26500);
    matches.Tick();
    ASSERT_FALSE(devices[Ann].actions.empty());
    EXPECT_EQ(devices[Ann].actions.back().type, PvpActionType::Player_Time_Out);
    setBack();
    matches.Arrived(Ann);
    EXPECT_EQ(devices[Ann].actions.back().timeout, engine::Clock::UnixMs() + 30000);
}

TEST_F(MatchesTest, AnotherBoardIsReplacedByTheServers) {
    Begin();
    const int player = Next();
    PvpActionVo end;
    end.type = PvpActionType::Turn_End;
    end.digest = Referee::Play(devices[player].start, player, {}).digest;
    const auto tell = [&] { Say(player, 103, engine::ToJson(end).dump()); };
    int reports = 0;
    engine::Log::SetReceiver([&reports](engine::LogKind, const std::string&, const std::string&) { ++reports; });
    tell();
    EXPECT_EQ(devices[player].Types(), Types{});
    end.digest += "!";
    tell();
    tell();
    EXPECT_EQ(devices[player].Types(), (Types{608, 608}));
    EXPECT_EQ(reports, 1) << "the log must not grow with each";
    // What this player did later was refused, and he knows by now.
    end.after = 7;
    tell();
    EXPECT_EQ(devices[player].Types(), Types{});
    engine::Log::SetReceiver({});
}

TEST_F(MatchesTest, BothHearOfAMatchThatCouldNotBeCounted) {
    Begin();
    isDiskFull = true;
    PvpActionVo defeat;
    defeat.type = PvpActionType::Game_Over;
    Do(Ann, defeat);
    for (const int player : {Ann, Bob}) EXPECT_EQ(devices[player].Types(), (Types{904}));
    EXPECT_EQ(matches.Count(), 0u);
}

TEST_F(MatchesTest, NobodyWaitsForAMatchThatIsOver) {
    PvpActionVo action;
    action.type = PvpActionType::Player_Move;
    Do(Ann, action);
    EXPECT_EQ(devices[Ann].Types(), (Types{904})) << "one that this server never knew";
    matches.Arrived(Ann);
    EXPECT_EQ(devices[Ann].Types(), (Types{601, 904})) << "and nobody has to act to hear it";
    using Players = std::set<int>;
    EXPECT_EQ(matches.Awaited(), Players{});
    Begin();
    EXPECT_EQ(matches.Awaited(), (Players{Ann, Bob}));
    offline.insert(Bob);
    action.type = PvpActionType::Game_Over;
    Do(Ann, action);
    EXPECT_EQ(matches.Awaited(), Players{Bob}) << "he has not heard how it ended";
    offline.clear();
    matches.Arrived(Bob);
    EXPECT_EQ(matches.Awaited(), Players{});
    EXPECT_EQ(devices[Bob].Types(), (Types{601, 604}));
    matches.Arrived(Bob);
    EXPECT_EQ(devices[Bob].Types(), (Types{601}));
    Do(Bob, action);
    EXPECT_EQ(devices[Bob].Types(), Types{});
    engine::Clock::Advance(5000);
    Do(Bob, action);
    EXPECT_EQ(devices[Bob].Types(), (Types{604})) << "he still plays, so the first one was lost";
}

TEST_F(MatchesTest, PlayersOfNearTiersMeetFirst) {
    tiers = {{Ann, 1}, {Bob, 5}, {Cid, 4}};
    Search(Ann);
    Search(Bob);
    EXPECT_EQ(matches.Count(), 0u);
    Search(Cid);
    EXPECT_EQ(matches.Count(), 1u);
    EXPECT_EQ(devices[Ann].Types(), (Types{606}));
    PvpActionVo defeat;
    defeat.type = PvpActionType::Game_Over;
    Do(Cid, defeat);
    Search(Cid);
    engine::Clock::Advance(5000);
    matches.Tick();
    EXPECT_EQ(devices[Ann].Types(), (Types{602})) << "after a while anybody is welcome";
}

TEST_F(MatchesTest, NobodyMeetsAMuchStrongerOne) {
    levels = {{Ann, 1}, {Bob, 4}, {Cid, 3}};
    Search(Ann);
    Search(Bob);
    engine::Clock::Advance(5000);
    matches.Tick();
    EXPECT_EQ(matches.Count(), 0u);
    Search(Cid);
    EXPECT_EQ(devices[Ann].start.roleInfos.at(1).userId, Cid) << "two levels are no wall, and she has waited longest";
    EXPECT_EQ(matches.Count(), 1u);
}

TEST_F(MatchesTest, NobodyMeetsAMuchHealthierOne) {
    runes = {{Ann, 20}, {Bob, 8}, {Cid, 0}};
    for (const int player : {Ann, Bob, Cid}) Search(player);
    EXPECT_EQ(devices[Bob].start.roleInfos.at(1).userId, Cid);
    engine::Clock::Advance(10000);
    matches.Tick();
    EXPECT_LT(devices[Ann].start.roleInfos.at(1).userId, 0) << "who has nobody like her need not wait longer";
}

}  // namespace
}  // namespace duskvale::server
