#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <stdexcept>
#include <string>

#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/data/config/GameConfig.h"
#include "game/framework/base/Tools.h"
#include "game/framework/save/GlobalData.h"
#include "server/Catalogue.h"
#include "tools/balance/Floors.h"
#include "tools/balance/Processes.h"
#include "tools/balance/Reports.h"
#include "tools/balance/Rivals.h"
#include "tools/balance/Trials.h"

namespace duskvale::balance {
namespace {

using engine::Json;

constexpr const char* usage =
    "duskvale-balance table|journey|endless|trials|rivals [options]\n"
    "Plays the game by its packed tables, to show how hard it is and how a player grows.\n"
    "  table            every node at every difficulty, with what a player owns by then\n"
    "  journey          how newcomers get on day by day\n"
    "  endless          how far players come on the endless floors\n"
    "  trials           the daily challenges\n"
    "  rivals           what so many players have reached by themselves, as the table \"rivals\"\n"
    "  --runs N         runs of each kind of player at a place (60)\n"
    "  --seed N         the first seed of a table's or a trial's runs (1)\n"
    "  --place C-N      only the nodes that begin so, such as 2-1 or 2-\n"
    "  --difficulty N   only that one: 0 normal, 1 nightmare, 2 hell\n"
    "  --players N      newcomers who set out (9)\n"
    "  --days N         how long they play (30)\n"
    "  --processes N    (3)\n"
    "  --content FOLDER with config.json and server.json (build/content)\n";

struct Options {
    std::string what;
    std::string place;
    std::string content = "build/content";
    int difficulty = -1;  // all
    int runs = 60;
    int seed = 1;
    int players = 9;
    int days = 30;
    int processes = 3;
};

Options ReadOptions(int count, char** arguments) {
    Options options;
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (name == "table" || name == "journey" || name == "endless" || name == "trials" || name == "rivals") {
            options.what = name;
            continue;
        }
        if (++i == count) throw std::invalid_argument(name + " is unknown or needs a value");
        const std::string value = arguments[i];
        if (name == "--place") {
            options.place = value;
        } else if (name == "--content") {
            options.content = value;
        } else if (name == "--difficulty") {
            options.difficulty = std::stoi(value);
        } else if (name == "--runs") {
            options.runs = std::stoi(value);
        } else if (name == "--seed") {
            options.seed = std::stoi(value);
        } else if (name == "--players") {
            options.players = std::stoi(value);
        } else if (name == "--days") {
            options.days = std::stoi(value);
        } else if (name == "--processes") {
            options.processes = std::stoi(value);
        } else {
            throw std::invalid_argument("unknown option " + name);
        }
    }
    return options;
}

Json ReadJson(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + " cannot be read");
    return Json::parse(file);
}

std::vector<Journey> TravelAll(const server::Catalogue& catalogue, const Options& options) {
    const std::vector<std::function<Json()>> jobs(static_cast<std::size_t>(options.players),
                                                  [&] { return engine::ToJson(Travel(catalogue, options.days)); });
    std::vector<Journey> journeys;
    for (const Json& journey : InProcesses(options.processes, jobs))
        journeys.push_back(engine::FromJson<Journey>(journey));
    return journeys;
}

// What the middle one of the players who came there owned; at a place that nobody saw, what was owned at the last one.
std::map<Place, Belongings> OwnedAt(const std::vector<Place>& places, const std::vector<Journey>& journeys) {
    std::map<Place, Belongings> owned;
    Belongings last;
    for (const Place& place : places) {
        std::vector<const Belongings*> all;
        for (const Journey& journey : journeys) {
            for (const Stop& stop : journey.stops)
                if (stop.place == place) all.push_back(&stop.owned);
        }
        const auto worth = [](const Belongings* belongings) {
            int sum = 10 * belongings->role.lv;
            for (const int card : belongings->deck) sum += belongings->cardLevels.at(card);
            return sum;
        };
        std::sort(all.begin(), all.end(), [&](const auto* a, const auto* b) { return worth(a) < worth(b); });
        if (!all.empty()) last = *all[all.size() / 2];
        owned[place] = last;
    }
    return owned;
}

