#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "game/data/stores/ChapterData.h"
#include "game/framework/base/Global.h"
#include "game/net/pvp/PvpManagement.h"
#include "game/net/pvp/SocketClient.h"
#include "game/rules/match/PvpMessages.h"
#include "game/rules/modes/PvpMapData.h"
#include "game/ui/pvp/PvpResultWindow.h"
#include "tests/journeys/ChangedRules.h"
#include "tests/journeys/MatchPace.h"
#include "tests/journeys/OtherDevice.h"
#include "tests/journeys/RunPlayer.h"

using duskvale::PvpManagement;
using duskvale::UserPvpInfo;

namespace {

// With computers that come at once, and frames in which a match moves as fast as its player can.
class MatchLobby : public testing::Test {
  protected:
    MatchLobby() {
        std::filesystem::create_directories(folder);
        std::filesystem::copy_file("content/config.json", tables, std::filesystem::copy_options::overwrite_existing);
        ServeWithPatience(1);
        Game::serverRules = folder + "server.json";
        Game::serverTables = tables;
        constexpr int quick = 3;
        matchFrameMs = quick;
    }
    ~MatchLobby() override {
        Game::serverRules = usualRules;
        Game::serverTables = usualTables;
    }
    // Seconds on the server's own clock, until a computer takes the place of an opponent.
    void ServeWithPatience(int seconds) const {
        engine::Json rules = engine::Json::parse(std::ifstream("content/server.json"));
        rules["matches"]["patienceSeconds"] = seconds;
        // Upgraded cards, as most players have them.
        for (engine::Json& level : rules["newPlayer"]["cards"]) level = 3;
        std::ofstream(folder + "server.json") << rules;
    }

    const std::string folder = "journey-saves/quick-matches/", tables = folder + "config.json";
    const std::string usualRules = Game::serverRules, usualTables = Game::serverTables;
};

// Of somebody who has been through the first chapter.
void TapMatches(Game& game) {
    duskvale::ChapterData::Instance->GetUserChapter(1)->unlockMode = duskvale::LevelDifficultyMode::Nightmare;
    game.Tap("对战");
}

void EnterMatches(Game& game, std::int64_t missingLessons = 0) {
    Arrive(game, missingLessons);
    TapMatches(game);
    game.WaitFor("PvpWindow");
    game.WaitUntil(PvpManagement::IsConnected, "the connection");
    game.Wait(1.5);
}

void GiveUp(Game& game) {
    game.Tap("backBtn");
    game.WaitFor("确定");
    game.Wait(0.5);
    game.Tap("确定");
    game.WaitFor("resultLose");
    EXPECT_TRUE(game.Shows("你认输了"));
    game.Wait(3);
}

void ChooseRole(Game& game) {
    game.Tap("btnRoleSelect");
    game.WaitFor("出战");
    game.Wait(1.5);
    game.Picture("match-role");
    game.Tap("出战");
    game.WaitFor("PvpWindow");
    game.Wait(1.5);
}

void StartMatch(Game& game) {
    EnterMatches(game);
    ChooseRole(game);
    game.Tap("开始匹配");
    game.WaitFor("handCardPanel", 60);
}

}  // namespace

