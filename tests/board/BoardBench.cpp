// Run from the build folder, beside the packed content.
#include <benchmark/benchmark.h>

#include "engine/draw/DrawList.h"
#include "game/rules/border/Board.h"
#include "game/rules/border/Picture.h"
#include "tests/board/BoardStage.h"

namespace {

// Our own share of a frame of a board in play, without the graphics driver. Hits fall all the time.
void BoardFrame(benchmark::State& state) {
    duskvale::BoardStage stage;
    stage.Open(duskvale::RunWorld::Start(5, 3));
    stage.Wait(2);
    const auto views = duskvale::Board().GetCards();
    engine::DrawList list;
    std::size_t frame = 0;
    for (auto _ : state) {
        if (frame % 15 == 0) {
            const duskvale::ViewPtr& view = views[frame / 15 % views.size()];
            duskvale::Show().Shake(view);
            duskvale::Show().PlayEffect(duskvale::CardEffectName::Hurt, view);
            duskvale::Show().PlayNumber(-3, duskvale::NumberStyle::Hp, view);
        }
        ++frame;
        stage.Frame();
        list.Collect(stage.engine.scene().root());
        benchmark::DoNotOptimize(list.vertices.data());
    }
    state.counters["vertices"] = static_cast<double>(list.vertices.size());
}
BENCHMARK(BoardFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
