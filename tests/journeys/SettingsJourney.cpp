#include <gtest/gtest.h>

#include <fstream>
#include <regex>
#include <sstream>

#include "engine/Engine.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "engine/scene/Object.h"
#include "game/data/stores/UserGoodsData.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/framework/widget/UIButton.h"
#include "game/framework/window/UIM.h"
#include "game/net/NetEventManager.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/protocol/records/DuskvaleGameConfig.h"
#include "game/ui/settings/AvatarSelectPanel.h"
#include "tests/journeys/Arrive.h"

using duskvale::GlobalData;

namespace {

void OpenSettings(Game& game) {
    game.Tap("settingBtn");
    game.WaitFor("UserSettingPanel");
    game.Wait(0.6);
}

// The server tells it in its log alone.
std::string LastPhoneCode() {
    std::ifstream log(duskvale::Global::savePath + "server.log");
    std::stringstream text;
    text << log.rdbuf();
    const std::string all = text.str();
    std::string code;
    const std::regex line("code for the phone ending in \\d{4}: (\\d{6})");
    for (std::sregex_iterator found(all.begin(), all.end(), line), end; found != end; ++found) code = (*found)[1];
    return code;
}

void TypePhone(Game& game, const std::string& phone) {
    game.Tap("phone");
    game.Type(phone);
    // The window still counts from the code of an earlier game.
    game.WaitUntil([&] { return game.Read("codeBtnText") == "发送验证码"; }, "the pause after a code", 70);
    const std::string before = LastPhoneCode();
    game.Tap("codeBtn");
    game.WaitUntil([&] { return LastPhoneCode() != before; }, "the code to be sent");
    game.Tap("code");
    game.Type(LastPhoneCode());
    game.Tap("toggle");
}

void BindPhone(Game& game, const std::string& phone) {
    game.Tap("绑定手机");
    game.WaitFor("PhoneNoBindPanel");
    game.Wait(0.6);
    TypePhone(game, phone);
    game.Wait(0.3);
    game.Picture("settings-bind");
    game.WaitUntilGone("Tips");
    game.Tap("loginBtn");
    game.WaitFor("手机绑定成功");
    EXPECT_TRUE(game.Shows("已绑定"));
    game.TapAt({0, 600});
}

// Somebody binds it on another device.
void BindPhoneElsewhere(const Game& game, const std::string& phone) {
    const auto client = engine::MakeHttpClient();
    std::string token;
    const auto ask = [&](const duskvale::HttpEventConfig& at, const std::string& query, const engine::Json& body) {
        std::optional<engine::HttpResponse> heard;
        client->Send({.method = body.is_null() ? "GET" : "POST",
                      .url = game.ServerAddress() + at.path + query,
                      .headers = {{"clientToken", token}},
                      .body = body.is_null() ? "" : body.dump()},
                     [&heard](const engine::HttpResponse& answer) { heard = answer; });
        while (!heard) client->Poll();
        return engine::Json::parse(heard->body)[0];
    };
    duskvale::LoginVo login = duskvale::SendEventLogic::DeviceLogin();
    login.channelUserId = login.sId = login.deviceId = "another";
    const engine::Json entered = ask(duskvale::Requests::Login::at, "", engine::ToJson(login));
    token = duskvale::Tools::DecodeStringDataJson(entered["data"].get<std::string>())["token"];
    ask(duskvale::Requests::BindCode::at, "?phoneNo=" + phone, nullptr);
    const engine::Json bound = ask(duskvale::Requests::BindPhoneNo::at, "",
                                   engine::ToJson(duskvale::Requests::BindPhoneNo{phone, LastPhoneCode()}));
    EXPECT_EQ(bound["code"], 0) << bound;
}

void LogOut(Game& game) {
    OpenSettings(game);
    game.Tap("退出登录");
    game.WaitFor("开始游戏");
    game.Wait(1.5);
}

}  // namespace

TEST(Settings, KeepTheSwitches) {
    Game game;
    Arrive(game);
    OpenSettings(game);
    game.Picture("settings");
    const GlobalData& device = *GlobalData::Instance;
    ASSERT_TRUE(device.music && device.sound);
    const bool hadLight = device.lightState == 1;
    for (const char* label : {"音乐", "音效", "光效"}) game.TapAt(game.Find(label).ToWorld({0, -56}));
    game.Wait(0.5);
    game.Picture("settings-off");
    EXPECT_FALSE(device.music || device.sound);
    EXPECT_EQ(device.lightState, hadLight ? 2 : 1);
    EXPECT_NE(duskvale::GlobalVolumeManager::Instance->post().bloom, hadLight);
    game.Restart();
    game.WaitFor("开始游戏");
    EXPECT_FALSE(GlobalData::Instance->music || GlobalData::Instance->sound);
    EXPECT_EQ(GlobalData::Instance->lightState, hadLight ? 2 : 1);
}