TEST_F(MatchLobby, ChoosesSearchesAndCancels) {
    ServeWithPatience(600);
    Game game;
    EnterMatches(game);
    game.Picture("match-lobby-new");
    game.Tap("开始匹配");
    game.WaitFor("请选择出战角色");
    game.Wait(1);
    PvpManagement::UpdateRoleId(5);
    game.Tap("开始匹配");
    game.WaitFor("角色尚未解锁，请重新选择角色");
    game.WaitUntilGone("matchingPanel");
    ChooseRole(game);
    game.Picture("match-lobby");
    EXPECT_TRUE(game.Shows("levelFlameBox"));
    game.Tap("btnTest");
    EXPECT_FALSE(game.Shows("levelFlameBox")) << "the flames are put out";
    game.Picture("match-lobby-dark");
    game.Tap("btnCardGroup");
    game.WaitFor("CardGroupWindow");
    game.Wait(1.5);
    game.Tap("btn");
    game.WaitFor("PvpWindow");
    game.Wait(1.5);
    game.Tap("开始匹配");
    game.Wait(2.5);
    EXPECT_NE(game.Read("matchingText").find("匹配中(3)"), std::string::npos);
    EXPECT_FALSE(game.Shows("levelFlameBox"));
    game.Picture("match-search");
    game.Tap("取消匹配");
    game.WaitUntilGone("matchingPanel");
    EXPECT_FALSE(PvpManagement::IsMatching());
    game.Wait(1.5);
    game.Tap("btnTest");
    EXPECT_TRUE(game.Shows("levelFlameBox"));
    game.Tap("btnExplanation");
    game.WaitFor("SoulHelpPanel");
    game.Wait(1);
    game.Picture("match-rules");
    game.Tap("closeBtn");
    game.WaitUntilGone("SoulHelpPanel");
    game.Tap("btnRank");
    game.WaitFor("RankPanel");
    game.Wait(1.5);
    game.WaitFor("榜上还没有人，来做第一个吧");
    game.Picture("match-rank");
    game.Tap("closeBtn");
    game.WaitUntilGone("RankPanel");

    game.StopServer();
    game.WaitUntil(PvpManagement::IsConnecting, "the loss of the link");
    game.Tap("开始匹配");
    game.Wait(2.5);
    EXPECT_NE(game.Read("matchingText").find("连接中(3)"), std::string::npos);
    game.Picture("match-search-without-link");
    game.WaitFor("连不上对战服务器，请稍后再试", PvpManagement::matchTimeout);
    game.WaitUntilGone("matchingPanel");
    game.Tap("btnBack");
    game.WaitFor("lobby");
}

TEST_F(MatchLobby, LeadsIntoAMatchAndBack) {
    Game game;
    EnterMatches(game);
    ChooseRole(game);
    game.Tap("开始匹配");
    game.WaitFor("matchSuccessPanel", 50);
    game.Wait(1.2);
    game.Picture("match-versus");
    EXPECT_NE(game.Read("roleCardOpponent").find("电脑"), std::string::npos);
    game.WaitFor("handCardPanel");
    game.Wait(2);
    game.Picture("match-run");
    GiveUp(game);
    game.Picture("match-lost");
    game.TapAt({0, 0});
    game.WaitFor("开始匹配");
    game.Wait(1.5);
    game.Tap("btnReport");
    game.WaitFor("PvpReportWindow");
    game.Wait(1);
    game.Tap("nameOpponent");
    game.Wait(1);
    game.Picture("match-reports");
    EXPECT_TRUE(game.Shows("popularCardBoxMe")) << "the cards that were played with";
    game.Tap("btnClose");
    game.WaitUntilGone("PvpReportWindow");
    game.Tap("btnLevelInfo");
    game.WaitFor("PvpLevelInfoWindow");
    game.Wait(1);
    game.Picture("match-tier");
    game.Tap("btnClose");
    game.WaitUntilGone("PvpLevelInfoWindow");
    game.Tap("btnBack");
    game.WaitFor("lobby");
    EXPECT_FALSE(duskvale::BaseMapData::InMatch()) << "cards would be described as in a match";
}

