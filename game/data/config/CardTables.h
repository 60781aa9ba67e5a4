#pragma once
#include <string>

#include "game/data/config/CardVo.h"
#include "game/data/config/MonsterVo.h"
#include "game/data/config/RoleVo.h"
#include "game/data/config/TagVo.h"
#include "game/framework/base/OrderedMap.h"

namespace duskvale {

// The rows of cards, monsters, roles and tags. The managers that create cards from them build on this, and so may
// everything that only wants to look a row up. Each table is loaded on its first use; rows live as long as the game.
class CardTables {
  public:
    static const OrderedMap<int, CardVo>& AllCards();
    // An unknown id is logged and answered with a blank row that has only a picture.
    static const CardVo& GetCard(int id);
    // Linked to their groups.
    static const OrderedMap<int, MonsterVo>& AllMonsters();
    static const MonsterVo* GetMonster(int id);
    static const OrderedMap<int, RoleVo>& AllRoles();
    static const RoleVo* GetRole(int id);
    static const OrderedMap<std::string, TagVo>& AllTags();
    static const TagVo* GetTag(const std::string& tagId);
};

}  // namespace duskvale
