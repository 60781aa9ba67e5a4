#pragma once
#include <vector>

#include "game/rules/run/ValChange.h"

// What the bus tells of cards. Events hold the live cards, not copies.
namespace duskvale {

struct CardDieData {
    static constexpr const char* Name = "cardDie";
    CardPtr card;
    // The one that is credited with the death, or none.
    CardPtr sourceOwner;
};

struct CardBeEatenData {
    static constexpr const char* Name = "cardBeEaten";
    CardPtr target;
    // The one that stepped onto it.
    RolePtr roleCard;
};

struct CardEffectData {
    static constexpr const char* Name = "cardEffect";
    NormalCardPtr card;
    // The one that has used it or stepped onto it.
    CardPtr user;
    bool isHandCard = false;
    // False when a filter has kept the card from acting.
    bool suc = false;
};

struct CardValChangeData {
    static constexpr const char* Name = "cardValueChange";
    CardPtr card;
    ValChangeResult result;
    ValChangeInfo valChangeInfo;
};

// The card looks different, though its value may be the same.
struct CardInfoChanged {
    static constexpr const char* Name = "cardInfoChange";
    CardPtr card;
};

// Roles have RoleTagChanged instead.
struct CardTagChanged {
    static constexpr const char* Name = "CardTagChange";
    CardPtr card;
};

struct PlayerAttackData {
    static constexpr const char* Name = "playerAttack";
    WeaponPtr weaponCard;
    int val = 0;
    std::vector<MonsterPtr> targetArray;
};

}  // namespace duskvale
