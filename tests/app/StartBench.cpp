// Run from the build folder, beside the packed content and the server.
#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "engine/Engine.h"
#include "engine/draw/Renderer.h"
#include "game/app/StartGame.h"
#include "game/framework/time/StartTimes.h"
#include "game/framework/window/UIM.h"
#include "game/net/GameServerManagement.h"
#include "game/net/SendEventLogic.h"
#include "game/ui/shell/MainUI.h"
#include "game/ui/story/StoryStartPanel.h"
#include "game/ui/title/IndexPanel.h"

namespace {

using duskvale::UIM;

constexpr const char* folder = "start-bench";

engine::Engine::Options Offscreen() {
    engine::Engine::Options options;
    options.output = engine::Engine::Output::Offscreen;
    options.contentFolder = "content";
    options.dataFolder = folder;
    options.sound = false;
    return options;
}

// From nothing to the loading screen on the display.
void StartToFirstPicture(benchmark::State& state) {
    for (auto _ : state) {
        engine::Engine engine(Offscreen());
        const duskvale::RunningGame game(engine, {});
        while (!duskvale::IndexPanel::IsOpen()) {
            engine.Frame(1.0 / 60, false);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        engine.Frame(1.0 / 60);
        engine.renderer()->ReadPicture();  // waits until it is drawn
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(StartToFirstPicture)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

// On to the first screen behind the title, the server and the login included. The counters split it into its steps.
void StartToShell(benchmark::State& state) {
    for (auto _ : state) {
        engine::Engine engine(Offscreen());
        const duskvale::RunningGame game(engine, {});
        bool isAsked = false;
        while (!UIM::IsShow<duskvale::MainUI>() && !UIM::IsShow<duskvale::StoryStartPanel>()) {
            engine.Frame(1.0 / 60, false);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the other threads do most of the work
            if (isAsked || duskvale::GameServerManagement::serverList.empty()) continue;
            isAsked = true;
            duskvale::SendEventLogic::LoginGameServer(duskvale::GameServerManagement::serverList.front().zoneId);
        }
        engine.Frame(1.0 / 60);
    }
    for (const auto& [step, ms] : duskvale::StartTimes::Steps()) state.counters[step + " ms"] = ms;
    std::filesystem::remove_all(folder);
}
BENCHMARK(StartToShell)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}  // namespace
