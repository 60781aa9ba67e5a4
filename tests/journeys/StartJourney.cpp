#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <utility>
#include <vector>

#include "engine/Engine.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/scene/Object.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIWait.h"
#include "game/net/LoginFlow.h"
#include "game/net/NetEventManager.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/ui/start/GameMain.h"
#include "tests/journeys/Arrive.h"

TEST(Start, LeadsFromNothingToTheLobby) {
    Game game;
    game.WaitFor("processGroup");
    game.Wait(0.1);
    game.Picture("start-loading");
    game.WaitFor("开始游戏");
    game.Wait(1);
    game.Picture("start-title");
    game.Tap("用户协议");
    game.WaitFor("closeBtn");
    game.Wait(1);
    game.Picture("start-agreement");
    game.Tap("closeBtn");
    game.Wait(1);
    game.Tap("换区");
    game.WaitFor("closeBtn");
    game.Wait(0.5);
    game.Picture("start-zones");
    game.Tap("closeBtn");
    game.Wait(1);
    game.Tap("开始游戏");
    game.WaitFor("storyStart");
    game.Wait(3);
    game.Picture("start-story");
    for (int i = 0; i < 8 && !game.Shows("nameSelectPanel"); ++i) {
        game.TapAt({0, 0});
        game.Wait(0.5);
    }
    game.WaitFor("nameSelectPanel");
    game.Wait(1);
    game.Tap("item1");
    game.Tap("item5");
    game.Wait(0.5);
    game.Picture("start-name");
    game.Tap("就叫这个");
    game.WaitFor("跳过");
    game.Wait(1);
    SkipLesson(game);
    game.Wait(1.5);
    game.Picture("start-lobby");
    game.Back();
    game.Wait(1);
    game.Picture("start-dialog");
}

TEST(Start, HasMonstersMoveBesideTheButtons) {
    for (const int height : {800, 1067, 1400}) {
        Game game(600, height);
        game.WaitFor("开始游戏");
        game.Wait(0.5);
        game.Picture("start-monsters-" + std::to_string(height));
        std::vector<engine::Object*> buttons;
        game.Find("IndexPanel").Walk(
            [&buttons](engine::Object& object) {
                if (object.Get<duskvale::UIButton>()) buttons.push_back(&object);
            },
            false);
        ASSERT_GT(buttons.size(), 5u);
        for (const char* name : {"boar", "slime", "snail", "insect"}) {
            const engine::Object& picture = *game.Find(name).FindDeep("pic");
            const auto corner = [&picture] { return picture.ToWorld(picture.rect().Max()); };
            const engine::Vec2 before = corner();
            bool hasMoved = false;
            for (int moment = 0; moment < 40; ++moment) {
                game.Wait(0.1);
                hasMoved = hasMoved || (corner() - before).Length() > 1;
                const engine::Vec2 low = picture.ToWorld(picture.rect().Min()), high = corner();
                for (const engine::Object* button : buttons) {
                    const engine::Vec2 from = button->ToWorld(button->rect().Min());
                    const engine::Vec2 to = button->ToWorld(button->rect().Max());
                    ASSERT_TRUE(high.x < from.x || low.x > to.x || high.y < from.y || low.y > to.y)
                        << name << " covers " << button->name << " on a screen of 600 x " << height;
                }
            }
            EXPECT_TRUE(hasMoved) << name;
        }
    }
}

TEST(Start, FindsEverythingAsItWasLeft) {
    Game game;
    Arrive(game);
    const std::string name = game.Read("playerName"), profile = game.Read("lobby");
    for (int round = 0; round < 2; ++round) {
        game.Restart();
        game.WaitFor("开始游戏");
        game.Tap("开始游戏");
        game.WaitFor("lobby");
        EXPECT_FALSE(game.Shows("storyStart"));
        EXPECT_EQ(game.Read("playerName"), name);
        EXPECT_EQ(game.Read("lobby"), profile);
    }
}

TEST(Start, CountsStaminaOfAServerInAnotherZone) {
    Game game;
    const std::string here = std::getenv("TZ");  // "NOON5"
    game.StopServer();
    setenv("TZ", ("FAR" + std::to_string(std::stoi(here.substr(4)) + 9)).c_str(), 1);
    game.StartServer();
    setenv("TZ", here.c_str(), 1);
    Arrive(game);
    duskvale::SendEventLogic::Ask(duskvale::Requests::GameStart{{duskvale::GameMode::Level, 1, 1, 1, {}, 1}});
    game.WaitFor("handCardPanel");
    game.Wait(3);
    EXPECT_EQ(duskvale::HunHuoManager::count, duskvale::HunHuoManager::max - 5);
}

