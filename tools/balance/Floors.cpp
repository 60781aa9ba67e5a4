#include "tools/balance/Floors.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "game/data/config/ChapterCfg.h"
#include "server/Catalogue.h"
#include "tools/balance/PlayedRun.h"
#include "tools/balance/Processes.h"
#include "tools/balance/Reports.h"

namespace duskvale::balance {

void Floors(const server::Catalogue& catalogue, const std::map<Place, Belongings>& owned, int runs, int processes) {
    static constexpr Mind minds[] = {Mind::Greedy, Mind::Usual};
    std::vector<Place> floors;
    for (const auto& [id, chapter] : catalogue.Table<ChapterInfoCfg>())
        for (int floor = 1; floor <= std::ssize(chapter.endless); ++floor) floors.push_back({id, floor, 0});
    std::vector<std::function<engine::Json()>> jobs;
    for (const Place& floor : floors) {
        const auto lastNode = static_cast<int>(catalogue.Row<ChapterInfoCfg>(floor.chapter).nodes.size());
        const Belongings& belongings = owned.at({floor.chapter, lastNode, 0});
        for (const Mind mind : minds) {
            for (int seed = 1; seed <= runs; ++seed) {
                jobs.push_back([&floor, &belongings, mind, seed] {
                    GameStartResult start = belongings.Start(floor, seed);
                    start.gameMode = GameMode::EndLess;
                    return engine::ToJson(Play(start, mind));
                });
            }
        }
    }
    const std::vector<engine::Json> results = InProcesses(processes, jobs);
    std::printf("Steps of the middle run, and how many runs earn each star (%%)\n");
    std::printf("floor        greedy              usual\n");
    std::set<std::string> met;
    auto next = results.begin();
    for (const Place& floor : floors) {
        std::printf("%d-%d  ", floor.chapter, floor.node);
        for ([[maybe_unused]] const Mind mind : minds) {
            std::vector<int> steps;
            for (int i = 0; i < runs; ++i) {
                const auto run = engine::FromJson<PlayedRun>(*next++);
                steps.push_back(run.steps);
                met.insert(run.met.begin(), run.met.end());
            }
            std::sort(steps.begin(), steps.end());
            std::printf("  %4d:", steps[steps.size() / 2]);
            for (const int star : ChapterCfgManager::GetEndlessCfg(floor.chapter, floor.node)->starConfig) {
                const auto earned = steps.end() - std::lower_bound(steps.begin(), steps.end(), star);
                std::printf(" %3d", static_cast<int>(100 * earned / runs));
            }
        }
        std::printf("\n");
    }
    PrintNeverMet(met);
}

}  // namespace duskvale::balance
