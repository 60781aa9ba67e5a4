#include <gtest/gtest.h>

#include "game/rules/run/TurnFlow.h"
#include "tests/rules/RunFixture.h"
#include "tests/rules/StateText.h"
#include "tools/balance/LookAhead.h"
#include "tools/balance/PlayedRun.h"

namespace duskvale::balance {
namespace {

TEST(LookAhead, LeavesTheRunAsItWas) {
    RunWorld world;
    int decisions = 0;
    for (int seed = 1; seed <= 28; ++seed) {
        LookAhead mind(Skill::Thinking());
        GameLogic::StartNewGame(RunWorld::StartAnywhere(seed));
        TurnFlow::Open();
        for (int frame = 0; frame < 100 && !BaseMapData::Instance->IsOver(); ++frame) {
            FM::Update();
            TurnFlow::Idle();
            if (!TurnFlow::CanOperate()) continue;
            const std::string before = StateText();
            const std::vector<Option> options = mind.Options(static_cast<std::uint32_t>(frame));
            ASSERT_EQ(StateText(), before) << "seed " << seed;
            if (options.empty()) break;
            ++decisions;
            Act(options.front().action);
        }
        TurnFlow::Close();
        FM::Update();
    }
    EXPECT_GT(decisions, 500);
}

TEST(Players, WhoThinkBeatThoseWhoDoNot) {
    RunWorld world;
    OpenBoard();
    int thinking = 0, random = 0;
    for (int seed = 1; seed <= 10; ++seed) {
        const GameStartResult start = RunWorld::Start(seed, 2);
        thinking += Play(start, Mind::Thinking).end == PlayedRun::Won;
        random += Play(start, Mind::Random).end == PlayedRun::Won;
    }
    EXPECT_GE(thinking, random + 3);
}

}  // namespace
}  // namespace duskvale::balance
