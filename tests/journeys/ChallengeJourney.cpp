#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/net/Http.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Tools.h"
#include "game/net/NetEvents.h"
#include "game/protocol/Codes.h"
#include "game/protocol/Requests.h"
#include "game/rules/modes/DailyMapData.h"
#include "game/ui/challenge/ChallengePanel.h"
#include "tests/journeys/Progress.h"
#include "tests/journeys/RunPlayer.h"

using namespace duskvale;

namespace {

void Look(Game& game) {
    game.Tap("shilianBtn");
    game.WaitFor("ChallengePanel");
    game.Wait(1);
}

void Enter(Game& game) {
    Look(game);
    game.Tap("playButton");
    // Some trials leave the choice of the role.
    game.WaitUntil([&] { return game.Shows("roleSelect") || game.Shows("handCardPanel"); }, "the run or the roles");
    if (game.Shows("roleSelect")) {
        game.Wait(1);
        game.Picture("challenge-roles");
        game.Tap("startBtn");
    }
    game.WaitFor("handCardPanel");
    game.WaitUntil(TurnFlow::CanOperate, "the first turn");
}

// Everything but the last step towards the goals, and that one by the player.
void Win(Game& game) {
    RunPlayer player(game);
    player.WaitForTurn();
    const auto run = DailyMapData::Instance();
    for (const GameGoalNode& goal : run->NowCfg()->gameGoals)
        (goal.type == GoalType::UseCard ? run->cardEffectCount : run->monsterKillCount)[goal.id] = goal.num;
    RoleCard::Me->nowHp = 99;
    while (player.Turn()) continue;
    ASSERT_EQ(run->gameStatus, GameStatus::Suc);
    game.WaitFor("点击屏幕继续");
}

std::string LobbyText(Game& game) {
    return game.Read("shilianBtn");
}

}  // namespace

TEST(Challenge, RewardsItsFirstVictoryOfTheDay) {
    Game game;
    Arrive(game);
    game.Tap("shilianBtn");
    game.WaitFor("击败雪狼头领后开启");
    WinNodes(game, 1);
    WinNodes(game, 2);
    game.Wait(11);
    EXPECT_NE(LobbyText(game).find("奖励：1/1"), std::string::npos);
    Look(game);
    game.Picture("challenge");
    game.Tap("closeButton");
    game.Wait(0.5);

    Enter(game);
    RunPlayer(game).Die();
    game.Wait(1.5);
    game.Picture("challenge-lost");
    game.Tap("结束冒险");
    game.WaitFor("lobby");
    game.Wait(1);
    EXPECT_NE(LobbyText(game).find("奖励：1/1"), std::string::npos) << "there is another try";

    Enter(game);
    game.Picture("challenge-run");
    game.Tap("taskButton");
    game.WaitFor("挑战目标");
    game.Wait(0.5);
    game.Picture("challenge-goals");
    game.Tap("closeButton");
    game.WaitUntilGone("挑战目标");
    const std::string before = engine::ToJson(*UserGoodsData::Instance).dump();
    Win(game);
    game.Wait(1);
    game.Picture("challenge-won");
    game.TapAt({0, -600});
    game.WaitFor("获得奖励");
    game.Wait(1);
    game.Picture("challenge-reward");
    const std::string after = engine::ToJson(*UserGoodsData::Instance).dump();
    EXPECT_NE(after, before);
    game.TapAt({0, -600});
    game.WaitFor("lobby");
    game.Wait(1);
    EXPECT_NE(LobbyText(game).find("奖励：0/1"), std::string::npos);

    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(1);
    EXPECT_NE(LobbyText(game).find("奖励：0/1"), std::string::npos) << "the server knows it";
    game.Tap("shilianBtn");
    game.WaitFor("isGain");
    game.Wait(1);
    game.Picture("challenge-gained");
}

// Where the two clocks differ, the server may still have named yesterday's.
TEST(Challenge, YesterdaysIsRefusedOnlyOnce) {
    Game game;
    Arrive(game);
    WinNodes(game, 1);
    WinNodes(game, 2);
    Look(game);
    const int yesterdays = ChallengePanel::GetNowChallengeId() == 1 ? 2 : 1;
    game.Tap("closeButton");
    game.WaitUntilGone("ChallengePanel");
    Game::onAnswer = [=](const std::string& url, engine::HttpResponse& response) {
        if (!url.ends_with(Requests::GetTodayChallenge::at.path)) return;
        response.body = engine::Json::array({{{"event", Constants::ReceiveEventCode::TodayChallenge},
                                              {"data", Tools::EncodeStringData(yesterdays, true)}}})
                            .dump();
    };
    Look(game);
    Game::onAnswer = nullptr;
    game.Tap("playButton");
    game.WaitFor("游戏开始失败:今日试炼已经轮换，请重新选择");
    game.Wait(1);
    game.Picture("challenge-yesterdays");
    Enter(game);
}

