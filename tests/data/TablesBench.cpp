#include <benchmark/benchmark.h>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/Session.h"
#include "game/framework/base/Tools.h"

namespace duskvale {
namespace {

// A bundle of the size of a grown game: some hundreds of kinds and boards.
engine::Json MakeBundle() {
    const std::string attributes =
        R"({"val":[3,4,5,6,8],"tags":[[{"tagId":"HuiFu","turnCount":3,"addNow":false,"initParam":"1"}]],"pro":[0.25]})";
    engine::Json bundle = {
        {"card", engine::Json::array()}, {"monster", engine::Json::array()}, {"mapCardCfg", engine::Json::array()}};
    for (int id = 1; id <= 400; ++id) {
        bundle["card"].push_back({{"id", id},
                                  {"className", "food.HotMeatCard"},
                                  {"res", "ham"},
                                  {"cardName", "火腿"},
                                  {"cardType", 2},
                                  {"maxLv", 5},
                                  {"nameKey", "card.huotui"},
                                  {"lvConfig", attributes}});
        bundle["monster"].push_back({{"id", id},
                                     {"className", "NormalMonster"},
                                     {"res", "wolf"},
                                     {"monsterName", "野狼"},
                                     {"coins", "1,2,3"},
                                     {"nameKey", "monster.yelang"},
                                     {"attrConfig", attributes}});
        engine::Json nodes = engine::Json::array();
        for (int node = 0; node < 12; ++node) {
            nodes.push_back({{"dataType", 0}, {"dataId", node}, {"dataLv", 3}, {"max", 2}, {"score", 5}});
        }
        bundle["mapCardCfg"].push_back({{"id", id}, {"fixedNode", engine::Json::array()}, {"randomPlans", nodes}});
    }
    return bundle;
}

// From the downloaded text to typed records. Counted in bytes of JSON.
void DecodeTables(benchmark::State& state) {
    const engine::Json bundle = MakeBundle();
    const std::string body = Tools::EncodeStringData(bundle, true);
    engine::Log::SetReceiver([](engine::LogKind, const std::string&, const std::string&) {});
    for (auto _ : state) {
        Session::EndGame();
        GameConfig::ParseCfg(body);
        benchmark::DoNotOptimize(CardTables::AllCards().size() + CardTables::AllMonsters().size());
        benchmark::DoNotOptimize(CfgManager::GetMapCardCfg(1));
    }
    state.SetBytesProcessed(state.iterations() * static_cast<std::int64_t>(bundle.dump().size()));
    Session::EndGame();
    engine::Log::SetReceiver(nullptr);
}
BENCHMARK(DecodeTables)->Unit(benchmark::kMillisecond);

void ReadAttribute(benchmark::State& state) {
    GameConfig::ParseCfg(Tools::EncodeStringData(MakeBundle(), true));
    const CardVo& card = CardTables::GetCard(7);
    int level = 0;
    for (auto _ : state) benchmark::DoNotOptimize(card.GetIntAttr("val", ++level % 6));
    Session::EndGame();
}
BENCHMARK(ReadAttribute);

}  // namespace
}  // namespace duskvale
