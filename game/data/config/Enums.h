#pragma once
#include "game/protocol/Kinds.h"

// The numbers of the configuration tables, by name.
namespace duskvale {

enum class CardType {
    None = -1,
    Role = 0,
    Monster = 1,
    Food = 2,
    Prop = 3,
    Equip = 4,
    Magic = 5,
    Special = 6,
    Floor = 7
};
// Sub-types of CardType::Equip.
enum class EquipType { Weapon = 0, Armour = 1 };
// The kinds of card filters and board nodes; not the numbers of CardType.
enum class CardDataType { Monster = 0, Card = 1, Role = 2 };
enum class MonsterType { Normal = 0, Boss = 1, Master = 2 };
enum class BorderEffectType { None = 0, Boss = 1, Elite = 2, Mysterious = 3, Lv5 = 4, WuXuPai = 5 };
enum class TagType { Nerf = 0, Buff = 1, Other = 2 };

enum class ChangeType { Physical = 0, Magic = 1, Soul = 2, System = 3 };
enum class NatureType { None = 0, Fire = 1, Ice = 2, Dark = 3 };
enum class ChangeWay { Move = 0, Near = 1, Distance = 2, Space = 3 };
enum class TargetGroupSelectorType { Default = 0, AllCardExceptRoleAndBoss = 1, CardUser = 2, AllEnemy = 3 };

enum class PlayerPropertyType { MaxHp = 1, Armor = 2, HandCard = 3 };
enum class MoveEndAddCardWay { None = 0, FollowPlayer = 1, Original = 2 };

}  // namespace duskvale
