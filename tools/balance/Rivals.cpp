#include "tools/balance/Rivals.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "game/data/config/CfgManager.h"
#include "server/Catalogue.h"
#include "tools/balance/Journey.h"
#include "tools/balance/PlayedRun.h"
#include "tools/balance/Processes.h"

namespace duskvale::balance {
namespace {

bool HasWon(const Journey& journey, const Place& place) {
    return std::any_of(journey.stops.begin(), journey.stops.end(),
                       [&](const Stop& stop) { return stop.place == place && stop.isWon; });
}

int BestSteps(const Belongings& owned, const Place& floor, int seed) {
    constexpr int tries = 2;
    int best = 0;
    for (int i = 0; i < tries; ++i) {
        GameStartResult start = owned.Start(floor, tries * seed + i);
        start.gameMode = GameMode::EndLess;
        best = std::max(best, Play(start, Mind::Usual).steps);
    }
    return best;
}

// One floor after the other, as long as the last has earned a star.
std::vector<int> EndlessSteps(const Belongings& owned, int chapter, int seed) {
    std::vector<int> steps;
    for (int floor = 1;; ++floor) {
        const EndlessCfg* cfg = ChapterCfgManager::GetEndlessCfg(chapter, floor);
        if (!cfg) return steps;
        steps.push_back(BestSteps(owned, {chapter, floor, 0}, seed));
        if (steps.back() < cfg->starConfig.front()) return steps;
    }
}

RivalVo Rival(const server::Catalogue& catalogue, int id, int days) {
    Journey journey = Travel(catalogue, days);
    RivalVo rival;
    rival.id = id;
    rival.days = days;
    rival.results = journey.results;
    rival.results.steps.clear();
    for (const auto& [number, chapter] : catalogue.Table<ChapterInfoCfg>()) {
        if (!HasWon(journey, {number, static_cast<int>(chapter.nodes.size()), 0})) break;
        rival.results.steps[number] = EndlessSteps(journey.owned, number, id);
    }
    return rival;
}

// Nobody shares his name with another.
void Dress(RivalVo& rival, const server::Catalogue& catalogue) {
    std::vector<int> first, second;
    for (const auto& [id, name] : catalogue.Table<NameCfg>()) (name.type == 1 ? first : second).push_back(id);
    const auto place = static_cast<std::size_t>(rival.id);
    constexpr std::size_t apart = 7;
    rival.nickName = std::to_string(first[apart * place % first.size()]) + "_" +
                     std::to_string(second[(place + place / first.size()) % second.size()]);
    constexpr int avatars = 6, borders = 3;
    rival.avatar = catalogue.GoodsId(GoodsType::Avatar, 1 + rival.id % avatars);
    rival.border = catalogue.GoodsId(GoodsType::Border, 1 + rival.id % borders);
}

}  // namespace

void Rivals(const server::Catalogue& catalogue, int players, int days, int processes) {
    // Close together where newcomers are, who overtake the first ones on their first day.
    const auto daysOf = [=](int id) { return std::max(1, days * id * id / (players * players)); };
    std::vector<std::function<engine::Json()>> jobs;
    for (int id = 1; id <= players; ++id)
        jobs.push_back([&, id] { return engine::ToJson(Rival(catalogue, id, daysOf(id))); });
    std::string table;
    for (const engine::Json& played : InProcesses(processes, jobs)) {
        auto rival = engine::FromJson<RivalVo>(played);
        Dress(rival, catalogue);
        table += (table.empty() ? "    " : ",\n    ") + engine::ToJson(rival).dump();
    }
    std::printf("[\n%s\n]\n", table.c_str());
}

}  // namespace duskvale::balance
