#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/JsonMembers.h"
#include "game/data/config/Cfgm.h"
#include "game/framework/base/OrderedMap.h"
#include "game/protocol/records/DuskvaleGameConfig.h"

// The server's own rules, content/server.json: what a new player owns, prices and rewards. Each has a usual value for
// when the file leaves it out.
namespace duskvale {

// A reward that is drawn by its weight. One that names several ids is any of them.
struct RewardChoice : RewardItemVo {
    std::vector<int> ids;
    int score = 1;

    void Members(engine::JsonMembers& json) {
        RewardItemVo::Members(json);
        json("ids", ids);
        json("score", score);
    }
};

// What a new player's blocks of data hold. Records may have members that only the game knows.
struct NewPlayer {
    engine::Json user, goods, cards, roles, chapters, cardSets, runes;

    void Members(engine::JsonMembers& json) {
        json("user", user);
        json("goods", goods);
        json("cards", cards);
        json("roles", roles);
        json("chapters", chapters);
        json("cardSets", cardSets);
        json("runes", runes);
    }
};

// Games that are too old for this server are sent for a new one.
struct UpdateRule {
    // The first that may log in, as "2.4.0", and where players find it. Empty: all may.
    std::string leastVersion;
    std::string address;

    int LeastCode() const;
    void Members(engine::JsonMembers& json);
};

struct MallRules {
    // The mystery shop shows so many offers, for so many hours.
    int places = 9;
    int hours = 8;
    // What a purchase in daily shares brings each day when it does not say so itself, and its offer is gone.
    std::vector<RewardItemVo> formerShare;

    void Members(engine::JsonMembers& json) {
        json("places", engine::Within{places, 1, 100});
        json("hours", engine::Within{hours, 1, 10000});
        json("formerShare", formerShare);
    }
};

// What every so many souls bring in an hour.
struct SoulProduct : RewardItemVo {
    int souls = 1;

    void Members(engine::JsonMembers& json) {
        RewardItemVo::Members(json);
        json("souls", engine::Within{souls, 1, 1000000});
    }
};

struct SoulRules {
    // After so many without a harvest the souls stop.
    int hours = 7;
    std::vector<SoulProduct> bosses, others;

    void Members(engine::JsonMembers& json) {
        json("hours", engine::Within{hours, 1, 10000});
        json("bosses", bosses);
        json("others", others);
    }
};

// A property that a rune may gain with a star, and how much of it at each quality.
struct RuneRoll {
    int property = 0;
    int weight = 0;
    std::vector<int> least, most;

    void Members(engine::JsonMembers& json) {
        json("property", property);
        json("weight", engine::Within{weight, 0, 1000000});
        json("least", least);
        json("most", most);
    }
};

struct RuneRules {
    // For a rune that is taken apart, by its quality.
    std::vector<int> dustBack;
    // Different properties that a rune can have.
    int mostRolls = 4;
    std::vector<RuneRoll> rolls;
    std::vector<RewardItemVo> fullStarReward;

    void Members(engine::JsonMembers& json) {
        json("dustBack", dustBack);
        json("mostRolls", engine::Within{mostRolls, 1, 100});
        json("rolls", rolls);
        json("fullStarReward", fullStarReward);
    }
};

struct BossPlace {
    int chapter = 0;
    int node = 0;

    void Members(engine::JsonMembers& json) {
        json("chapter", chapter);
        json("node", node);
    }
};

struct LetterRule {
    // So long it stays.
    int days = 30;
    std::string title;
    std::string content;
    std::vector<RewardItemVo> goods;
    // It is sent once this boss is beaten, or at once.
    std::optional<BossPlace> after;

    void Members(engine::JsonMembers& json) {
        json("days", days);
        json("title", title);
        json("content", content);
        json("goods", goods);
        json("after", after);
    }
};

// A letter for who has reached that tier, or at least that place.
struct Prize : LetterRule {
    int tier = 0;
    int lastPlace = 0;