TEST(Start, RenewsALoginThatHasRunOut) {
    Game game;
    Arrive(game);
    const auto useOldLogin = [] {
        duskvale::NetEventManager::LoginToken = "old";
        duskvale::SendEventLogic::Ask(duskvale::Requests::GetHunHuo{});
    };
    useOldLogin();
    game.WaitUntil([] { return duskvale::NetEventManager::LoginToken.size() > 3; }, "a new login");
    game.Wait(1);
    EXPECT_TRUE(game.Shows("lobby"));
    useOldLogin();
    game.WaitFor("开始游戏");
    game.Wait(1);
    game.Tap("开始游戏");
    game.WaitFor("lobby");
}

TEST(Start, ReturnsToTheTitleForAnotherAccount) {
    Game game;
    game.WaitFor("开始游戏");
    game.Wait(0.5);
    game.Tap("账号");
    game.Wait(0.3);
    game.Picture("start-transition");
    game.WaitFor("已重新登录本机账号，换号请点“手机”");
    game.Wait(1);
    game.Picture("start-again");
    game.Tap("开始游戏");
    game.WaitFor("storyStart");

    duskvale::LoginFlow::Logout();
    game.WaitUntilGone("storyStart");
    game.Wait(2);
    duskvale::UIWait::Open(2, "正在登录...");
    game.Wait(0.7);
    game.Picture("start-busy");
    game.WaitUntilGone("UIWait");
    game.Tap("开始游戏");
    game.WaitFor("storyStart");
}

TEST(Start, AlsoLeadsInWithoutAPlatform) {
    Game game;
    game.WaitFor("开始游戏");
    game.Wait(0.5);
    duskvale::GameMain::Login();
    game.WaitFor("StartPanel");
    duskvale::GlobalData::Instance->nowUserId = 1;
    duskvale::GameMain::Login();
    game.WaitFor("storyStart");

    duskvale::GameMain::TimeOut();
    game.WaitFor("网络请求超时，请检查网络连接，是否继续等待？");
    game.Wait(0.5);
    game.Picture("start-timeout");
    bool hasEnded = false;
    engine::Engine::Get().onQuit = [&hasEnded] { hasEnded = true; };
    game.Tap("取消");
    game.WaitUntil([&hasEnded] { return hasEnded; }, "the end");
}

TEST(Start, WaitsForTheConfiguration) {
    Game game;
    game.StopServer();
    game.Restart();
    game.WaitFor("请检查网络链接，稍后重试", 60);
    game.Wait(1);
    game.Picture("start-offline");
    game.StartServer();
    game.Tap("重试");
    game.WaitFor("开始游戏", 30);
}

TEST(Start, NeedsNeitherNoticesNorLessons) {
    engine::Json tables = engine::Json::parse(std::ifstream("content/config.json"));
    tables["noticeCfg"] = engine::Json::object();
    tables["guide"] = engine::Json::array();
    const std::string usual = std::exchange(Game::serverTables, "journey-saves/bare.json");
    std::filesystem::create_directories("journey-saves");
    std::ofstream(Game::serverTables) << tables;
    Game game;
    Game::serverTables = usual;
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    ChooseName(game);
    game.WaitFor("lobby");
}

TEST(Start, LogsInWhenTheServerIsBack) {
    Game game;
    game.WaitFor("开始游戏");
    game.StopServer();
    game.Tap("开始游戏");
    game.Wait(1);
    game.Picture("start-login-failed");
    game.WaitUntilGone("UIWait");
    game.StartServer();
    game.Tap("开始游戏");
    game.WaitFor("storyStart");
}

TEST(Start, SyncsWhenTheServerIsBack) {
    Game game;
    game.WaitFor("开始游戏");
    bool isGone = false;
    // The first thing that the game does with its login is to ask for the player's data.
    Game::onAnswer = [&](const std::string& url, engine::HttpResponse&) {
        if (!isGone && url.ends_with(duskvale::Requests::Login::at.path)) {
            game.StopServer();
            isGone = true;
        }
    };
    game.Tap("开始游戏");
    game.Wait(5);
    Game::onAnswer = nullptr;
    ASSERT_TRUE(isGone);
    EXPECT_FALSE(game.Shows("storyStart"));
    game.Picture("start-sync-failed");
    game.StartServer();
    game.WaitFor("storyStart", 20);
}

TEST(Start, FailsWithAnErrorInTheLog) {
    Game game;
    EXPECT_NONFATAL_FAILURE(engine::Log::Error("a mistake"), "a mistake");
    game.Expect("mistake");
    engine::Log::Error("a mistake");
}
