#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "engine/Engine.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Image.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ScrollView.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/widget/Scroll.h"

namespace duskvale {
namespace {

// Of this thread alone, so that other programs do not count.
double ProcessorMs() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// Frames of a list that glides past, up to the list of what is to be drawn.
void Glide(benchmark::State& state, engine::Engine& engine, engine::ScrollView& view) {
    double worst = 0;
    engine::DrawList shown;
    float way = 7;
    for (auto _ : state) {
        const float at = view.content->anchoredPosition().y;
        if (at > view.content->size().y - 2000) way = -7;
        if (at < 100) way = 7;
        view.content->SetAnchoredPosition({0, at + way});
        const double start = ProcessorMs();
        engine.Frame(1.0 / 60);
        shown.Collect(engine.scene().root());
        worst = std::max(worst, ProcessorMs() - start);
    }
    state.counters["worst_ms"] = worst;
}

engine::Engine::Options Undrawn() {
    engine::Engine::Options options;
    options.output = engine::Engine::Output::None;
    options.sound = false;
    return options;
}

engine::ScrollView& MakeView(engine::Engine& engine) {
    engine::Object& window = engine.scene().root().AddChild("list");
    window.SetSize({700, 1200});
    engine::Object& content = window.AddChild("content");
    content.SetAnchors({0, 1}, {0, 1});
    content.SetPivot({0, 1});
    engine::ScrollView& view = window.Add<engine::ScrollView>();
    view.content = content;
    return view;
}

// Every entry is an object of the scene, of which 12 are in sight.
void TenThousandObjects(benchmark::State& state) {
    engine::Engine engine(Undrawn());
    engine::ScrollView& view = MakeView(engine);
    view.content->SetSize({700, 10000 * 100});
    for (int i = 0; i < 10000; ++i) {
        engine::Object& entry = view.content->AddChild("entry");
        entry.SetAnchors({0.5f, 1}, {0.5f, 1});
        entry.SetAnchoredPosition({0, -100.f * static_cast<float>(i)});
        entry.SetSize({700, 100});
        entry.Add<engine::Image>();
    }
    Glide(state, engine, view);
}
BENCHMARK(TenThousandObjects)->Unit(benchmark::kMicrosecond);

// The game's own lists keep only as many cells as can be seen.
void TenThousandEntries(benchmark::State& state) {
    engine::Engine engine(Undrawn());
    engine::ScrollView& view = MakeView(engine);
    Scroll& list = view.object().Add<Scroll>();
    list.makeCell = [] {
        engine::Object& cell = RM::cacheCon().AddChild("cell");
        cell.SetSize({700, 100});
        cell.Add<engine::Image>();
        cell.Add<IScrollCell>();
        return &cell;
    };
    std::vector<ScrollData> entries;
    for (int i = 0; i < 10000; ++i) entries.push_back(ScrollData::Of(i));
    list.AddDataList(entries);
    Glide(state, engine, view);
    Session::EndGame();
}
BENCHMARK(TenThousandEntries)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace duskvale
