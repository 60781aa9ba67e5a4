#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "engine/draw/DrawList.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Texture.h"
#include "tests/engine/draw/RunScene.h"

namespace {
size_t allocations = 0;
}

[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace engine {
namespace {

Engine::Options Offscreen() {
    Engine::Options options;
    options.output = Engine::Output::Offscreen;
    options.contentFolder = "../content";
    options.sound = false;
    return options;
}

// Two atlases, so that neighbours differ in their texture as they do in the game.
struct Art {
    static std::shared_ptr<Sprite> Make() {
        Pixels pixels{512, 512, std::vector<uint8_t>(512 * 512 * 4, 200)};
        auto sprite = std::make_shared<Sprite>();
        sprite->texture = std::make_shared<Texture>(pixels);
        sprite->uv = {0.1f, 0.1f, 0.5f, 0.5f};
        sprite->size = {128, 128};
        sprite->left = sprite->right = sprite->top = sprite->bottom = 20;
        return sprite;
    }
    SpritePtr cards = Make(), panels = Make();
    SpritePtr operator()(const std::string& name) const {
        return name == "panel" || name.ends_with("bg") ? panels : cards;
    }
};

// What the game's own thread does for a frame: to collect, sort and batch what is shown.
void CollectRunScreen(benchmark::State& state) {
    Engine engine(Offscreen());
    RunScene scene(engine, Art());
    for (int i = 0; i < 30; ++i) engine.Frame(1.0 / 60);
    DrawList list;
    list.Collect(engine.scene().root());
    const size_t before = allocations;
    for (auto _ : state) list.Collect(engine.scene().root());
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(CollectRunScreen)->Unit(benchmark::kMillisecond);

// The same with all that OpenGL does; without a graphics card that is the drawing itself.
void DrawRunScreen(benchmark::State& state) {
    Engine engine(Offscreen());
    RunScene scene(engine, Art());
    for (int i = 0; i < 30; ++i) engine.Frame(1.0 / 60);
    const size_t before = allocations;
    for (auto _ : state) engine.Frame(1.0 / 60);
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    state.counters["draw calls"] = engine.renderer()->lastFrame.drawCalls;
}
BENCHMARK(DrawRunScreen)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

}  // namespace
}  // namespace engine