TEST_F(MatchLobby, PlaysAPastMatchBack) {
    Game game;
    StartMatch(game);
    RunPlayer player(game);
    constexpr int turns = 4;
    for (int i = 0; i < turns; ++i) ASSERT_TRUE(player.Turn());
    ASSERT_TRUE(player.WaitForTurn());
    const int actions = duskvale::PvpMapData::Instance()->lastAction;
    const std::string end = duskvale::MatchDigest();
    EXPECT_GE(actions, turns);
    GiveUp(game);
    game.TapAt({0, 0});
    game.WaitFor("开始匹配");
    game.Wait(1.5);
    const int exp = PvpManagement::CurrData()->exp;

    const auto playBack = [&game] {
        game.Tap("btnReport");
        game.WaitFor("PvpReportWindow");
        game.Wait(1);
        game.Tap("nameOpponent");
        game.Wait(1);
        game.Picture("match-reports-playback");
        game.Tap("回放");
        game.WaitFor("handCardPanel");
        game.Wait(1.5);
    };
    playBack();
    EXPECT_FALSE(game.Shows("PvpReportWindow"));
    game.Picture("match-playback");
    player.Drag(duskvale::MoveDir::Right);
    game.WaitFor("正在回放");
    game.Picture("match-playback-hint");
    const engine::Object& banner = *game.Find("turnIcon").FindPath("image");
    bool isCalled = false;  // to act
    game.WaitUntil(
        [&] {
            isCalled = isCalled || banner.activeInScene();
            return duskvale::PvpMapData::Instance()->lastAction == actions && !duskvale::Board().MoviePlaying() &&
                   duskvale::Board().IsUpToDate() && duskvale::BaseMapData::Instance->IsSettled();
        },
        "the last action", 90);
    EXPECT_FALSE(isCalled);
    EXPECT_EQ(duskvale::MatchDigest(), end);
    game.Picture("match-playback-end");
    game.WaitFor("回放结束");
    game.WaitFor("开始匹配");
    game.Wait(1.5);
    EXPECT_FALSE(game.Shows("PvpResultWindow"));

    // It may be left at any time.
    playBack();
    game.Tap("backBtn");
    game.WaitFor("开始匹配");
    game.Wait(1.5);
    EXPECT_EQ(PvpManagement::CurrData()->exp, exp);
    game.Picture("match-playback-left");

    game.StopServer();
    engine::Json changed = engine::Json::parse(std::ifstream(tables));
    changed["card"][0]["val"] = 99;
    std::ofstream(tables) << changed;
    game.StartServer();
    game.Tap("btnReport");
    game.WaitFor("PvpReportWindow");
    game.Wait(1);
    game.Tap("nameOpponent");
    game.Wait(1);
    game.Tap("回放");
    game.WaitFor("这场对战来自旧版本，已无法回放");
    game.Picture("match-playback-old");

    game.Tap("btnClose");
    game.WaitUntilGone("PvpReportWindow");
    game.WaitUntil(PvpManagement::IsConnected, "the new server", 60);
    game.Tap("开始匹配");
    game.WaitFor("游戏内容已更新，请重新打开游戏");
    game.Picture("match-old-tables");
    game.WaitUntilGone("matchingPanel");
}

TEST_F(MatchLobby, LeavesAMatchThatAnotherDeviceTakesOver) {
    Game game;
    StartMatch(game);
    game.Wait(2);
    LoginElsewhere(game);
    // The other device's connection takes the place of this one.
    const auto lost = duskvale::SocketClient::Instance->OnClose;
    duskvale::SocketClient::Instance->Close();
    lost();
    game.WaitFor("连接失败：账号已在其他地方登录");
    game.Picture("match-taken-over");
    game.WaitFor("开始游戏");
    game.Wait(1);
    game.Picture("match-taken-over-title");
    EXPECT_FALSE(duskvale::BaseMapData::InMatch());
}

TEST_F(MatchLobby, IsBackWhenTheServerHasStartedAgainDuringAMatch) {
    Game game;
    StartMatch(game);
    game.Wait(2);
    game.StopServer();
    game.Wait(1);
    game.StartServer();
    game.WaitFor("服务器中断，本场不计胜负", 60);
    game.Picture("match-server-again");
    game.WaitFor("开始匹配");
    game.Wait(1.5);
    EXPECT_EQ(PvpManagement::CurrData()->exp, 0) << "nothing is counted";
    game.Tap("开始匹配");
    game.WaitFor("handCardPanel", 60);
}

