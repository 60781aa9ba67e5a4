#include "server/Rules.h"

#include <regex>
#include <stdexcept>
#include <string>

#include "server/Catalogue.h"

namespace duskvale::server {
namespace {

using engine::Json;

struct Setting {
    // The part of the file that holds it; none for the file itself.
    const char* part;
    const char* name;
    int usual;
    int least;
    int most;
};

constexpr int many = 1000000, day = 86400;

constexpr Setting numbers[] = {
    {"", "staminaMax", 100, 1, many},
    {"settings", "hunHuoInterval", 300, 1, day},
    {"settings", "endlessCost", 10, 0, many},
    {"settings", "challengeCost", 10, 0, many},
    {"settings", "cardSetMaxCount", 6, 1, 100},
    {"settings", "mallRefreshCost", 20, 0, many},
    {"settings", "mallRefreshCostGoodId", 15, 1, many},
    {"settings", "maxChapter", 5, 1, 1000},
    {"settings", "hunHuoAdCd", 300, 0, day},
    {"settings", "zuanshiAdCd", 300, 0, day},
    {"settings", "hunHuoAdRewardCount", 10, 0, many},
    {"settings", "zuanshiAdRewardCount", 10, 0, many},
    {"settings", "adLimit", 5, 0, many},
    {"settings", "mallMaxLevel", 5, 1, 1000},
    {"settings", "pvpRounds", 25, 1, 200},
    {"settings", "hunhuoMallId", 0, 0, many},
    {"settings", "zh1MallId", 0, 0, many},
    {"settings", "zh5MallId", 0, 0, many},
    {"settings", "hunhuoFreeCount", 5, 0, many},
    {"settings", "storeRefreshBaseCost", 1, 0, 10000},
    {"settings", "lotteryDayMax", 100, 0, many},
    {"mall", "places", 9, 1, 100},
    {"mall", "hours", 8, 1, 10000},
    {"souls", "hours", 7, 1, 10000},
    {"runes", "mostRolls", 4, 1, 100},
    // Of one turn; a player needs some to see the board at all.
    {"matches", "turnSeconds", 30, 5, 3600},
    {"matches", "openingSeconds", 5, 0, 600},
    // After so long without another player a computer comes.
    {"matches", "patienceSeconds", 10, 0, 600},
    {"matches", "tierStars", 100, 2, many},
    {"matches", "weekStars", 100, 0, many},
    {"matches", "guard", 50, 0, many},
    {"matches", "guardToSave", 200, 0, many},
    {"matches", "guardToRise", 300, 0, many},
    {"run", "cardsPerLevel", 10, 0, many},
    {"run", "fragmentsPer100", 20, 0, many},
    {"run", "dustPerFragment", 2, 0, 1000},
    {"run", "roleFragments", 1, 0, many},
    {"run", "maxExperience", 100000, 0, many},
    {"run", "maxCardsByRunes", 100, 0, many},
    {"run", "maxEndlessSteps", 5000, 1, many},
    {"run", "firstFloorNode", 3, 1, 1000},
};

[[noreturn]] void Refuse(const std::string& what) {
    throw std::runtime_error("the server's rules: " + what);
}

void Complete(Json& rules, const Setting& setting) {
    const bool isInPart = *setting.part != '\0';
    Json& part = isInPart ? rules[setting.part] : rules;
    Json& value = part[setting.name];
    if (value.is_null()) value = setting.usual;
    if (value.is_number_integer() && value >= setting.least && value <= setting.most) return;
    Refuse((isInPart ? std::string(setting.part) + "." : "") + setting.name + " is " + value.dump() +
           " and must be a whole number from " + std::to_string(setting.least) + " to " + std::to_string(setting.most));
}

// An hour of the day, from "00:00" to "24:00".
void CompleteHour(Json& settings, const char* name, const char* usual) {
    Json& value = settings[name];
    if (value.is_null()) value = usual;
    static const std::regex hour("([01][0-9]|2[0-3]):[0-5][0-9]|24:00");
    if (!value.is_string() || !std::regex_match(value.get<std::string>(), hour))
        Refuse(std::string("settings.") + name + " is " + value.dump() + " and must be a time like \"08:30\"");
}

}  // namespace

Json WholeRules(Json rules) {
    if (!rules.is_object()) Refuse("they are no object");
    for (const char* part :
         {"settings", "newPlayer", "mall", "souls", "runes", "letters", "rewardGroups", "matches", "run"})
        if (rules.contains(part) && !rules[part].is_object()) Refuse(std::string(part) + " must be an object");
    for (const char* part : {"zones", "adCards", "endlessWeek", "matchTiers", "matchWeek"})
        if (rules.contains(part) && !rules[part].is_array()) Refuse(std::string(part) + " must be a list");
    // Without them nobody could play.
    for (const char* part : {"zones", "newPlayer"})
        if (MemberOf(rules, part).empty()) Refuse(std::string(part) + " is missing");
    for (const Setting& setting : numbers) Complete(rules, setting);
    CompleteHour(rules["settings"], "pvpOpenStart", "00:00");
    CompleteHour(rules["settings"], "pvpOpenEnd", "24:00");
    return rules;
}

void CheckRules(const Catalogue& catalogue) {
    std::string missing;
    const auto need = [&](const char* table, int id) {
        if (catalogue.Row(table, id).is_null()) missing += std::string(" ") + table + " " + std::to_string(id);
    };
    const engine::Json& start = MemberOf(catalogue.Rules(), "newPlayer");
    for (const auto& [member, table] :
         {std::pair{"goods", "goods"}, {"cards", "card"}, {"roles", "role"}, {"chapters", "chapterCfg"}}) {
        for (const auto& [id, value] : MemberOf(start, member).items()) need(table, std::stoi(id));
    }
    for (const engine::Json& set : MemberOf(start, "cardSets")) {
        for (const engine::Json& card : MemberOf(set, "cardId")) {
            const int id = card.get<int>();
            if (MemberOf(MemberOf(start, "cards"), std::to_string(id).c_str()).is_null()) need("owned card", id);
        }
    }
    for (const char* kind : {"bosses", "others"}) {
        for (const engine::Json& item : MemberOf(MemberOf(catalogue.Rules(), "souls"), kind))
            need("goods", IntOf(item, "id"));
    }
    const auto needAll = [&](const engine::Json& items) {
        for (const engine::Json& item : items) {
            const int group = static_cast<RewardType>(IntOf(item, "type")) == RewardType::Group ? IntOf(item, "id") : 0;
            if (group != 0) {
                if (MemberOf(MemberOf(catalogue.Rules(), "rewardGroups"), std::to_string(group).c_str()).is_null())
                    missing += " reward group " + std::to_string(group);
                continue;
            }
            const char* table = IntOf(item, "type") == static_cast<int>(GoodsType::Rune) ? "fuwen" : "goods";
            for (const engine::Json& id : MemberOf(item, "ids")) need(table, id.get<int>());
            if (const int id = IntOf(item, "id")) need(table, id);
        }
    };
    for (const engine::Json& group : MemberOf(catalogue.Rules(), "rewardGroups")) needAll(group);
    for (const engine::Json& letter : MemberOf(catalogue.Rules(), "letters")) {
        needAll(MemberOf(letter, "goods"));
        const engine::Json& after = MemberOf(letter, "after");
        const int chapter = IntOf(after, "chapter"), node = IntOf(after, "node");
        if (!after.is_null() && catalogue.Node(chapter, node).is_null())
            missing += " node " + std::to_string(chapter) + "-" + std::to_string(node);
    }
    for (const char* prizes : {"endlessWeek", "matchTiers", "matchWeek"})
        for (const engine::Json& prize : MemberOf(catalogue.Rules(), prizes)) needAll(MemberOf(prize, "goods"));
    for (const engine::Json& computer : MemberOf(MemberOf(catalogue.Rules(), "matches"), "computers")) {
        for (const engine::Json& deck : MemberOf(computer, "decks"))
            for (const engine::Json& card : deck) need("card", card.get<int>());
    }
    const engine::Json& settings = MemberOf(catalogue.Rules(), "settings");
    for (const char* offer : {"hunhuoMallId", "zh1MallId", "zh5MallId"}) {
        if (const int id = IntOf(settings, offer)) need("mallConfig", id);
    }
    if (!missing.empty()) throw std::runtime_error("the server's rules name what the tables lack:" + missing);
}

}  // namespace duskvale::server