TEST(Challenge, ANewDayIsAskedForOnceUntilTheServerIsBack) {
    Game game;
    Arrive(game);
    WinNodes(game, 1);
    WinNodes(game, 2);
    Look(game);
    int asked = 0, answered = 0;
    Game::onAnswer = [&](const std::string& url, const engine::HttpResponse& response) {
        if (!url.ends_with(Requests::GetTodayChallenge::at.path)) return;
        ++asked;
        answered += response.status == 200;
    };
    game.StopServer();
    constexpr std::int64_t day = 24 * 3600 * 1000;
    engine::Clock::Hold(engine::Clock::UnixMs() + day);
    game.Wait(60);
    game.Picture("challenge-offline");
    EXPECT_EQ(asked, 1);
    game.StartServer();
    game.WaitUntil([&] { return answered == 1; }, "the new day's trial", 60);
    game.Wait(10);
    EXPECT_EQ(asked, 2);
    Game::onAnswer = nullptr;
}

TEST(Challenge, StaysClosedWhenAnAnswerComesLate) {
    Game game;
    Arrive(game);
    WinNodes(game, 1);
    WinNodes(game, 2);
    Look(game);
    Game::lateness = [](const std::string& url) {
        return url.ends_with(Requests::GetTodayChallenge::at.path) ? 1000 : 0;
    };
    game.Tap("closeButton");
    ASSERT_TRUE(UIM::IsShow<ChallengePanel>()) << "it is still on its way out";
    EM::Send(PlayerSynced{});
    game.Wait(2);
    Game::lateness = nullptr;
    EXPECT_FALSE(game.Shows("ChallengePanel"));
}

// A server may have newer tables.
TEST(Challenge, ATrialThatTheGameDoesNotKnowIsNotOpened) {
    Game game;
    Arrive(game);
    WinNodes(game, 1);
    WinNodes(game, 2);
    ChallengePanel::UpdateChallengeCfg(99);
    game.WaitFor("挑战配置加载失败，请重启游戏后再次尝试");
    game.Tap("shilianBtn");
    game.WaitFor("ChallengePanel");
}

TEST(Challenge, MayLeaveTheRoleToThePlayer) {
    constexpr int slimes = 6, maze = 4;
    Game game;
    Arrive(game);
    UserInfoData::Instance->maxHp = 7;  // beyond what the role has
    ChallengePanel::UpdateChallengeCfg(slimes);
    game.WaitFor("ChallengePanel");
    game.Wait(1);
    game.Tap("playButton");
    game.WaitFor("roleSelect");
    game.Wait(1);
    game.Picture("challenge-roles");
    EXPECT_FALSE(game.Shows("cardGroup")) << "the trial brings the cards";
    game.Tap("startBtn");
    game.WaitFor("Tips");
    game.Wait(1);
    EXPECT_FALSE(game.Shows("+7")) << "a trial's roles are all alike";
    game.Tap("backBtn");
    game.WaitFor("lobby");
    game.Wait(1);

    // The trial that was looked at is forgotten where another run is prepared.
    ChapterData::Instance->GetUserChapter(1)->unlockMode = LevelDifficultyMode::Nightmare;
    game.Tap("对战");
    game.WaitFor("btnRoleSelect");
    game.Wait(1.5);
    game.Tap("btnRoleSelect");
    game.WaitFor("出战");
    game.Wait(1.5);
    EXPECT_TRUE(game.Shows("+7"));
    game.Tap("backBtn");
    game.WaitFor("btnRoleSelect");
    game.Wait(1.5);

    GameStartResult start;
    start.gameId = start.chapter = start.seed = 1;
    start.gameMode = GameMode::DailyChallenge;
    start.mapNo = maze;
    StartRoleInfo& role = start.roleInfos.emplace_back();
    role.roleId = 1;
    role.nickName = UserInfoData::Instance->nickName;
    DailyMapData::Instance()->cfgId = maze;
    RunFlow::Start(start);
    game.WaitFor("handCardPanel");
    game.WaitUntil(TurnFlow::CanOperate, "the first turn");
    game.Wait(1);
    game.Picture("challenge-maze");
    EXPECT_EQ(RoleCard::Me->Pos(), (Cell{3, 0}));
}