TEST(Settings, ShowTheLegalTextsAndTheContact) {
    Game game;
    Arrive(game);
    duskvale::DuskvaleGameConfig::Now->qq = "123";
    OpenSettings(game);
    game.Tap("复制");
    EXPECT_EQ(game.engine().clipboard(), "123");
    game.Wait(0.3);
    game.Picture("settings-contact");
    game.WaitUntilGone("Tips");
    game.Tap("btnPrivacyPolicy");
    game.WaitFor("Yinsi");
    game.Wait(0.5);
    game.Picture("settings-legal");
    EXPECT_NE(game.Read("contentRect").find("我们保存什么"), std::string::npos);
    game.Tap("ageRestriction");
    EXPECT_EQ(game.Read("contentRect").find("我们保存什么"), std::string::npos);
}

TEST(Settings, BindAPhoneThatLeadsBackToTheAccount) {
    Game game;
    Arrive(game);
    OpenSettings(game);
    const std::string name = game.Read("nameText");
    BindPhone(game, "13812345678");
    game.WaitFor("138****5678");
    game.Wait(0.5);
    game.Picture("settings-bound");
    game.Tap("closeBtn");
    game.WaitUntilGone("UserSettingPanel");
    LogOut(game);

    // Somebody else on the same device sees nothing of him.
    game.Tap("btnAccountLogin");
    game.Wait(0.5);
    game.Tap("手机登录");
    game.Wait(0.6);
    TypePhone(game, "13987654321");
    game.Tap("登录");
    BeginStory(game);
    OpenSettings(game);
    game.WaitFor("139****4321");
    game.Tap("closeBtn");
    game.WaitUntilGone("UserSettingPanel");
    // Nothing leads him into the device's own account unasked, neither a login that has run out nor a new start.
    duskvale::NetEventManager::LoginToken = "old";
    duskvale::SendEventLogic::Ask(duskvale::Requests::GetHunHuo{});
    game.WaitFor("开始游戏");
    game.Wait(1.5);
    game.Restart();
    game.WaitFor("开始游戏");
    const std::string question = "上次用的是手机账号。\n要改用本机账号吗？\n继续原来的进度，请点“手机”。";
    for (const char* answer : {"取消", "确定"}) {
        game.Tap("开始游戏");
        game.WaitFor(question);
        game.Wait(0.5);
        game.Picture("settings-other-account");
        game.Tap(answer);
        game.Wait(0.5);
    }
    game.WaitFor("lobby");
    EXPECT_EQ(game.Read("playerName"), name);

    // His phone leads to the same account.
    LogOut(game);
    duskvale::SendEventLogic::LoginCode("13812345678");
    game.Wait(1);
    duskvale::SendEventLogic::AccountLogin("13812345678", LastPhoneCode());
    game.WaitFor("lobby");
    LogOut(game);
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    EXPECT_EQ(game.Read("playerName"), name);
}

// Who binds his phone on his new device, where he should have logged in by it, can still bind it on the old one.
TEST(Settings, ShowThatThePhoneIsBoundElsewhere) {
    Game game;
    game.WaitFor("开始游戏");
    game.Tap("开始游戏");
    ChooseName(game);
    game.WaitFor("跳过");
    game.Wait(1);
    SkipLesson(game);
    OpenSettings(game);
    BindPhone(game, "13812345678");
    game.WaitFor("138****5678");
    BindPhoneElsewhere(game, "13812345678");
    duskvale::SendEventLogic::Ask(duskvale::Requests::GetHunHuo{});
    game.WaitUntilGone("138****5678");
    game.WaitFor("绑定手机");
    game.Wait(0.5);
    game.Picture("settings-phone-gone");
}