// Other cards with each seed, so that all that a player owns is met.
std::vector<int> AnyDeck(const GameStartResult& start, int seed) {
    std::vector<int> owned;
    for (const auto& [card, level] : start.player.cardLevels)
        if (level > 0) owned.push_back(card);
    const auto size = std::min(start.cardIds.size(), owned.size());
    std::rotate(owned.begin(), owned.begin() + static_cast<long>(static_cast<std::size_t>(seed) * size % owned.size()),
                owned.end());
    owned.resize(size);
    return owned;
}

void Table(const server::Catalogue& catalogue, const Options& options) {
    std::vector<Place> places = AllPlaces(catalogue);
    const std::map<Place, Belongings> owned = OwnedAt(places, TravelAll(catalogue, options));
    std::erase_if(places, [&](const Place& place) {
        const std::string name = std::to_string(place.chapter) + "-" + std::to_string(place.node);
        return !name.starts_with(options.place) || (options.difficulty >= 0 && place.difficulty != options.difficulty);
    });
    std::vector<PlaceRuns> cells;
    for (const Place& place : places)
        for (const Mind mind : {Mind::Random, Mind::Greedy, Mind::Thinking}) cells.push_back({place, mind, {}});
    std::vector<std::function<Json()>> jobs;
    for (int seed = options.seed; seed < options.seed + options.runs; ++seed) {
        for (const PlaceRuns& cell : cells) {
            jobs.push_back([&cell, &owned, seed] {
                GameStartResult start = owned.at(cell.place).Start(cell.place, seed);
                if (cell.mind == Mind::Random) start.cardIds = AnyDeck(start, seed);
                return engine::ToJson(Play(start, cell.mind));
            });
        }
    }
    const std::vector<Json> runs = InProcesses(options.processes, jobs);
    for (std::size_t i = 0; i < runs.size(); ++i)
        cells[i % cells.size()].runs.push_back(engine::FromJson<PlayedRun>(runs[i]));
    PrintPlaces(cells);
}

void Main(const Options& options) {
    engine::Log::SetReceiver([](engine::LogKind kind, const std::string& text, const std::string&) {
        if (kind == engine::LogKind::Exception) std::cerr << text << '\n';
    });
    engine::Clock::Hold(1'700'000'000'000);
    const Json tables = ReadJson(options.content + "/config.json");
    GameConfig::ParseCfg(Tools::EncodeStringData(tables, true));
    GlobalData::Instance = std::make_shared<GlobalData>();
    GlobalData::Instance->nowUserId = 1;
    OpenBoard();
    const server::Catalogue catalogue(tables, ReadJson(options.content + "/server.json"));
    if (options.what == "journey")
        PrintJourneys(TravelAll(catalogue, options));
    else if (options.what == "endless")
        Floors(catalogue, OwnedAt(AllPlaces(catalogue), TravelAll(catalogue, options)), options.runs,
               options.processes);
    else if (options.what == "trials")
        Trials(catalogue, options.seed, options.runs, options.processes);
    else if (options.what == "rivals")
        Rivals(catalogue, options.players, options.days, options.processes);
    else
        Table(catalogue, options);
}

}  // namespace
}  // namespace duskvale::balance

int main(int count, char** arguments) {
    try {
        const auto options = duskvale::balance::ReadOptions(count, arguments);
        if (options.what.empty()) {
            std::cout << duskvale::balance::usage;
            return 0;
        }
        duskvale::balance::Main(options);
        std::cout.flush();
        std::fflush(stdout);
        // The run's model outlives the tables that it was made from.
        std::_Exit(0);
    } catch (const std::exception& error) {
        std::cerr << "duskvale-balance: " << error.what() << "\n";
        return 1;
    }
}
