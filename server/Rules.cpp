#include "server/Rules.h"

#include <stdexcept>
#include <string>

#include "server/Catalogue.h"

namespace duskvale::server {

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