// Impatient players tap twice, and the second tap meets what lies behind the window that the first one has closed.
TEST(Settings, HaveTheLogoutWhereNoOtherWindowHasAButton) {
    for (const auto& [width, height] : {std::pair{750, 1334}, {750, 1700}, {768, 1024}}) {
        Game game(width, height);
        Arrive(game);
        OpenSettings(game);
        const engine::Object& logout = game.Find("logoutBtn");
        const engine::Vec2 from = logout.ToWorld(logout.rect().Min()), to = logout.ToWorld(logout.rect().Max());
        for (const auto& [opener, window] : {std::pair{"更换", "AvatarSelectPanel"},
                                             {"改名", "nameSelectPanel"},
                                             {"绑定手机", "PhoneNoBindPanel"},
                                             {"用户协议", "Yinsi"},
                                             {"注销账号", "Confirm"}}) {
            game.Tap(opener);
            game.WaitFor(window);
            game.Wait(0.7);
            const auto buttons = game.Find(window).GetAllBelow<duskvale::UIButton>(false);
            EXPECT_GT(buttons.size(), 1u);
            for (const duskvale::UIButton* button : buttons) {
                const engine::Object& object = button->object();
                if (object.name == "mask") continue;  // tried below, since the window covers a part of it
                const engine::Vec2 low = object.ToWorld(object.rect().Min()),
                                   high = object.ToWorld(object.rect().Max());
                EXPECT_TRUE(high.x <= from.x || low.x >= to.x || high.y <= from.y || low.y >= to.y)
                    << object.name << " of " << window << " on a screen of " << width << " x " << height;
            }
            for (const engine::Vec2 place : {from, to}) {
                game.TapAt(place);
                game.Wait(0.5);
                ASSERT_TRUE(game.Shows(window)) << "on a screen of " << width << " x " << height;
            }
            game.Back();
            game.WaitUntilGone(window);
        }
    }
}

TEST(Settings, LogOutWithoutLosingAnything) {
    Game game;
    Arrive(game);
    OpenSettings(game);
    const std::string name = game.Read("nameText");
    game.Tap("注销账号");
    game.Wait(0.5);
    game.Picture("settings-delete");
    game.Tap("取消");
    game.Wait(0.5);
    game.Tap("closeBtn");
    game.WaitUntilGone("UserSettingPanel");
    LogOut(game);
    game.Picture("settings-title");
    game.Tap("开始游戏");
    game.WaitFor("lobby");
    EXPECT_EQ(game.Read("playerName"), name);
}

TEST(Settings, WearWhatTheServerGave) {
    Game game;
    Arrive(game);
    // A reward of the collection.
    auto& goods = duskvale::UserGoodsData::Instance->allGoods;
    goods.insert_or_assign(202, 1);
    for (const int prize : {224, 225, 226, 227, 234, 235, 236, 237}) goods.insert_or_assign(prize, 1);
    OpenSettings(game);
    game.Tap("更换");
    game.WaitFor("AvatarSelectPanel");
    game.Wait(0.7);
    game.Picture("settings-avatars");
    const auto cells =
        duskvale::UIM::Get<duskvale::AvatarSelectPanel>()->object().GetAllBelow<duskvale::PlayerResSelectCell>();
    game.TapAt(cells[2]->object().ToWorld({0, 0}));
    game.Wait(0.3);
    EXPECT_EQ(duskvale::PlayerAvatarManagement::Selected(duskvale::AvatarSelectType::Avatar), 201) << "not owned";
    game.TapAt(cells[1]->object().ToWorld({0, 0}));
    game.Wait(0.3);
    game.Picture("settings-avatar-chosen");
    EXPECT_EQ(duskvale::PlayerAvatarManagement::Selected(duskvale::AvatarSelectType::Avatar), 202);
    game.Tap("borderTab");
    game.Wait(0.5);
    game.Picture("settings-borders");
    game.Tap("roleBorderTab");
    game.Wait(0.5);
    game.Picture("settings-frames");
    game.Tap("确定");
    game.WaitFor("尚未拥有该装扮");  // the server knows better
    EXPECT_EQ(duskvale::UserInfoData::Instance->avatar, 201);
}

TEST(Settings, RenameThePlayer) {
    Game game(768, 1024);
    Arrive(game);
    OpenSettings(game);
    game.Picture("settings-tablet");
    game.Tap("改名");
    game.WaitFor("nameSelectPanel");
    game.Wait(0.6);
    for (const char* choice : {"item2", "item7"}) {
        game.Tap(choice == std::string("item2") ? "prefix" : "suffix");
        game.Tap(choice);
        game.Wait(0.5);
    }
    game.Picture("settings-rename");
    const std::string name = game.Read("prefix") + game.Read("suffix");
    game.Tap("就叫这个");
    game.WaitUntilGone("nameSelectPanel");
    EXPECT_EQ(game.Read("nameText"), name);
    EXPECT_EQ(game.Read("playerName"), name);
}
