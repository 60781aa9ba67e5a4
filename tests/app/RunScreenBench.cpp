// Run from the build folder, beside the packed content.
#include <benchmark/benchmark.h>

#include "engine/draw/DrawList.h"
#include "engine/particles/Particles.h"
#include "game/rules/cards/CardFactory.h"
#include "game/rules/cards/RoleCard.h"
#include "tests/app/RunStage.h"

namespace {

// Our own share of a frame: input, tweens, animation, particles, and collecting all that is drawn.
void RunScreenFrame(benchmark::State& state) {
    using namespace duskvale;
    RunStage stage;
    stage.Open(RunWorld::Start(5, 2));
    stage.engine.Frame(2);
    for (const int id : {17, 42, 37}) Board().AddHandCard(RoleCard::Me, CardFactory::CreateCard(id), Spot::Middle());
    engine::Object& root = stage.engine.scene().root();
    // A battle's worth of particles on top.
    auto& sparks = root.AddChild("sparks").Add<engine::Particles>();
    sparks.rate = 400;
    sparks.most = 200;
    sparks.speed = {20, 200};
    stage.engine.Frame(20);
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

}  // namespace
