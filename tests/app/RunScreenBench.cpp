// Run from the build folder, beside the packed content.
#include <benchmark/benchmark.h>

#include "engine/draw/DrawList.h"
#include "engine/draw/Image.h"
#include "engine/draw/Renderer.h"
#include "engine/particles/Particles.h"
#include "game/rules/border/Board.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "tests/app/RunStage.h"

namespace {

using namespace duskvale;

// A board and a hand before a landscape, and a battle's worth of particles on top.
void Fill(RunStage& stage, bool glows = false) {
    stage.Open(RunWorld::Start(5, 2));
    stage.engine.Frame(2);
    for (const int id : {17, 42, 37}) Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(id), Spot::Middle());
    engine::Object& root = stage.engine.scene().root();
    engine::Object& landscape = root.AddChild("landscape");
    landscape.SetSize({750, 1750});
    landscape.SetOrder(-500);
    landscape.Add<engine::Image>().sprite = RM::GetSprite("chapter1_bg");
    engine::Object* environment = RM::GetPrefab("environmentChapter1");
    environment->SetParent(root);
    environment->SetOrder(-490);
    auto& sparks = root.AddChild("sparks").Add<engine::Particles>();
    sparks.sprite = RM::GetSprite("speck_glow");
    sparks.rate = 400;
    sparks.most = 200;
    sparks.speed = {100, 500};
    sparks.spread = 360;
    if (glows) sparks.startColor = {2, 1.4f, 0.6f, 1};
    stage.engine.Frame(20);
}

// Our own share of a frame: input, tweens, animation, particles, and collecting all that is drawn.
void RunScreenFrame(benchmark::State& state) {
    RunStage stage;
    Fill(stage);
    engine::Object& root = stage.engine.scene().root();
    engine::DrawList list;
    for (auto _ : state) {
        stage.engine.Frame(1 / 60.0);
        list.Collect(root);
        benchmark::DoNotOptimize(list.vertices.data());
    }
    int particles = 0;
    for (auto* each : root.GetAllBelow<engine::Particles>()) particles += each->count();
    state.counters["particles"] = particles;
    state.counters["vertices"] = static_cast<double>(list.vertices.size());
}
BENCHMARK(RunScreenFrame)->Unit(benchmark::kMicrosecond);

// The whole frame at 750 x 1334. Without a graphics card the processors draw it: then the CPU column, which adds up all
// threads, divided by their number, is what a frame takes on a machine that has nothing else to do.
void RunScreenDrawn(benchmark::State& state) {
    RunStage stage(engine::Engine::Output::Offscreen);
    Fill(stage, state.range(0) != 0);
    for (int i = 0; i < 30; ++i) stage.engine.Frame(1 / 60.0);  // until all shaders are ready
    for (auto _ : state) stage.engine.Frame(1 / 60.0);
    state.counters["draw calls"] = stage.engine.renderer()->lastFrame.drawCalls;
}
BENCHMARK(RunScreenDrawn)
    ->ArgName("glow")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime();

}  // namespace
