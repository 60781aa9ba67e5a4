/*
 * Measures what one frame of Tweens costs while 1000 tweens run, four on each of 250 objects; the
 * setup stays outside the timed loop.
 */
#include <benchmark/benchmark.h>

#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"

namespace engine {
namespace {

void ThousandTweens(benchmark::State& state) {
    Scene scene;
    Tweens tweens;
    for (int i = 0; i < 250; ++i) {
        Object& object = scene.root().AddChild("object");
        tweens.Move(object, {100, 50}, 1).SetLoops(-1, true);
        tweens.Scale(object, 2, 0.7f).SetEase(Ease::OutBack).SetLoops(-1, true);
        tweens.Rotate(object, 360, 2).SetLoops(-1);
        tweens.ShakePosition(object, 1, {5, 5}).SetLoops(-1);
    }
    // With loops of -1 no tween runs out, so the load stays the same however many iterations the
    // benchmark picks.
    for (auto _ : state) tweens.Frame(1 / 60.0f);
}
BENCHMARK(ThousandTweens)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
