#include "game/app/StartGame.h"

#include <filesystem>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/scene/Scene.h"
#include "game/board/BoardComponents.h"
#include "game/board/SceneMap.h"
#include "game/data/Constants.h"
#include "game/data/LangTools.h"
#include "game/data/TextAssets.h"
#include "game/data/config/GameConfig.h"
#include "game/data/goods/HunHuoManager.h"
#include "game/data/stores/DataManager.h"
#include "game/framework/Components.h"
#include "game/framework/assets/AssetModule.h"
#include "game/framework/assets/Download.h"
#include "game/framework/assets/NetImage.h"
#include "game/framework/assets/RM.h"
#include "game/framework/assets/ResLoadManager.h"
#include "game/framework/base/BaseLogger.h"
#include "game/framework/base/EM.h"
#include "game/framework/base/Global.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/save/PlayerPrefsTools.h"
#include "game/framework/text/LocalText.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/time/ThreadTools.h"
#include "game/framework/window/UIM.h"
#include "game/net/GameServerManagement.h"
#include "game/net/LocalServer.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/Outbox.h"
#include "game/net/SendEventLogic.h"
#include "game/net/StatisticsData.h"
#include "game/net/platform/Platform.h"
#include "game/net/platform/PlatformConfig.h"
#include "game/protocol/Requests.h"
#include "game/rules/run/Finds.h"
#include "game/rules/run/GameLogic.h"
#include "game/ui/UiComponents.h"
#include "game/ui/lobby/MainUI.h"
#include "game/ui/run/NewTagTips.h"
#include "game/ui/run/RewardPanel.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/start/GameMain.h"
#include "game/ui/start/Main.h"

namespace duskvale {

namespace fs = std::filesystem;

namespace {

struct ReportedFinds : Finds {
    void Achievement(int id) override { SendEventLogic::AchieveComplete(id); }
    void Soul(int monsterId) override { SendEventLogic::Ask(Requests::SoulCollect{monsterId}); }
    void Fragment(int id) override { SendEventLogic::Ask(Requests::JiYiPartCollect{id}); }
};

}  // namespace

RunningGame::RunningGame(engine::Engine& engine, StartOptions options)
    : engine(engine), http(options.http ? std::move(options.http) : engine::MakeHttpClient()) {
    StartTimes::Begin();
    Global::savePath = (fs::path(engine.options().dataFolder) / "").string();
    Global::CachePath = Global::savePath + "cache/";
    fs::create_directories(Global::CachePath);
    AddFrameworkComponents();
    AddBoardComponents();
    AddUiComponents();
    static ReportedFinds finds;
    Finds::Use(&finds);

    if (options.server.empty())
        StartServer();
    else
        Constants::server = options.server;
    StartTimes::Passed("server");

    engine.onTick = [this] {
        http->Poll();
        FM::Update();
    };
    // The game may never come back from any of these.
    engine.onPause = engine.onFocusLost = engine.onQuit = PlayerPrefsTools::TrySaveAll;
    engine.onBack = [] {
        if (MainUI* shell = UIM::Get<MainUI>()) shell->AskToQuit();
    };

    engine::Object& root = engine.scene().root().AddChild("main");
    root.SetAnchors({0, 0}, {1, 1});
    root.Add<Main>(*http);
}

void RunningGame::StartServer() {
    const fs::path content = engine.options().contentFolder;
    LocalServer::Files files;
    files.program = (fs::absolute(content).parent_path() / "duskvale-server").string();
    files.database = Global::savePath + "players.db";
    files.tables = (content / "config.json").string();
    files.rules = (content / "server.json").string();
    files.log = Global::savePath + "server.log";
    server = std::make_unique<LocalServer>(files);
    Constants::server = server->Address();
    WatchServer();
}

// It should never end by itself, but a player could not tell why nothing works any more.
void RunningGame::WatchServer() {
    constexpr int lookMs = 2000;
    FM::Delay(lookMs, [this] {
        WatchServer();  // first: a server that does not start now may do so the next time
        server->KeepAlive();
    });
}

RunningGame::~RunningGame() {
    PlayerPrefsTools::TrySaveAll();
    engine.onTick = engine.onPause = engine.onFocusLost = engine.onQuit = engine.onBack = nullptr;
    // The screens first: they may still ask for all the rest while they go.
    SceneMap::Reset();
    engine.scene().root().DestroyChildren();
    RunFlow::Reset();
    RewardPanel::Reset();
    NewTagTips::Reset();
    Finds::Use(nullptr);
    NetEventManager::Reset();
    GameServerManagement::Reset();
    NetHost::Install(nullptr);
    Platform::Reset();
    PlatformConfig::Reset();
    StatisticsData::Clear();
    HunHuoManager::Reset();
    GameLogic::Reset();
    GameMain::Reset();
    UIM::Reset();
    AssetModule::Reset();
    RM::Reset();
    ResLoadManager::Reset();
    NetImage::Reset();
    ListDownload::Reset();
    DataManager::Reset();
    Outbox::Instance.reset();
    GameConfig::Reset();
    LangTools::Reset();
    PlayerPrefsTools::Reset();
    GlobalData::Instance.reset();
    GlobalData::hooks = {};
    GlobalData::NowPlatformUserId.clear();
    GlobalData::NowSessionId.clear();
    TextAssets::find = nullptr;
    LocalText::find = nullptr;
    EM::Reset();
    ThreadTools::JoinAll();
    FM::Reset();
    BaseLogger::Reset();
}

}  // namespace duskvale
