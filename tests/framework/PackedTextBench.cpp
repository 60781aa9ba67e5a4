#include <benchmark/benchmark.h>

#include "engine/base/Json.h"
#include "game/framework/base/Tools.h"
#include "game/framework/text/PackedText.h"

namespace duskvale {
namespace {

// About 1 MB that looks like a configuration table.
const engine::Json& Table() {
    static const engine::Json table = [] {
        engine::Json rows = engine::Json::array();
        for (int i = 0; i < 10000; ++i) {
            rows.push_back({{"id", i},
                            {"name", "卡牌" + std::to_string(i)},
                            {"res", "card_" + std::to_string(i * 7)},
                            {"lvConfig", "{\"value\":[1,2,3," + std::to_string(i % 97) + "]}"}});
        }
        return rows;
    }();
    return table;
}

void SetSpeed(benchmark::State& state, std::size_t bytes) {
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * bytes));
}

void Pack(benchmark::State& state) {
    std::string json = Table().dump();
    for (auto _ : state) benchmark::DoNotOptimize(packedtext::Pack(json, false));
    SetSpeed(state, json.size());
}
BENCHMARK(Pack);

void Unpack(benchmark::State& state) {
    std::string json = Table().dump();
    std::string text = packedtext::Pack(json, false);
    bool isZipped;
    for (auto _ : state) benchmark::DoNotOptimize(packedtext::Unpack(text, isZipped));
    SetSpeed(state, json.size());
}
BENCHMARK(Unpack);

// Both ways with JSON; the argument tells whether the text is compressed.
void Encode(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Tools::EncodeStringData(Table(), state.range(0)));
    SetSpeed(state, Table().dump().size());
}
BENCHMARK(Encode)->Arg(0)->Arg(1);

void Decode(benchmark::State& state) {
    std::string text = Tools::EncodeStringData(Table(), state.range(0));
    for (auto _ : state) benchmark::DoNotOptimize(Tools::DecodeStringDataJson(text));
    SetSpeed(state, Table().dump().size());
}
BENCHMARK(Decode)->Arg(0)->Arg(1);

}  // namespace
}  // namespace duskvale