// RETURNS=20 closes the program so often.
TEST_F(MatchLobby, GoesOnWhereItStandsInANewlyStartedProgram) {
    const char* wanted = std::getenv("RETURNS");
    const int returns = wanted ? std::atoi(wanted) : 1;
    Game game;
    StartMatch(game);
    RunPlayer player(game);
    for (int i = 0; i < 3; ++i) ASSERT_TRUE(player.Turn());
    for (int i = 0; i < returns; ++i) {
        ASSERT_TRUE(player.WaitForTurn());
        const int actions = duskvale::PvpMapData::Instance()->lastAction;
        const std::string board = duskvale::MatchDigest();
        game.Restart();
        game.WaitFor("开始游戏");
        game.Tap("开始游戏");
        game.WaitFor("handCardPanel");
        ASSERT_TRUE(player.WaitForTurn());
        game.Wait(1.5);
        game.Picture("match-returned");
        ASSERT_EQ(duskvale::PvpMapData::Instance()->lastAction, actions) << "return " << i;
        ASSERT_EQ(duskvale::MatchDigest(), board) << "return " << i;
        ASSERT_TRUE(player.Turn());
    }
}

TEST_F(MatchLobby, TellsHowAMatchHasEndedWithoutItsPlayer) {
    const ChangedRules quickEnd([](engine::Json& rules) {
        rules["settings"]["pvpRounds"] = 1;
        rules["matches"]["turnSeconds"] = 5;
        rules["matches"]["openingSeconds"] = 0;
    });
    Game game;
    StartMatch(game);
    std::ifstream log(duskvale::Global::savePath + "server.log");
    game.Restart([&log] {
        // On the server's own clock.
        std::string line;
        for (int ms = 0; ms < 60000 && line.find("won a match") == std::string::npos; ++ms) {
            if (std::getline(log, line)) continue;
            log.clear();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    });
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("PvpWindow");
    const auto isTold = [&game] {
        return game.Shows("上一场对战的结果：失败") || game.Shows("上一场对战的结果：胜利");
    };
    game.WaitUntil(isTold, "how it has ended");
    game.Wait(0.5);
    game.Picture("match-ended-meanwhile");
    game.Wait(1.5);
    EXPECT_FALSE(PvpManagement::IsMatching());
    game.Tap("btnBack");
    game.WaitFor("lobby");

    game.Restart();
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
}

TEST_F(MatchLobby, ShowsWhatAResultHasChanged) {
    Game game;
    EnterMatches(game);
    UserPvpInfo standing;
    standing.tier = 2;
    standing.star = 5;
    standing.allRank = 12;
    standing.upgradeExp = 300;
    PvpManagement::OnConnected(standing);
    standing.star = 6;
    standing.allRank = 9;
    standing.exp = 50;
    standing.winStreak = 2;
    PvpManagement::OnConnected(standing);
    duskvale::PvpResultWindow::Show(true);
    game.Wait(2.5);
    game.Picture("match-won");
    for (const char* shown : {"+1", "+50", "2 连胜", "二段"}) EXPECT_TRUE(game.Shows(shown)) << shown;
    EXPECT_TRUE(game.Shows("rise")) << "the place has changed";
}

TEST_F(MatchLobby, TeachesNewcomersItsTurns) {
    Game game;
    constexpr std::int64_t ofMatches = 1 << 18;
    EnterMatches(game, ofMatches);
    int page = 0;
    for (const char* text :
         {"你和对手轮流行动，生命先归零的人输。", "时间用完，回合就没了，还会受伤。",
          "轮到对手时，等一等，看他怎么走。", "先选一个角色出战。", "再选一套卡组。", "准备好了就开始匹配！"}) {
        game.WaitFor(text);
        game.Wait(1);
        game.Picture("match-lesson" + std::to_string(++page));
        game.TapAt({0, -560});
    }
    game.WaitUntilGone("GuidePanel");
    EXPECT_FALSE(game.Shows("PvpGuideWindow"));
}
