/*
 * Plays through the ways to log in, by touching the real windows of a running game and waiting for
 * the texts they show. The phone login and the real name form are tried with missing and wrong
 * input, then an existing player comes back through the real name form. Fixed waits let windows
 * finish moving before the next tap, and waiting for the tips to go keeps an old message from
 * being in the way. Some steps also take a picture.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/window/UIM.h"
#include "game/net/LoginFlow.h"
#include "game/ui/title/AccountWindows.h"
#include "tests/journeys/Arrive.h"

using duskvale::UIM;

// The refusals come in a fixed order: consent, phone number, its form, then the code. Each step
// repairs just one of them, so the next message shows up.
TEST(Account, LogsInByPhoneOnlyWithConsent) {
    Game game;
    game.WaitFor("开始游戏");
    UIM::Open<duskvale::StartPanel>();
    game.Wait(0.3);
    game.Picture("account-start");
    game.Tap("手机登录");
    game.Wait(0.6);
    game.Tap("登录");
    game.WaitFor("请同意隐私协议");
    game.WaitUntilGone("Tips");
    game.Tap("toggle");
    game.Tap("登录");
    game.WaitFor("请输入手机号");
    game.Tap("phone");
    // Eleven digits like the number below, from which it differs only near the front, so it is not
    // refused for its length.
    game.Type("17112345678");
    game.Tap("codeBtn");
    game.WaitFor("请输入正确的手机号");
    game.Tap("phone");
    game.Type("13812345678");
    game.Wait(0.3);
    game.Picture("account-phone");
    game.WaitUntilGone("Tips");
    game.Tap("登录");
    game.WaitFor("请输入验证码");
}

TEST(Account, AsksForTheRealName) {
    Game game;
    game.WaitFor("开始游戏");
    UIM::Open<duskvale::StartPanel>();
    game.Wait(0.3);
    game.Tap("startGame");
    game.Wait(0.6);
    game.Picture("account-notice");
    game.Tap("前往认证");
    game.Wait(0.6);
    game.Tap("登录");
    game.WaitFor("请同意隐私协议");
    game.Tap("《隐私政策》");
    game.WaitFor("closeBtn");
    game.Wait(0.5);
    game.Tap("closeBtn");
    game.WaitUntilGone("SoulHelpPanel");
    game.Tap("nameInput");
    game.Type("王小明");
    game.Wait(0.3);
    game.Picture("account-name");
    EXPECT_TRUE(game.Shows("mark"));  // who has read the policy agrees

    std::string opened;
    // Stands in for the system browser and reports success, so the policy must not open in the
    // game a second time.
    game.engine().browser = [&](const std::string& url) { return !(opened = url).empty(); };
    game.Tap("《隐私政策》");
    game.Wait(0.5);
    EXPECT_FALSE(game.Shows("SoulHelpPanel"));
    const std::string server = game.ServerAddress();
    // The page lies beside "client/": the address is cut there and the page's name added.
    EXPECT_EQ(opened, server.substr(0, server.find("client/")) + "privacyPolicy");
}

TEST(Account, GoesBackToTheTitleAfterAWrongCode) {
    Game game;
    game.WaitFor("开始游戏");
    game.Tap("btnAccountLogin");
    game.Wait(0.5);
    game.Tap("手机登录");
    game.Wait(0.6);
    game.Tap("phone");
    game.Type("13812345678");
    game.Tap("code");
    game.Type("1234");
    game.Tap("toggle");
    game.Tap("登录");
    game.WaitFor("验证码错误或已失效");
    game.WaitUntilGone("Tips");
    // A tap beside the window closes it.
    game.TapAt({0, 600});
    game.WaitUntilGone("TavikLogin");
    // Goes back twice, opening the account window again in between, to show that the way back
    // works more than once.
    for (int i = 0; i < 2; ++i) {
        game.Tap("backBtn");
        game.Wait(0.5);
        if (i == 0) game.Tap("btnAccountLogin");
        game.Wait(0.5);
    }
    game.Tap("btnStart");
    game.WaitFor("storyStart");
}

TEST(Account, PlaysOnWithTheRealName) {
    Game game;
    Arrive(game);
    // Kept before the logout, since the later login must lead to the same player and not to a new
    // one.
    const auto player = duskvale::GlobalData::Instance->nowUserId;
    duskvale::LoginFlow::Logout();
    game.WaitFor("开始游戏");
    game.Wait(1.5);
    game.Tap("btnAccountLogin");
    game.Wait(0.5);
    game.Tap("startGame");
    game.Wait(0.6);
    game.Tap("前往认证");
    game.Wait(0.6);
    game.Tap("nameInput");
    game.Type("王小明");
    game.Tap("idInput");
    game.Type("11010119900101001X");
    game.Tap("toggle");
    game.Tap("登录");
    // The lobby comes at once, without the story that a new player sees.
    game.WaitFor("lobby");
    EXPECT_EQ(duskvale::GlobalData::Instance->nowUserId, player);
}
