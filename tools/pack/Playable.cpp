#include "tools/pack/Playable.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <string>

#include "game/data/ServerRules.h"
#include "game/data/config/LevelConfig.h"
#include "game/protocol/MallKinds.h"
#include "tools/pack/WrittenTables.h"

namespace duskvale::pack {
namespace {

using engine::Json;

constexpr const char* serverRules = "../server";

// Whatever is drawn by weights needs one above 0.
void NeedWeight(WrittenTables& tables, const std::string& table, const Json& row, const char* choices,
                const char* weight) {
    const Json& list = In(row, choices);
    const auto canBeDrawn = [&](const Json& choice) { return NumberIn(choice, weight) > 0; };
    if (std::none_of(list.begin(), list.end(), canBeDrawn))
        tables.Error(table, row, choices, std::string(choices) + " needs a \"" + weight + "\" above 0");
}

void CheckBoards(WrittenTables& tables) {
    std::set<std::string> bosses, boardsWithBoss;
    for (const Json& monster : tables.sources["monster"])
        if (NumberIn(monster, "bossType") > 0) bosses.insert(Key(In(monster, "id")));
    for (const Json& board : tables.sources["mapCardCfg"]) {
        NeedWeight(tables, "mapCardCfg", board, "randomPlans", "score");
        for (const Json& node : In(board, "fixedNode")) {
            const bool isMonster = NumberIn(node, "dataType") == RandomNode::Monster && NumberIn(node, "count") > 0;
            if (isMonster && bosses.contains(Key(In(node, "dataId")))) boardsWithBoss.insert(Key(In(board, "id")));
        }
    }
    for (const Json& plan : tables.sources["plan"]) NeedWeight(tables, "plan", plan, "nodes", "score");
    // Only a boss or the last of its steps ends a level.
    EachObject(tables.sources["chapterCfg"], [&](const Json& level) {
        if (!level.contains("isBossLv")) return;
        const std::string board = Key(In(level, "mapCardCfg"));
        const bool isBossLevel = NumberIn(level, "isBossLv") > 0;
        if (isBossLevel && !boardsWithBoss.contains(board))
            tables.Error("chapterCfg", level, "mapCardCfg", "a boss's level, but the board " + board + " has no boss");
        if (isBossLevel != (NumberIn(level, "step") == 0))
            tables.Error("chapterCfg", level, "step", "a level has either steps or \"isBossLv\"");
    });
}

// A further node could neither be seen nor chosen.
void CheckMaps(WrittenTables& tables) {
    constexpr std::size_t places = 6;  // of chapterSelectWindow.json
    for (const Json& chapter : tables.sources["chapterCfg"])
        if (In(chapter, "nodes").size() > places)
            tables.Error("chapterCfg", chapter, "nodes", "a chapter's map has places for 6 nodes");
}

// "召唤券×5" gives five, and so does each choice where a reward group is sold. The titles of bundles, and of what comes
// day by day, may tell anything.
void CheckTitle(WrittenTables& tables, const Json& offer) {
    static const std::string times = "×";
    const std::string title = Key(In(offer, "title"));
    const std::size_t at = title.find(times);
    const int said = at == std::string::npos ? 0 : std::atoi(title.c_str() + at + times.size());
    const Json& items = In(offer, "items");
    const bool isBundle = items.size() != 1;
    const bool comesAtOnce = NumberIn(offer, "deliveryType") == static_cast<int>(DeliveryType::AtOnce);
    if (said == 0 || isBundle || !comesAtOnce) return;
    const Json& item = items.front();
    const bool isGroup = NumberIn(item, "type") == static_cast<int>(RewardType::Group);
    const Json& groups = In(tables.sources[serverRules], "rewardGroups");
    const Json choices = isGroup ? In(groups, Key(In(item, "id")).c_str()) : items;
    for (const Json& choice : choices) {
        const int given = NumberIn(choice, "num") * (isGroup ? NumberIn(item, "num") : 1);
        if (given != said)
            tables.Error("mallConfig", offer, "title",
                         "the title says " + std::to_string(said) + ", and it gives " + std::to_string(given));
    }
}

void CheckOffers(WrittenTables& tables) {
    for (const Json& offer : tables.sources["mallConfig"]) {
        const bool isFree = In(offer, "promotion") == 0 || NumberIn(offer, "price") <= 0;
        if (isFree && NumberIn(offer, "deliveryType") != static_cast<int>(DeliveryType::FreeGift))
            tables.Error("mallConfig", offer, "promotion",
                         "the offer costs nothing. Without a reduced price \"promotion\" is -1");
        if (In(offer, "items").empty()) tables.Error("mallConfig", offer, "items", "an offer needs \"items\"");
        CheckTitle(tables, offer);
    }
}

// A prize of each rarity that the help page names can be drawn.
void CheckLotteries(WrittenTables& tables) {
    constexpr std::size_t rarities = 5;
    for (const Json& lottery : tables.sources["lottery"]) {
        const Json& tiers = In(lottery, "tiers");
        if (tiers.size() != rarities) tables.Error("lottery", lottery, "tiers", "a lottery has 5 tiers");
        for (const Json& tier : tiers) {
            if (In(tier, "prizes").empty()) tables.Error("lottery", tier, "prizes", "a tier needs prizes");
            if (NumberIn(tier, "weight") <= 0) tables.Error("lottery", tier, "weight", "a tier needs a weight");
        }
    }
}

void CheckStamina(WrittenTables& tables) {
    const Json& most = In(tables.sources[serverRules], "staminaMax");
    const int staminaMax = most.is_number_integer() ? most.get<int>() : ServerRules().staminaMax;
    const auto check = [&](const char* table, const Json& object, const char* price) {
        if (NumberIn(object, price) > staminaMax)
            tables.Error(table, object, price,
                         std::string(price) + ": nobody has more stamina than " + std::to_string(staminaMax) +
                             ", \"staminaMax\" in server.json");
    };
    for (const Json& chapter : tables.sources["chapterCfg"]) check("chapterCfg", chapter, "cost");
    for (const char* price : {"endlessCost", "challengeCost"})
        check(serverRules, In(tables.sources[serverRules], "settings"), price);
}

// The numbers of a rune's property stand by its quality.
void CheckRunes(WrittenTables& tables) {
    const Json& runes = In(tables.sources[serverRules], "runes");
    if (runes.is_null()) return;
    const std::size_t qualities = tables.ids["fuWenUpgrade"].size();
    const auto needAll = [&](const Json& object, const char* member) {
        if (In(object, member).size() < qualities)
            tables.Error(
                serverRules, object, member,
                std::string(member) + " needs a number for each of the " + std::to_string(qualities) + " qualities");
    };
    needAll(runes, "dustBack");
    NeedWeight(tables, serverRules, runes, "rolls", "weight");
    for (const Json& roll : In(runes, "rolls")) {
        needAll(roll, "least");
        needAll(roll, "most");
    }
}

void CheckRewardGroups(WrittenTables& tables) {
    const Json& groups = In(tables.sources[serverRules], "rewardGroups");
    for (const std::string& id : tables.ids["rewardGroup"]) {
        const Json& choices = In(groups, id.c_str());
        const auto canBeDrawn = [](const Json& choice) { return !choice.contains("score") || choice["score"] > 0; };
        if (std::none_of(choices.begin(), choices.end(), canBeDrawn))
            tables.Error(serverRules, groups, id, "nothing can be drawn from the reward group " + id);
    }
    for (const Json& choices : groups) {
        if (!choices.is_array()) continue;  // where their lines are noted
        tables.Check<std::vector<RewardChoice>>(serverRules, choices, WithoutPlaces(choices));
        for (const Json& choice : choices) {
            if (NumberIn(choice, "type") == static_cast<int>(RewardType::Group))
                tables.Error(serverRules, choice, "type", "a reward group can't hold another");
        }
    }
}

}  // namespace

void CheckPlayable(WrittenTables& tables) {
    CheckBoards(tables);
    CheckMaps(tables);
    CheckOffers(tables);
    CheckLotteries(tables);
    CheckStamina(tables);
    CheckRunes(tables);
    CheckRewardGroups(tables);
}

}  // namespace duskvale::pack
