#pragma once
#include <string>
#include <vector>

#include "game/rules/cards/RoleCard.h"
#include "game/rules/run/ValChange.h"

// What the bus events of a run carry. They hold the live cards, not copies. Listeners ignore a payload of another type.
namespace duskvale {

// "cardDie"
struct CardDieData {
    CardPtr card;
    // The one that is credited with the death, or none.
    CardPtr source;
};

// "cardBeEaten"
struct CardBeEatenData {
    CardPtr target;
    // The role that stepped onto it.
    CardPtr source;
};

// "cardEffect"
struct CardEffectData {
    NormalCardPtr card;
    bool isHandCard = false;
    // False when a filter has kept the card from acting.
    bool suc = false;
};

// "cardValueChange"
struct CardValChangeData {
    CardPtr card;
    ValChangeResult result;
    ValChangeInfo valChangeInfo;
};

// "RoleHandCardChange"
struct HandCardChangeData {
    RolePtr roleCard;
    NormalCardPtr handCard;
    bool add = false;
};

// "RoleHpChange"
struct RoleHpChangeData {
    CardPtr source;
    CardPtr roleCard;
    int changeVal = 0;
};

// "RoleMaxHpChange"
struct RoleMaxHpChangeData {
    CardPtr roleCard;
    int changeVal = 0;
};

// "RoleDollUpdate"
struct RoleDollChangeData {
    CardPtr roleCard;
    int changeVal = 0;
};

// "RoleArmorChange"
struct RoleArmorChangeData {
    RolePtr roleCard;
    int changeVal = 0;
    ArmorChangeSource armorChangeSource = ArmorChangeSource::Other;
    CardPtr sourceCard;
};

// "roleWeaponChange"
struct RoleWeaponChangeData {
    RolePtr roleCard;
    // The weapon that the role holds now.
    WeaponPtr before;
};

// "playerAttack"
struct PlayerAttackData {
    WeaponPtr weaponCard;
    int val = 0;
    std::vector<MonsterPtr> targetArray;
};

// "CrystalCombineCompleted"
struct CrystalCombineData {
    // The three colour digits.
    std::string formulaID;
    bool success = false;
};

// "AnswerCompleted": a quiz has been answered. Whoever reacts adds a token; the quiz ends with the last of them.
struct AnswerData {
    int point = 0;
    bool isCorrect = false;
    // The one who opened the quiz.
    CardPtr user;
    std::shared_ptr<std::vector<CountDown>> reactions = std::make_shared<std::vector<CountDown>>();
};

enum class OperatorType { TurnStart = 0, UseHandCard = 1, Attack = 2, Revive = 3, OpenGameWindow = 4, DelHandCard = 5 };

// "opComplete"
struct OperatorData {
    RolePtr role;
    OperatorType type = OperatorType::TurnStart;
};

}  // namespace duskvale
