#include <gtest/gtest.h>
#include <signal.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>

#include "engine/net/Http.h"
#include "game/framework/base/Global.h"
#include "game/framework/window/UIM.h"
#include "game/protocol/HttpEventConfig.h"
#include "game/ui/collection/SoulPanel.h"
#include "game/ui/mail/MailPanel.h"
#include "game/ui/rank/RankManager.h"
#include "tests/journeys/Arrive.h"

// What the game needs to start and does not get. It has its own server here, as a player's has.

namespace fs = std::filesystem;
using duskvale::Global;

namespace {

void Write(const std::string& file, const std::string& text) {
    std::ofstream(Global::savePath + file, std::ios::trunc) << text;
}

void KillServer() {
    std::ifstream children("/proc/thread-self/children");
    pid_t server = 0;
    ASSERT_TRUE(children >> server);
    kill(server, SIGKILL);
}

// The player who was there before, or a newcomer.
std::string NameInTheLobby(Game& game) {
    game.WaitFor("开始游戏", 30);
    game.Wait(3);
    if (game.Shows("确定")) game.Tap("确定");
    game.Wait(0.5);
    game.Tap("开始游戏");
    game.WaitUntil([&] { return game.Shows("lobby") || game.Shows("storyStart"); }, "the lobby or the story");
    return game.Shows("lobby") ? game.Read("playerName") : "";
}

}  // namespace

TEST(Trouble, EndsInOneMessageThatTriesAgain) {
    Game game;
    Arrive(game);
    const std::string name = game.Read("playerName");
    game.ServeItself();
    game.Expect("cannot create director");

    // A folder that cannot be had.
    game.Restart([] {
        fs::remove_all(Global::savePath + "cache");
        Write("cache", "a file");
    });
    game.WaitFor("重试");
    game.Picture("trouble-folder");
    game.Tap("重试");
    game.WaitFor("重试");
    game.Wait(0.5);
    fs::remove(Global::savePath + "cache");
    game.Tap("重试");
    EXPECT_EQ(NameInTheLobby(game), name);
}

TEST(Trouble, FillsWindowsOnceTheServerIsBack) {
    using namespace duskvale;
    const struct {
        const HttpEventConfig& asked;
        std::function<void()> open;
        const char *window, *content;
    } windows[] = {
        {Requests::GetMailList::at, [] { UIM::Open<MailPanel>(); }, "MailPanel", "守夜人的来信"},
        {Requests::SycSoulReward::at, [] { UIM::Open<SoulPanel>(); }, "SoulPanel", "+1/每小时"},
        {Requests::GetRankData::at, [] { RankManager::OpenLevelRankPanel(1, 1); }, "RankPanel", "电脑"},
    };
    Game game;
    game.Expect("发送出现异常");
    bool isBack = false;
    Game::onAnswer = [&](const std::string& url, engine::HttpResponse& response) {
        const bool isLost =
            std::ranges::any_of(windows, [&url](const auto& window) { return url.ends_with(window.asked.path); });
        if (isLost && !isBack) response = {};
    };
    Arrive(game);
    SendEventLogic::Ask(Requests::SoulCollect{1});
    for (const auto& window : windows) {
        isBack = false;
        window.open();
        game.WaitFor(window.window);
        game.Wait(3);
        game.Picture(std::string("trouble-") + window.window);
        EXPECT_FALSE(game.Shows(window.content)) << window.window;
        EXPECT_FALSE(game.Shows("信箱空空，只有风来过")) << "nobody knows yet";
        isBack = true;
        game.WaitFor(window.content, 60);
        game.Back();
        game.WaitUntilGone(window.window);
    }
    Game::onAnswer = nullptr;
}

TEST(Trouble, LosesNoProgressWithADamagedFile) {
    Game game;
    Arrive(game);
    const std::string name = game.Read("playerName");
    game.ServeItself();
    game.Restart([] {
        Write("account.json", "");
        fs::remove(Global::savePath + "server.log");
        fs::create_directory(Global::savePath + "server.log");
    });
    EXPECT_EQ(NameInTheLobby(game), name);
    game.Restart([] { Write("players.db", "damaged"); });
    game.WaitFor("确定", 30);
    game.Wait(0.5);
    game.Picture("trouble-restored");
    EXPECT_EQ(NameInTheLobby(game), name);

    KillServer();
    game.Expect("发送出现异常");
    game.Wait(5);
    game.Tap("商城");
    game.WaitFor("新手礼包", 30);
}

TEST(Trouble, ASecondLoginMayCrossWhatTheFirstStillAsksFor) {
    Game game;
    Arrive(game);
    const std::string name = game.Read("playerName");
    game.Restart();
    game.WaitFor("开始游戏");
    game.Expect("发送出现异常");
    bool isLost = false;
    Game::onAnswer = [&](const std::string& url, engine::HttpResponse& answer) {
        if (isLost || url.find("syncData") == std::string::npos) return;
        answer = {};
        isLost = true;
    };
    game.Tap("开始游戏");
    game.WaitUntil([&] { return isLost; }, "the player's data");
    Game::lateness = [](const std::string& url) { return url.ends_with("loginZone") ? 2500 : 0; };
    game.Wait(0.5);
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    game.Wait(3);
    Game::onAnswer = nullptr;
    Game::lateness = nullptr;
    EXPECT_EQ(game.Read("playerName"), name);
    game.Tap("商城");
    game.WaitFor("新手礼包");
}

TEST(Trouble, ALostAccountLeavesAWayOn) {
    Game game;
    game.Expect("the account's files are damaged");
    game.WaitFor("开始游戏");
    game.Restart([] {
        for (const char* file : {"account.json", "account.bak"}) Write(file, "");
    });
    game.WaitFor("重试", 30);
    game.Picture("trouble-account");
    game.Tap("重试");
    EXPECT_EQ(NameInTheLobby(game), "");
}
