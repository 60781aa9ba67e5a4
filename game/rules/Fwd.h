#pragma once
#include <memory>

// The names that every card, tag and rule speaks of.
namespace duskvale {

class BaseData;
class BaseMonster;
class BaseTag;
class BaseWeapon;
class CardView;
class NormalCard;
class RoleCard;
struct ValChangeInfo;
struct ValChangeResult;

// Whoever needs a card shares it: one that left the board lives until its last effect has ended.
using CardPtr = std::shared_ptr<BaseData>;
using MonsterPtr = std::shared_ptr<BaseMonster>;
using NormalCardPtr = std::shared_ptr<NormalCard>;
using RolePtr = std::shared_ptr<RoleCard>;
using TagPtr = std::shared_ptr<BaseTag>;
using ViewPtr = std::shared_ptr<CardView>;
using WeaponPtr = std::shared_ptr<BaseWeapon>;

enum class MoveDir { None = -1, Up = 1, Right = 2, Down = 3, Left = 4 };

// A place on the board, row 0 at the top. Both are -1 for no place.
struct Cell {
    int row = -1;
    int col = -1;
    bool operator==(const Cell&) const = default;

    template <class Json>
    void Members(Json& json) {
        json("x", row);
        json("y", col);
    }
};

}  // namespace duskvale