    void Members(engine::JsonMembers& json) {
        LetterRule::Members(json);
        json("tier", tier);
        json("lastPlace", lastPlace);
    }
};

// The computer players of a tier.
struct ComputerRule {
    // Of their role, and of the cards in their deck.
    int level = 1;
    int cardLevel = 1;
    // The more, the more often they take something else than the best action.
    int whims = 4;
    std::vector<std::vector<int>> decks;

    void Members(engine::JsonMembers& json) {
        json("level", level);
        json("cardLevel", cardLevel);
        json("whims", whims);
        json("decks", decks);
    }
};

struct MatchRules {
    // Of one turn; a player needs some to see the board at all.
    int turnSeconds = 30;
    int openingSeconds = 5;
    // After so long without another player a computer comes.
    int patienceSeconds = 10;
    int tierStars = 100;
    // That each new week costs.
    int weekStars = 100;
    // Points for a match, and how many save a star or bring one.
    int guard = 50;
    int guardToSave = 200;
    int guardToRise = 300;
    // By tier.
    std::vector<ComputerRule> computers;

    void Members(engine::JsonMembers& json) {
        constexpr int many = 1000000;
        json("turnSeconds", engine::Within{turnSeconds, 5, 3600});
        json("openingSeconds", engine::Within{openingSeconds, 0, 600});
        json("patienceSeconds", engine::Within{patienceSeconds, 0, 600});
        json("tierStars", engine::Within{tierStars, 2, many});
        json("weekStars", engine::Within{weekStars, 0, many});
        json("guard", engine::Within{guard, 0, many});
        json("guardToSave", engine::Within{guardToSave, 0, many});
        json("guardToRise", engine::Within{guardToRise, 0, many});
        json("computers", computers);
    }
};

// What a run is worth.
struct RunRules {
    // Otherworld cards for each level that was passed.
    int cardsPerLevel = 10;
    // Card fragments for 100 points of the run's worth, and dust for each of them.
    int fragmentsPer100 = 20;
    int dustPerFragment = 2;
    // For a victory.
    int roleFragments = 1;
    // More than that nobody can have reached.
    int maxExperience = 100000;
    int maxCardsByRunes = 100;
    int maxEndlessSteps = 5000;
    // The boss of the first chapter who opens the first endless floor.
    int firstFloorNode = 3;

    void Members(engine::JsonMembers& json) {
        constexpr int many = 1000000;
        json("cardsPerLevel", engine::Within{cardsPerLevel, 0, many});
        json("fragmentsPer100", engine::Within{fragmentsPer100, 0, many});
        json("dustPerFragment", engine::Within{dustPerFragment, 0, 1000});
        json("roleFragments", engine::Within{roleFragments, 0, many});
        json("maxExperience", engine::Within{maxExperience, 0, many});
        json("maxCardsByRunes", engine::Within{maxCardsByRunes, 0, many});
        json("maxEndlessSteps", engine::Within{maxEndlessSteps, 1, many});
        json("firstFloorNode", engine::Within{firstFloorNode, 1, 1000});
    }
};

struct ServerRules {
    int staminaMax = 100;
    DuskvaleGameConfig settings;
    std::vector<ZoneStatusVo> zones;
    // Both as they are sent, with members that the records may not know.
    engine::Json sentSettings = engine::Json::object();
    engine::Json sentZones;
    UpdateRule update;
    NewPlayer newPlayer;
    // Otherworld cards for an advertisement after a run: any of these numbers.
    std::vector<int> adCards;
    MallRules mall;
    SoulRules souls;
    RuneRules runes;
    OrderedMap<int, LetterRule> letters;
    // Brings what an offer of the mall gives day by day. Its goods are the offer's.
    LetterRule dailyShare{30, "每日馈赠", "", {}, {}};
    // When a week ends.
    std::vector<Prize> endlessWeek, matchTiers, matchWeek;
    // When a day begins.
    std::vector<Prize> strengthDay, endlessDay;
    // Group to its list of RewardChoice, which are sent as they are written.
    OrderedMap<int, engine::Json> rewardGroups;
    MatchRules matches;
    RunRules run;

    void Members(engine::JsonMembers& json);
};

}  // namespace duskvale
