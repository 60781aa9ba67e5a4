#include "tools/balance/Trials.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <iterator>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "game/data/config/DailyChallengeCfg.h"
#include "game/protocol/records/RunStart.h"
#include "server/Catalogue.h"
#include "tools/balance/PlayedRun.h"
#include "tools/balance/Processes.h"
#include "tools/balance/Reports.h"

namespace duskvale::balance {

void Trials(const server::Catalogue& catalogue, int firstSeed, int runs, int processes) {
    static constexpr Mind minds[] = {Mind::Random, Mind::Greedy, Mind::Thinking};
    std::vector<std::function<engine::Json()>> jobs;
    for (const auto& [id, challenge] : catalogue.Table<DailyChallengeCfg>()) {
        for (const Mind mind : minds) {
            for (int seed = firstSeed; seed < firstSeed + runs; ++seed) {
                jobs.push_back([id = id, mind, seed] {
                    GameStartResult start;
                    start.gameId = start.chapter = 1;
                    start.gameMode = GameMode::DailyChallenge;
                    start.mapNo = id;
                    start.seed = seed;
                    // For those that leave the choice.
                    start.roleInfos.emplace_back().roleId = 1;
                    return engine::ToJson(Play(start, mind));
                });
            }
        }
    }
    const std::vector<engine::Json> results = InProcesses(processes, jobs);
    std::printf("Won by random, greedy and thinking players (%%), and steps and HP left of the last\n");
    std::set<std::string> met;
    auto next = results.begin();
    for (const auto& [id, challenge] : catalogue.Table<DailyChallengeCfg>()) {
        std::printf("%3d", id);
        for (std::size_t mind = 0; mind < std::size(minds); ++mind) {
            int won = 0, steps = 0, hp = 0, stuck = 0;
            for (int i = 0; i < runs; ++i) {
                const auto run = engine::FromJson<PlayedRun>(*next++);
                met.insert(run.met.begin(), run.met.end());
                steps += run.steps;
                stuck += run.end == PlayedRun::Stuck || run.end == PlayedRun::Endless;
                if (run.end != PlayedRun::Won) continue;
                ++won;
                hp += run.hp;
            }
            std::printf(" %5d", 100 * won / runs);
            if (mind + 1 == std::size(minds))
                std::printf("  %4d steps, %2d HP, %d%% stuck", steps / runs, hp / std::max(won, 1), 100 * stuck / runs);
        }
        std::printf("  %s\n", challenge.name.c_str());
    }
    PrintNeverMet(met);
}

}  // namespace duskvale::balance
