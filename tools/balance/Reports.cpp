/*
 * Prints what the computer players have measured as plain text tables. PrintJourneys shows the
 * goods and progress of each day and then the places where journeys stopped; PrintPlaces shows one
 * row for each place and then what was met and what never was. Many players become one number
 * through Middle, Mean or Percent, and the keys that PlayedRun gathers are turned back into names
 * by the card tables. The key letters must therefore stay the same here and in PlayedRun.cpp.
 */
#include "tools/balance/Reports.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <set>

#include "game/data/config/CardTables.h"
#include "game/data/config/CfgManager.h"
#include "game/data/config/JiYiCfgManager.h"
#include "game/rules/cards/RoleCrystalUtils.h"

namespace duskvale::balance {
namespace {

// Takes a copy, as it sorts. Of an even number of values it gives the upper middle one: 3 for 1,
// 2, 3, 4.
double Middle(std::vector<double> values) {
    if (values.empty()) return 0;
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

// The difficulty is used as an index and must be 0, 1 or 2; chapter 2, node 3 and difficulty 1
// give "2-3 nightmare".
std::string NameOf(const Place& place) {
    constexpr const char* difficulties[] = {"", " nightmare", " hell"};
    return std::to_string(place.chapter) + "-" + std::to_string(place.node) + difficulties[place.difficulty];
}

// Both ends count, and missing ids add nothing: from 21 to 25, the goods {21: 4, 24: 3, 30: 9}
// give 7.
double Sum(const std::map<int, int>& goods, int first, int last) {
    double sum = 0;
    for (auto it = goods.lower_bound(first); it != goods.end() && it->first <= last; ++it) sum += it->second;
    return sum;
}

void PrintEvenings(const std::vector<Journey>& journeys) {
    struct Column {
        const char* name;
        std::function<double(const Evening&)> value;
    };
    // Goods by their ids.
    const auto goods = [](int first, int last) {
        // Captures by value, since the function is called long after `first` and `last` of this
        // call are gone.
        return [=](const Evening& evening) { return Sum(evening.goods, first, last); };
    };
    // Players who do not have that many roles yet count as 0.
    const auto role = [](std::size_t place) {
        return
            [=](const Evening& evening) { return evening.roleLevels.size() > place ? evening.roleLevels[place] : 0; };
    };
    // The heading and the rows both walk this list, so a new column needs only an entry here.
    const Column columns[] = {
        {"runs", [](const Evening& e) { return e.runs; }},
        {"minutes", [](const Evening& e) { return e.minutes; }},
        {"normal", [](const Evening& e) { return e.won[0]; }},
        {"nightmare", [](const Evening& e) { return e.won[1]; }},
        {"role", role(0)},
        {"second", role(1)},
        {"third", role(2)},
        {"role steps", [](const Evening& e) { return e.roleSteps; }},
        {"cards", [](const Evening& e) { return e.cards; }},
        {"card level", [](const Evening& e) { return e.cardLevel; }},
        {"card steps", [](const Evening& e) { return e.cardSteps; }},
        {"rune stars", [](const Evening& e) { return e.runeStars; }},
        {"bought", [](const Evening& e) { return e.purchases; }},
        {"otherworld", goods(2, 2)},
        {"experience", goods(10, 10)},
        {"food dust", goods(12, 12)},
        {"prop dust", goods(13, 13)},
        {"equip dust", goods(14, 14)},
        {"magic dust", goods(16, 16)},
        {"rune dust", goods(80, 80)},
        {"diamonds", goods(15, 15)},
        {"role parts", goods(21, 25)},
        {"tickets", goods(79, 79)},
        {"card parts", goods(101, 199)},
    };
    std::printf("What players have in the evening (the middle one of %zu)\n%4s", journeys.size(), "day");
    for (const Column& column : columns) std::printf(" %10s", column.name);
    // The first journey sets the number of days: there must be one, and the others need at least
    // as many evenings.
    for (std::size_t day = 0; day < journeys.front().evenings.size(); ++day) {
        std::printf("\n%4zu", day + 1);
        for (const Column& column : columns) {
            std::vector<double> values;
            // Each column has its own middle, so a row need not describe any single player.
            for (const Journey& journey : journeys) values.push_back(column.value(journey.evenings[day]));
            // Made a string so that the text is compared and not the pointers. Only this column
            // gets a decimal.
            std::printf(" %10.*f", column.name == std::string("card level") ? 1 : 0, Middle(values));
        }
    }
    std::printf("\n");
}

void PrintStops(const std::vector<Journey>& journeys) {
    std::printf("\n%-16s %8s %6s %6s %11s %11s\n", "place", "won by", "tries", "day", "role level", "card level");
    // With the difficulty first in the key, all places of one difficulty are listed before those
    // of the next. The pointers lead into `journeys`, which outlives the map.
    std::map<std::pair<int, Place>, std::vector<const Stop*>> places;
    for (const Journey& journey : journeys) {
        for (const Stop& stop : journey.stops) places[{stop.place.difficulty, stop.place}].push_back(&stop);
    }
    for (const auto& [key, stops] : places) {
        std::vector<double> days, roles, cards;
        int won = 0, tries = 0;
        for (const Stop* stop : stops) {
            won += stop->isWon;
            tries += stop->tries;
            days.push_back(stop->day);
            roles.push_back(stop->owned.role.lv);
            double sum = 0;
            // Every card of the deck needs a level, as at() throws for one that is missing.
            for (const int card : stop->owned.deck) sum += stop->owned.cardLevels.at(card);
            cards.push_back(sum / static_cast<double>(stop->owned.deck.size()));
        }
        // Wins are set against all journeys, tries only against the stops here: with 10 journeys
        // and 8 stops, 7 wins and 20 tries print as 7 of 10 and 2.5.
        std::printf("%-16s %3d of %zu %6.1f %6.0f %11.0f %11.1f\n", NameOf(key.second).c_str(), won, journeys.size(),
                    static_cast<double>(tries) / static_cast<double>(stops.size()), Middle(days), Middle(roles),
                    Middle(cards));
    }
}

// Needs at least one run, as it divides by their number. The share is cut off, not rounded: 2 of 3
// runs give 66.
int Percent(const std::vector<PlayedRun>& runs, PlayedRun::End end) {
    const auto count = std::count_if(runs.begin(), runs.end(), [&](const PlayedRun& run) { return run.end == end; });
    return static_cast<int>(100 * count / static_cast<long>(runs.size()));
}

double Mean(const std::vector<PlayedRun>& runs, const std::function<double(const PlayedRun&)>& value) {
    double sum = 0;
    for (const PlayedRun& run : runs) sum += value(run);
    // No runs give 0, which PrintPlace relies on when nobody has won.
    return runs.empty() ? 0 : sum / static_cast<double>(runs.size());
}

// A card, monster or affix by its key in PlayedRun::met.
std::string NameOf(const std::string& key) {
    // Has to come before the look at the first letter, or "tag" would be taken for an affix with
    // the id "ag".
    if (key.empty() || key == "tag") return key;
    // The ids of affixes are text; those of monsters and cards are numbers.
    if (key[0] == 't') return CardTables::GetTag(key.substr(1))->tagName;
    const int id = std::stoi(key.substr(1));
    return key[0] == 'm' ? CardTables::GetMonster(id)->monsterName : CardTables::GetCard(id).cardName;
}

std::string Killers(const std::vector<PlayedRun>& runs) {
    std::map<std::string, int> counts;
    for (const PlayedRun& run : runs)
        if (run.end == PlayedRun::Died) ++counts[run.killer];
    std::vector<std::pair<int, std::string>> sorted;
    // Negative counts bring the most frequent killer to the front of an ascending sort, and equal
    // counts follow the order of their keys. Three deaths each by "m7" and "c4" and one by "tag"
    // are sorted as c4, m7, tag.
    for (const auto& [killer, count] : counts) sorted.emplace_back(-count, killer);
    std::sort(sorted.begin(), sorted.end());
    std::string text;
    for (std::size_t i = 0; i < std::min<std::size_t>(3, sorted.size()); ++i)
        text += " " + NameOf(sorted[i].second) + " " + std::to_string(-sorted[i].first);
    return text;
}

void PrintPlace(const PlaceRuns& random, const PlaceRuns& greedy, const PlaceRuns& thinking) {
    const std::vector<PlayedRun>& runs = thinking.runs;
    // HP left are averaged over won runs only, as the lost ones would pull the share down.
    std::vector<PlayedRun> won;
    std::copy_if(runs.begin(), runs.end(), std::back_inserter(won),
                 [](const PlayedRun& run) { return run.end == PlayedRun::Won; });
    // Joined over the runs, so that a monster met in five of them counts as one kind.
    std::set<std::string> met;
    for (const PlayedRun& run : runs) met.insert(run.met.begin(), run.met.end());
    const auto kinds = [&met](char kind) {
        return std::count_if(met.begin(), met.end(), [kind](const std::string& key) { return key[0] == kind; });
    };
    // The shares below divide mean by mean, so long runs weigh more: 10 of 100 decisions in one
    // run and 0 of 20 in another give 5 / 60, about 8%. The lower bound of 1 avoids dividing by
    // zero.
    const double decisions = Mean(runs, [](const PlayedRun& run) { return run.decisions; });
    std::printf("%-16s %5d %5d %5d %6.0f %6.0f%% %6.0f%% %5.0f%% %5.1f %6d%% %6d%% %6d%% %6ld %5ld  %s\n",
                NameOf(thinking.place).c_str(), Percent(random.runs, PlayedRun::Won),
                Percent(greedy.runs, PlayedRun::Won), Percent(runs, PlayedRun::Won),
                Mean(runs, [](const PlayedRun& run) { return run.steps; }),
                100 * Mean(won, [](const PlayedRun& run) { return static_cast<double>(run.hp) / run.maxHp; }),
                100 * Mean(runs, [](const PlayedRun& run) { return run.mattered; }) / std::max(decisions, 1.0),
                100 * Mean(runs, [](const PlayedRun& run) { return run.blind; }) / std::max(decisions, 1.0),
                Mean(runs, [](const PlayedRun& run) { return run.handCards; }), Percent(runs, PlayedRun::Stuck),
                Percent(greedy.runs, PlayedRun::Stuck), Percent(runs, PlayedRun::Endless), kinds('m'), kinds('c'),
                Killers(runs).c_str());
}

// Looks at the runs of all players, not only the thinking ones.
void PrintMet(const std::vector<PlaceRuns>& cells) {
    std::set<std::string> ever;
    std::map<std::pair<int, int>, std::set<std::string>> monsters;
    for (const PlaceRuns& cell : cells) {
        for (const PlayedRun& run : cell.runs) {
            ever.insert(run.met.begin(), run.met.end());
            // The difficulty is left out of the key, so a node's monsters are gathered over all
            // its difficulties. They are sorted as text, "m10" before "m2".
            for (const std::string& key : run.met)
                if (key[0] == 'm') monsters[{cell.place.chapter, cell.place.node}].insert(key);
        }
    }
    std::printf("\nMonsters met\n");
    for (const auto& [node, keys] : monsters) {
        std::printf("%d-%d ", node.first, node.second);
        for (const std::string& key : keys) std::printf(" %s", NameOf(key).c_str());
        std::printf("\n");
    }
    PrintNeverMet(ever);
}

}  // namespace

void PrintJourneys(const std::vector<Journey>& journeys) {
    PrintEvenings(journeys);
    PrintStops(journeys);
}

// Walks the whole tables and prints what `met` lacks, so an entry that is new in a table appears
// here by itself until somebody meets it.
void PrintNeverMet(const std::set<std::string>& met) {
    const auto list = [&met](const std::string& key, const std::string& name) {
        // The number in brackets is the key without its letter.
        if (!met.contains(key)) std::printf(" %s (%s)", name.c_str(), key.substr(1).c_str());
    };
    std::printf("\nNever met\nmonsters:");
    for (const auto& [id, row] : CardTables::AllMonsters()) list("m" + std::to_string(id), row.monsterName);
    std::printf("\ncards:");
    for (const auto& [id, row] : CardTables::AllCards()) list("c" + std::to_string(id), row.cardName);
    std::printf("\naffixes:");
    for (const auto& [id, row] : CardTables::AllTags()) list("t" + id, row.tagName);
    std::printf("\nachievements:");
    for (const auto& [id, row] : CfgManager::GetAllAchieve()) list("a" + std::to_string(id), row.name);
    std::printf("\nfragments:");
    for (const auto& [id, row] : JiYiCfgManager::Init()) list("f" + std::to_string(id), row.originRemark);
    std::printf("\nformulas:");
    // The formula's own Id makes the key, not the key of the map, as Pockets notes formulas by id.
    for (const auto& [key, row] : RoleCrystalUtils::AllFormula) list("x" + std::to_string(row.Id), row.Remark);
    std::printf("\n");
}

void PrintPlaces(const std::vector<PlaceRuns>& cells) {
    std::printf("Won by random, greedy and thinking players (%%); the rest is of the thinking ones, who lose to:\n");
    std::printf("%-16s %5s %5s %5s %6s %7s %7s %6s %5s %7s %7s %7s %6s %5s\n", "place", "rand", "greed", "think",
                "steps", "HP left", "matters", "blind", "hand", "stuck", "(greed)", "endless", "mons.", "cards");
    // The cells must come in threes for the same place: random, greedy, thinking. Adding 2 to `i`,
    // instead of taking it from the unsigned size, also holds for an empty list; of 7 cells the
    // last gets no row, though PrintMet still counts it.
    for (std::size_t i = 0; i + 2 < cells.size(); i += 3) PrintPlace(cells[i], cells[i + 1], cells[i + 2]);
    PrintMet(cells);
}

}  // namespace duskvale::balance
