// Run from the build folder, beside the packed content and the server.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <string>
#include <thread>

#include "engine/Engine.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Scene.h"
#include "game/app/StartGame.h"
#include "game/data/stores/UserInfoData.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/window/UIM.h"
#include "game/net/GameServerManagement.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/records/RunStart.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/TurnFlow.h"
#include "game/ui/chapter/ChapterSelectWindow.h"
#include "game/ui/collection/Book.h"
#include "game/ui/guide/GuideManager.h"
#include "game/ui/lobby/LobbyWindow.h"
#include "game/ui/role/RoleSelectWindow.h"
#include "game/ui/run/RunFlow.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/story/StoryStartPanel.h"

namespace {

using namespace duskvale;

constexpr const char* folder = "screens-bench";

// The real game of a new player who has no lesson.
class Played {
  public:
    Played() {
        Until([] { return !GameServerManagement::serverList.empty(); });
        SendEventLogic::LoginGameServer(GameServerManagement::serverList.front().zoneId);
        Until([] { return UIM::IsShow<StoryStartPanel>(); });
        GuideManager::Reset(~std::uint64_t{0});
        UserInfoData::Instance->nickName = "暮";
        UIM::Close<StoryStartPanel>();
        UIM::Open<MainUI>();
        Until([] { return UIM::IsShow<LobbyWindow>(); });
    }
    ~Played() { std::filesystem::remove_all(folder); }

    void StartRun() {
        StartRoleInfo role;
        role.roleId = 1;
        role.userId = GlobalData::Instance->nowUserId.value();
        role.maxHp = role.nowHp = 20;
        role.handCardCount = 5;
        GameStartResult start;
        start.gameId = start.chapter = start.mapNo = 1;
        start.roleInfos = {role};
        start.seed = 5;
        start.gameMode = GameMode::Level;
        start.cardIds = {1, 7, 17, 37};
        RunFlow::Start(start);
        Until(TurnFlow::CanOperate);
        for (const int id : {17, 42, 37})
            Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(id), Spot::Middle());
    }
    void Until(const std::function<bool()>& happened) {
        while (!happened()) {
            engine.Frame(1.0 / 60, false);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    engine::Engine engine{{.output = engine::Engine::Output::Offscreen,
                           .contentFolder = "content",
                           .dataFolder = folder,
                           .sound = false}};
    RunningGame game{engine, {}};
};

double ProcessMegabytes() {
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;)
        if (double kilobytes = 0; word == "VmRSS:" && status >> kilobytes) return kilobytes / 1024;
    return 0;
}

// What a screen asks of a phone besides time: how often its area is coloured, and memory.
void Measure(benchmark::State& state, Played& played) {
    for (int i = 0; i < 60 * 20; ++i) played.engine.Frame(1.0 / 60, i % 10 == 0);
    for (auto _ : state) played.engine.Frame(1.0 / 60);
    engine::DrawList list;
    list.canvas = played.engine.canvas();
    list.Collect(played.engine.scene().root());
    constexpr double megabyte = 1 << 20;
    const struct mallinfo2 heap = mallinfo2();
    state.counters["fill"] = list.Fill() + (played.engine.renderer()->lastFrame.isCopied ? 1.f : 0.f);
    state.counters["draw calls"] = played.engine.renderer()->lastFrame.drawCalls;
    state.counters["textures MB"] = static_cast<double>(engine::Texture::BytesHeld()) / megabyte;
    // The software driver's textures are a part of it.
    state.counters["heap MB"] = static_cast<double>(heap.uordblks + heap.hblkhd) / megabyte;
    state.counters["process MB"] = ProcessMegabytes();
}

void Lobby(benchmark::State& state) {
    Played played;
    Measure(state, played);
}
BENCHMARK(Lobby)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);

template <class Screen>
void Other(benchmark::State& state) {
    Played played;
    UIM::Switch<Screen>();
    played.Until([] { return UIM::IsShow<Screen>(); });
    Measure(state, played);
}
BENCHMARK(Other<ChapterSelectWindow>)->Name("Chapters")->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);
BENCHMARK(Other<RoleSelectWindow>)->Name("Roles")->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);
BENCHMARK(Other<Book>)->Name("Book")->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);

void Run(benchmark::State& state) {
    Played played;
    played.StartRun();
    Measure(state, played);
}
BENCHMARK(Run)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(60);

}  // namespace
