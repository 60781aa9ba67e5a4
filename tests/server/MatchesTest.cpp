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
    static constexpr int Ann = 11, Bob = 12;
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

    RunWorld world;
    std::map<int, Device> devices;
    Matches matches{{[this](int player, std::int16_t type, const std::string& text) { Receive(player, type, text); },
                     [](int player, const PvpMatchReq& wanted) -> std::optional<Matches::Entrant> {
                         if (wanted.roleId != 1) return std::nullopt;
                         StartRoleInfo role = RunWorld::Start(1).roleInfos[0];
                         role.userId = player;
                         return Matches::Entrant{role, {player == Ann ? 7 : 11, 17, 37}};
                     },
                     [](int) {
                         return Matches::Entrant{RunWorld::Start(1).roleInfos[0], {1, 7, 17, 37}, 4};
                     },
                     [](int) { return UserPvpInfo(); }, [](int, bool) { return UserPvpInfo(); }}};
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
    }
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
    EXPECT_TRUE(devices[Ann].result);
    EXPECT_GT(acted, 10);
}

TEST_F(MatchesTest, ASearchEndsWithAnOpponentOrWhenItIsGivenUp) {
    Search(Ann);
    Search(Ann);
    Say(Ann, 104, "\"\"");
    Search(Bob);
    EXPECT_EQ(devices[Ann].Types(), (Types{606, 606, 607}));
    EXPECT_EQ(devices[Bob].Types(), (Types{606}));
    matches.Left(Bob);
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
    PvpActionVo outside = *good, stranger = *good, card = *good;
    outside.target = {{7, 7}};
    stranger.actionPlayer = other;
    card.type = PvpActionType::Player_Use_Card;
    card.card = 72;
    for (const PvpActionVo& bad : {outside, stranger, card}) {
        Do(player, bad);
        EXPECT_EQ(devices[player].Types(), (Types{608}));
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
    matches.Left(first);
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
    Do(first, defeat);
    EXPECT_EQ(matches.Count(), 0u);
}

}  // namespace
}  // namespace duskvale::server
