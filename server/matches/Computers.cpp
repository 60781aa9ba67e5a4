#include "server/matches/Computers.h"

#include <algorithm>
#include <iterator>

#include "game/data/config/CfgManager.h"
#include "game/data/config/RoleVo.h"
#include "server/Catalogue.h"
#include "server/Luck.h"
#include "server/handlers/RoleInfo.h"

namespace duskvale::server {
namespace {

// One of a list or a table; a blank one where there is none.
template <class List>
typename List::value_type Any(const List& list) {
    return list.empty() ? typename List::value_type() : *std::next(list.begin(), Luck(static_cast<int>(list.size())));
}

// One that nobody takes for a person.
std::string Name(const Catalogue& catalogue) {
    std::string name;
    for (const int part : {1, 2}) {
        std::vector<std::string> parts;
        for (const auto& [id, row] : catalogue.Table<NameCfg>())
            if (row.type == part) parts.push_back(row.name);
        name += Any(parts);
    }
    return name + "（电脑）";
}

}  // namespace

Matches::Entrant ComputerFor(const Catalogue& catalogue, const Matches::Entrant& player) {
    const std::vector<ComputerRule>& kinds = catalogue.Rules().matches.computers;
    const auto reached = std::count_if(kinds.begin(), kinds.end(),
                                       [&player](const ComputerRule& kind) { return kind.level <= player.role.lv; });
    const ComputerRule& kind = OrBlank(At(kinds, std::max(player.tier, static_cast<int>(reached)) - 1));
    Matches::Entrant computer;
    computer.whims = kind.whims;
    computer.deck.cardId = Any(kind.decks);
    for (const int card : computer.deck.cardId) computer.cardLevels[card] = kind.cardLevel;
    computer.tier = player.tier;
    computer.role = RoleAt(catalogue, Any(catalogue.Table<RoleVo>()).first, kind.level);
    // As much more as the player's runes, and what he has won for good, bring him: they would decide the match.
    const StartRoleInfo bare = RoleAt(catalogue, player.role.roleId, player.role.lv);
    computer.role.maxHp += player.role.maxHp - bare.maxHp;
    computer.role.nowHp = computer.role.maxHp;
    computer.role.armor += player.role.armor - bare.armor;
    computer.role.nickName = Name(catalogue);
    constexpr int avatars = 6, borders = 3;
    computer.role.avatar = catalogue.GoodsId(GoodsType::Avatar, 1 + Luck(avatars));
    computer.role.avatarBorder = catalogue.GoodsId(GoodsType::Border, 1 + Luck(borders));
    computer.role.roleBorder = Profile(catalogue.Rules().newPlayer.user).roleBorder;
    return computer;
}

}  // namespace duskvale::server
