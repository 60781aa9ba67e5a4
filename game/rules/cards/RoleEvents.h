#pragma once
#include <string>

#include "game/rules/run/ValChange.h"

// What the bus tells of roles. Events hold the live cards, not copies.
namespace duskvale {

enum class ArmorChangeSource;

struct RoleHpChangeData {
    static constexpr const char* Name = "RoleHpChange";
    // The card that causes it, and the one that is credited with it; either may be none.
    CardPtr changeSource;
    CardPtr sourceOwner;
    CardPtr roleCard;
    int changeVal = 0;
};

struct RoleMaxHpChangeData {
    static constexpr const char* Name = "RoleMaxHpChange";
    CardPtr roleCard;
    int changeVal = 0;
};

struct RoleArmorChangeData {
    static constexpr const char* Name = "RoleArmorChange";
    RolePtr roleCard;
    int changeVal = 0;
    ArmorChangeSource armorChangeSource{};
    CardPtr sourceCard;
};

struct RoleDollChangeData {
    static constexpr const char* Name = "RoleDollUpdate";
    CardPtr roleCard;
    int changeVal = 0;
};

struct RoleCoinsChanged {
    static constexpr const char* Name = "RoleCoinChange";
    RolePtr roleCard;
    int changeVal = 0;
};

struct RoleStepsChanged {
    static constexpr const char* Name = "RoleStepChange";
};

struct RoleTagChanged {
    static constexpr const char* Name = "RoleTagChange";
    RolePtr roleCard;
};

// A near blow has missed.
struct RoleDodged {
    static constexpr const char* Name = "RoleDodge";
    RolePtr roleCard;
    ValChangeInfo blow;
};

// ---- What a role holds --------------------------------------------------------------------------------------------

struct HandCardChangeData {
    static constexpr const char* Name = "RoleHandCardChange";
    RolePtr roleCard;
    // None when only the size of the hand has changed.
    NormalCardPtr handCard;
    bool add = false;
};

// The hands of all roles are to be drawn anew.
struct HandsReplaced {
    static constexpr const char* Name = "RefreshAllHandCard";
};

struct RoleWeaponChangeData {
    static constexpr const char* Name = "roleWeaponChange";
    RolePtr roleCard;
    // The weapon that the role holds now.
    WeaponPtr before;
};

struct WeaponValueChanged {
    static constexpr const char* Name = "weaponValChange";
    RolePtr roleCard;
};

// A second weapon of the same kind has been joined to the held one.
struct WeaponJoined {
    static constexpr const char* Name = "OnAddEquip";
};

struct CrystalAdded {
    static constexpr const char* Name = "crystalAdd";
    RolePtr roleCard;
};

struct CrystalCombineData {
    static constexpr const char* Name = "CrystalCombineCompleted";
    // The three colour digits.
    std::string formulaID;
    bool success = false;
};

}  // namespace duskvale
