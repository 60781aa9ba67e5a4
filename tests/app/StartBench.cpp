// Run from the build folder, beside the packed content and the server. The log of the game tells the steps.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/Engine.h"
#include "engine/scene/Scene.h"
#include "game/app/StartGame.h"
#include "game/framework/UIM.h"
#include "game/net/GameServerManagement.h"
#include "game/net/SendEventLogic.h"

namespace {

// From nothing to the first screen behind the title, the server and the login included.
void StartToShell(benchmark::State& state) {
    const std::string folder = "start-bench";
    for (auto _ : state) {
        engine::Engine engine({.output = engine::Engine::Output::Offscreen,
                               .contentFolder = "content",
                               .dataFolder = folder,
                               .sound = false});
        const duskvale::RunningGame game(engine, {});
        bool isAsked = false;
        while (!duskvale::UIM::IsShow("MainUi") && !duskvale::UIM::IsShow("StoryStartPanel")) {
            engine.Frame(1.0 / 60, false);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the other threads do most of the work
            if (isAsked || duskvale::GameServerManagement::serverList.empty()) continue;
            isAsked = true;
            duskvale::SendEventLogic::LoginGameServer(duskvale::GameServerManagement::serverList.front().zoneId);
        }
        engine.Frame(1.0 / 60);
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(StartToShell)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}  // namespace
