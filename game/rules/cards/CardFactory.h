#pragma once
#include <optional>
#include <vector>

#include "game/data/config/RoleVo.h"
#include "game/rules/Fwd.h"

namespace duskvale {

struct CardVo;

// Makes the cards that play needs: of the class that the table names, at a level, with their tags and their number in
// the run. All answer none for a kind whose class nobody knows.
class CardFactory {
  public:
    // Level 0 follows the run's level of that kind of card.
    static NormalCardPtr CreateCard(int id, int lv = 0, const std::vector<int>& initData = {});
    static MonsterPtr CreateMonster(int id, int lv = 1, const std::vector<int>& initData = {});
    static RolePtr CreateRole(int id, const std::vector<int>& initData = {});
    static RolePtr CreateRole(RoleVo cfg, const std::vector<int>& initData = {});
};

// The cards as such, before they are readied for a run.
class CardManager {
  public:
    static NormalCardPtr CreateCard(int id, int lv);
    // Cards that the player can upgrade now, in the table's order: at least one is looked for, at most `limit`.
    static std::vector<const CardVo*> GetCanUpgradeCard(int limit);
};

class MonsterManager {
  public:
    // Families of monsters that rules name.
    enum Group { DunDunGroup = 2, HuoYanGroup = 3, LanYanGroup = 4, BeiTaGroup = 5, DarkGroup = 6 };

    static MonsterPtr CreateMonster(int id);
    // How many kinds of monster have a soul.
    static int GetSoulCount();
};

}  // namespace duskvale
