#include "game/ui/start/Main.h"

#include <filesystem>
#include <string>
#include <vector>

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/draw/Image.h"
#include "engine/scene/Scene.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/assets/RM.h"
#include "game/framework/assets/ResLoadManager.h"
#include "game/framework/base/BaseLogger.h"
#include "game/framework/base/Global.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/framework/sound/SoundManager.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/window/ScreenLogger.h"
#include "game/framework/window/StartTrouble.h"
#include "game/framework/window/UIM.h"
#include "game/framework/window/UIWait.h"
#include "game/net/platform/Platform.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/rules/run/BaseMapData.h"
#include "game/ui/AllWindows.h"
#include "game/ui/start/GameMain.h"
#include "game/ui/title/IndexPanel.h"

namespace duskvale {

using engine::Object;

namespace {

// A bundle that is so small that the first frame can wait for it: the channel's settings and the console.
constexpr const char* bootBundle = "boot";
constexpr const char* loadingBundle = "progress";

}  // namespace

void Main::OnCreate() {
    main = this;
    Measure();
    RM::AddBundle(engine::Engine::Get().assets().LoadBundleNow(bootBundle));
    StartLogger();
    engine::Log::Info("文件存储地址:" + Global::savePath);
    // Before anything is loaded, so that a start without a network can ask the player to try again.
    UIM::MakeLayers(object());
    UIConfigs::InitUICfg();
    ConnectServices();
    StartTimes::Passed("root");
    std::vector<ResLoadManager::ResConfig> first = {{loadingBundle, {{loadingBundle}}}};
    if (!RM::GetBundle(bootBundle)) first.push_back({bootBundle});
    GameMain::LoadFiles(first, [] {
        StartTimes::Passed("loading screen");
        IndexPanel::ShowProgress();
        GameMain::InitRes();
    });
}

void Main::StartLogger() {
    const int channel = PlatformConfig::Load().ChannelId();
    const bool isTest = channel == PlatformConfig::Tavik || channel == PlatformConfig::WeChat ||
                        std::filesystem::exists(Global::savePath + "test.txt");
    auto* console = isTest ? RM::GetPrefab<ScreenLogger>("console") : nullptr;
    if (!console) {
        BaseLogger::Init(std::make_shared<FileLogger>(Global::savePath + "log.txt"));
        return;
    }
    console->object().SetParent(object());
    // The scene owns the console; the logger only borrows it.
    BaseLogger::Init(std::shared_ptr<ILogger>(std::shared_ptr<void>(), console));
    if (Object* rate = RM::GetPrefab("fps")) rate->SetParent(object());
}

void Main::ConnectServices() {
    object().Add<SoundManager>();
    SoundManager::isFastMode = [] { return BaseMapData::isFastMode; };
    object().Add<GlobalVolumeManager>();
    GlobalData::hooks.probeSpeed = [] { return static_cast<std::int64_t>(CPUTest::RunCPUBenchmark()); };
    GlobalData::hooks.switchBloom = [](bool on) {
        if (GlobalVolumeManager::Instance) GlobalVolumeManager::Instance->SetGlobalBloom(on);
    };
    GlobalData::hooks.resetVolumes = [] {
        if (!SoundManager::Instance) return;
        SoundManager::Instance->ResetBgVolume();
        SoundManager::Instance->ResetEffVolume();
    };
    GameConfig::FetchWith(http);
    GameConfig::outside.tables = GameConfig::Tables();
    GameConfig::outside.confirm = StartTrouble::Show;
}

void Main::Measure() {
    const engine::Engine& engine = engine::Engine::Get();
    Global::screenSize = engine.screen();
    Global::canvasSize = engine.canvas();
    Global::gameScale = Global::designSize.x / Global::screenSize.x;
    Global::screenScale = {Global::canvasSize.x / Global::screenSize.x, Global::canvasSize.y / Global::screenSize.y};
}

void Main::OnResize() {
    if (main != this) return;
    Measure();
    UIM::Layout();
}

void Main::OnDestroy() {
    main = nullptr;
}

void Main::EnterGame() {
    UIWait::Open(15, "正在初始化...");
    Platform::Init();
}

}  // namespace duskvale
