// Run from the build folder, beside the packed content.
#include <benchmark/benchmark.h>

#include "engine/Engine.h"
#include "engine/draw/DrawList.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Scene.h"
#include "game/app/RunPreview.h"

namespace {

// Our own share of a frame: input, tweens, animation, particles, and collecting all that is drawn.
void RunScreenFrame(benchmark::State& state) {
    engine::Engine engine{{.output = engine::Engine::Output::None, .contentFolder = "content", .sound = false}};
    duskvale::RunPreview::Start(engine);
    engine::Object& root = engine.scene().root();
    // A battle's worth of particles on top.
    auto& sparks = root.AddChild("sparks").Add<engine::Particles>();
    sparks.rate = 400;
    sparks.most = 200;
    sparks.speed = {20, 200};
    engine.Frame(20);
    engine::DrawList list;
    for (auto _ : state) {
        engine.Frame(1 / 60.0);
        list.Collect(root);
        benchmark::DoNotOptimize(list.vertices.data());
    }
    int particles = 0;
    for (auto* each : root.GetAllBelow<engine::Particles>()) particles += each->count();
    state.counters["particles"] = particles;
    state.counters["vertices"] = static_cast<double>(list.vertices.size());
}
BENCHMARK(RunScreenFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
