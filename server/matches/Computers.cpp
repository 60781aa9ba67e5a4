#include "server/matches/Computers.h"

#include "server/Catalogue.h"
#include "server/Luck.h"
#include "server/handlers/RoleInfo.h"

namespace duskvale::server {
namespace {

using engine::Json;

const Json& Any(const Json& list) {
    return At(list, list.empty() ? 0 : Luck(static_cast<int>(list.size())));
}

// One that nobody takes for a person.
std::string Name(const Catalogue& catalogue) {
    std::string name;
    for (const int part : {1, 2}) {
        Json parts = Json::array();
        for (const Json& row : catalogue.Table("names"))
            if (IntOf(row, "type") == part) parts.push_back(row["name"]);
        if (!parts.empty()) name += Any(parts).get<std::string>();
    }
    return name + "（电脑）";
}

}  // namespace

Matches::Entrant ComputerOfTier(const Catalogue& catalogue, int tier) {
    const Json& kind = At(MemberOf(MemberOf(catalogue.Rules(), "matches"), "computers"), tier - 1);
    Matches::Entrant computer;
    computer.whims = IntOf(kind, "whims", 4);
    if (const Json& deck = Any(MemberOf(kind, "decks")); deck.is_array()) engine::FromJson(deck, computer.deck.cardId);
    computer.tier = tier;
    computer.role = RoleAt(catalogue, IntOf(Any(catalogue.Table("role")), "id"), IntOf(kind, "level", 1));
    computer.role.nickName = Name(catalogue);
    constexpr int avatars = 6, borders = 3;
    computer.role.avatar = catalogue.GoodsId(GoodsType::Avatar, 1 + Luck(avatars));
    computer.role.avatarBorder = catalogue.GoodsId(GoodsType::Border, 1 + Luck(borders));
    computer.role.roleBorder = IntOf(MemberOf(MemberOf(catalogue.Rules(), "newPlayer"), "user"), "roleBorder");
    return computer;
}

}  // namespace duskvale::server
