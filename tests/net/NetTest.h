#pragma once
#include <gtest/gtest.h>

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/save/PlayerPrefsTools.h"
#include "game/framework/time/FM.h"
#include "game/net/GameServerManagement.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/Outbox.h"
#include "game/net/platform/Platform.h"
#include "game/net/platform/PlatformConfig.h"
#include "tests/net/FakeHttp.h"

namespace duskvale {

// Writes down what the link asks of the screens.
class NotingHost : public NetHost {
  public:
    void OpenWait(int, const std::string&) override { isWaitOpen = true; }
    void CloseWait() override { isWaitOpen = false; }
    void Tip(const std::string& text, int) override { tips.push_back(text); }
    void Ask(const std::string& text, bool, std::function<void(bool)> answered) override {
        question = text;
        answer = std::move(answered);
    }
    void StartFailed(const std::string&, std::function<void()> again) override {
        ++startsFailed;
        retry = std::move(again);
    }
    void ShowLogin(bool relogin) override {
        ++logins;
        if (relogin) ++relogins;
    }
    void BackToTitle() override {
        ++returns;
        NetHost::BackToTitle();
    }
    void LoginEnded(const std::string&, std::function<void()> leave) override {
        if (!isInRun) return leave();
        afterRun = std::move(leave);
    }
    void SyncPlayerDataOver() override { ++syncs; }
    bool IsTutorialRun() override { return isTutorial; }
    void GameStartFailed() override { ++failedStarts; }

    bool isWaitOpen = false;
    bool isTutorial = false;
    bool isInRun = false;
    std::function<void()> afterRun;
    std::vector<std::string> tips;
    std::string question;
    std::function<void(bool)> answer;
    int logins = 0;
    int relogins = 0;
    int startsFailed = 0;
    std::function<void()> retry;
    int returns = 0;
    int syncs = 0;
    int failedStarts = 0;
};

// A clean game with a save folder of its own.
class NetTest : public testing::Test {
  protected:
    NetTest() : folder((std::filesystem::temp_directory_path() / ("duskvale-" + NewGuid())).string() + "/") {
        std::filesystem::create_directories(folder);
        Global::savePath = folder;
        auto installed = std::make_unique<NotingHost>();
        host = installed.get();
        NetHost::Install(std::move(installed));
        engine::Log::SetReceiver(
            [this](engine::LogKind, const std::string& text, const std::string&) { log += text + "\n"; });
        PlayerPrefsTools::InitSaveNode<GlobalData>("global", 100, PlayerPrefsTools::OftenHandler::SaveInMemory, true);
    }
    ~NetTest() override {
        Session::EndGame();
        engine::Log::SetReceiver({});
        engine::Clock::Reset();
        std::filesystem::remove_all(folder);
    }

    // Moves a held clock on and lets a frame pass.
    static void Pass(int ms) {
        engine::Clock::Advance(ms);
        FM::Update();
    }

    std::string folder;
    FakeHttp http;
    NotingHost* host;
    std::string log;
};

}  // namespace duskvale
