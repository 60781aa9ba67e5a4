#pragma once
#include <map>
#include <string>

#include "engine/base/JsonMembers.h"
#include "game/data/goods/RuneBonus.h"

namespace duskvale {

struct FuWenVal;

// A rune that the player owns or that a role carries in a run.
struct FuWenData {
    using FuWenProperty = duskvale::FuWenProperty;

    int itemId = 0;
    // The role that carries it, 0 or less for none, and the slot there.
    int rid = 0;
    int index = 0;
    // The kind of rune.
    int fuWenCfgId = 0;
    int quality = 0;
    int star = 0;
    // What the rune adds besides its effect.
    std::map<FuWenProperty, int> property;

    // The numbers of its kind at its quality. Null for an unknown kind, zeros for a quality that the kind lacks.
    const FuWenVal* Value() const;

    static std::string GetPropertyName(FuWenProperty property);
    // "+5", or "+10%" for shares.
    static std::string GetPropertyValue(FuWenProperty property, int amount);

    void Members(engine::JsonMembers& json);
};

}  // namespace duskvale
