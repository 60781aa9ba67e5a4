#include "game/app/StartGame.h"

#include <filesystem>
#include <vector>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/net/Http.h"
#include "engine/scene/Scene.h"
#include "game/board/BoardComponents.h"
#include "game/board/SceneMap.h"
#include "game/data/stores/UserLocalData.h"
#include "game/framework/Components.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Release.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/PlayerPrefsTools.h"
#include "game/framework/spare/LocalData.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/window/CloseWith.h"
#include "game/framework/window/StartTrouble.h"
#include "game/framework/window/UIM.h"
#include "game/net/LocalServer.h"
#include "game/net/NetEventManager.h"
#include "game/net/NetHost.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "game/rules/border/Finds.h"
#include "game/ui/UiComponents.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/start/Main.h"

namespace duskvale {

namespace fs = std::filesystem;

namespace {

constexpr const char* ownPlayers = "players.db";

std::string ServerLog() {
    return Global::savePath + "server.log";
}

struct ReportedFinds : Finds {
    void Achievement(int id) override { SendEventLogic::AchieveComplete(id); }
    void Soul(int monsterId) override { SendEventLogic::Ask(Requests::SoulCollect{monsterId}); }
    void Fragment(int id) override { SendEventLogic::Ask(Requests::JiYiPartCollect{id}); }
    void CrystalFormula(int id) override { UserLocalData::AddCrystalFormulaGains(id); }
};

// The saves of a server other than the game's own. Older versions kept them in the save folder itself: they are moved
// from there, unless they may belong to the game's own server.
std::string FolderOf(const std::string& server) {
    const std::string folder = "servers/" + Des::Md5(server) + "/";
    const fs::path saves = Global::savePath;
    if (fs::exists(saves / folder)) return folder;
    fs::create_directories(saves / folder);
    if (fs::exists(saves / ownPlayers)) return folder;
    std::vector<fs::path> players;
    for (const auto& entry : fs::directory_iterator(saves)) {
        const std::string name = entry.path().filename().string();
        if (name.find_first_not_of("0123456789") == std::string::npos) players.push_back(entry.path());
    }
    for (const fs::path& player : players) fs::rename(player, saves / folder / player.filename());
    return folder;
}

}  // namespace

RunningGame::RunningGame(engine::Engine& engine, StartOptions options)
    : engine(engine),
      remoteServer(std::move(options.server)),
      http(options.http ? std::move(options.http) : engine::MakeHttpClient()) {
    StartTimes::Begin();
    Global::savePath = (fs::path(engine.options().dataFolder) / "").string();
    Global::CachePath = Global::savePath + "cache/";
    AddFrameworkComponents();
    AddBoardComponents();
    AddUiComponents();
    static ReportedFinds finds;
    Finds::Use(&finds);

    engine.onTick = [this] {
        http->Poll();
        FM::Update();
    };
    // The game may never come back from any of these.
    engine.onPause = engine.onFocusLost = engine.onQuit = [] {
        PlayerPrefsTools::TrySaveAll();
        LocalData::SaveAll();
    };
    engine.onBack = [] {
        if (UIM::IsMoving() || GoBack()) return;
        if (MainUI* shell = UIM::Get<MainUI>()) shell->AskToQuit();
    };

    Begin();
}

void RunningGame::Begin() {
    try {
        fs::create_directories(Global::CachePath);
        Global::serverFolder.clear();
        if (remoteServer.empty()) {
            StartServer();
        } else {
            Release::server = remoteServer;
            Global::serverFolder = FolderOf(remoteServer);
        }
    } catch (const fs::filesystem_error& error) {
        engine::Log::Error(error.what());
        return StartTrouble::Show("无法写入存档文件夹。请检查磁盘空间和文件夹权限，然后重试。\n" + Global::savePath,
                                  [this] { Begin(); });
    } catch (const std::exception& error) {
        engine::Log::Error("the local server did not start; " + ServerLog() + " says why");
        return StartTrouble::Show(error.what(), [this] { Begin(); });
    }
    StartTimes::Passed("server");

    engine::Object& root = engine.scene().root().AddChild("main");
    root.SetAnchors({0, 0}, {1, 1});
    root.Add<Main>(*http);
}

void RunningGame::StartServer() {
    const fs::path content = engine.options().contentFolder;
    LocalServer::Files files;
    files.program = (fs::absolute(content).parent_path() / "duskvale-server").string();
    files.database = Global::savePath + ownPlayers;
    files.tables = (content / "config.json").string();
    files.rules = (content / "server.json").string();
    files.log = ServerLog();
    server = std::make_unique<LocalServer>(files);
    Release::server = server->Address();
    WatchServer();
}

// It should never end by itself, but a player could not tell why nothing works any more.
void RunningGame::WatchServer() {
    constexpr int lookMs = 2000;
    FM::Delay(lookMs, [this] {
        WatchServer();  // first: a server that does not start now may do so the next time
        server->KeepAlive();
        // It can be told once the screens are connected.
        if (!NetEventManager::sender) return;
        if (const std::string notice = server->TakeNotice(); !notice.empty()) NetHost::Now().Ask(notice, false, {});
    });
}

RunningGame::~RunningGame() {
    engine.onTick = engine.onPause = engine.onFocusLost = engine.onQuit = engine.onBack = nullptr;
    // The screens first: they may still ask for all the rest while they go.
    SceneMap::Stop();
    engine.scene().root().DestroyChildren();
    Session::EndGame();
}

}  // namespace duskvale
