#pragma once
#include <map>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/protocol/records/RankRecords.h"
#include "game/protocol/records/RunStart.h"

namespace duskvale::server {
class Catalogue;
}

namespace duskvale::balance {

struct Place {
    int chapter = 1;
    int node = 1;
    int difficulty = 0;
    auto operator<=>(const Place&) const = default;

    void Members(engine::JsonMembers& json) {
        json("chapter", chapter);
        json("node", node);
        json("difficulty", difficulty);
    }
};

// All nodes of all chapters at all difficulties, in the order in which a player comes to them.
std::vector<Place> AllPlaces(const server::Catalogue& catalogue);

// What a player takes into a run.
struct Belongings {
    StartRoleInfo role;
    std::vector<int> deck;
    std::map<int, int> cardLevels;

    GameStartResult Start(const Place& place, int seed) const;
    void Members(engine::JsonMembers& json) {
        json("role", role);
        json("deck", deck);
        json("cardLevels", cardLevels);
    }
};

// A place that a player has come to.
struct Stop {
    Place place;
    int day = 0;
    int tries = 0;
    bool isWon = false;
    // On arrival.
    Belongings owned;

    void Members(engine::JsonMembers& json) {
        json("place", place);
        json("day", day);
        json("tries", tries);
        json("isWon", isWon);
        json("owned", owned);
    }
};

// Where a player stands in the evening.
struct Evening {
    int runs = 0;
    // So far, as all counts here. Without the gifts.
    int purchases = 0;
    int cardSteps = 0;
    int roleSteps = 0;
    int runeStars = 0;
    double minutes = 0;
    // Nodes at each difficulty.
    std::vector<int> won = {0, 0};
    // The highest first.
    std::vector<int> roleLevels;
    int cards = 0;
    // Of the deck's cards.
    double cardLevel = 0;
    std::map<int, int> goods;

    void Members(engine::JsonMembers& json) {
        json("runs", runs);
        json("purchases", purchases);
        json("cardSteps", cardSteps);
        json("roleSteps", roleSteps);
        json("runeStars", runeStars);
        json("minutes", minutes);
        json("won", won);
        json("roleLevels", roleLevels);
        json("cards", cards);
        json("cardLevel", cardLevel);
        json("goods", goods);
    }
};

struct Journey {
    std::vector<Stop> stops;
    std::vector<Evening> evenings;
    // In the end.
    Belongings owned;
    RankResults results;

    void Members(engine::JsonMembers& json) {
        json("stops", stops);
        json("evenings", evenings);
        json("owned", owned);
        json("results", results);
    }
};

// A newcomer plays twice a day, always the farthest place that is open, takes what the server gives, pays for every
// upgrade as soon as he can, and buys what he lacks for the next ones.
Journey Travel(const server::Catalogue& catalogue, int days);

}  // namespace duskvale::balance
