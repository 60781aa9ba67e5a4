#include <benchmark/benchmark.h>
#include <malloc.h>

#include "tests/rules/SimulatedRun.h"

namespace duskvale {
namespace {

// Whole runs of the chapter, with everything that a player's run does but the picture: the choice of the computer, the
// history for undoing steps, the statistics. One item is one turn.
void Turns(benchmark::State& state) {
    RunWorld world;
    std::int64_t turns = 0;
    int seed = 0;
    double bytes = 0;
    for (auto _ : state) {
        state.PauseTiming();
        const auto before = static_cast<double>(mallinfo2().uordblks);
        ++seed;
        SimulatedRun run(RunWorld::Start(seed, 1 + seed % 6));
        state.ResumeTiming();
        while (!run.IsOver() && run.Frame()) {
        }
        state.PauseTiming();
        turns += Run().stepCount;
        const double used = static_cast<double>(mallinfo2().uordblks) - before;
        bytes = std::max(bytes, used / std::max(Run().stepCount, 1));
        state.ResumeTiming();
    }
    state.SetItemsProcessed(turns);
    state.counters["bytes/turn"] = bytes;
}
BENCHMARK(Turns);

}  // namespace
}  // namespace duskvale
