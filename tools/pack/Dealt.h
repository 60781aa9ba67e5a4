#pragma once
#include <map>
#include <set>
#include <string>

#include "engine/base/Json.h"
#include "game/data/ids/CardIds.h"
#include "game/data/ids/MonsterIds.h"

namespace duskvale::pack {

// What a player can meet or own by some row of the tables: on a board, in a store, as a reward, or made of another one.
struct Dealt {
    std::set<int> monsters;
    std::set<int> cards;

    static Dealt By(const std::map<std::string, engine::Json>& tables);
};

// Those that need no row: the rules themselves bring them.
inline const std::set<int> monstersOfRules = {MonsterIds::BetaGuard, MonsterIds::QueenMirage};
inline const std::set<int> cardsOfRules = {CardIds::MiJi, CardIds::LanYanHuoShan, CardIds::WuJinNengLi};

}  // namespace duskvale::pack
