#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// A role that the player owns.
struct UserRoleDataVo {
    int roleId = 0;
    int lv = 0;
    int exp = 0;
    // Unlocked rune slots.
    int slotCount = 0;

    bool CheckSlotUnlock(int slot) const { return slot < slotCount; }

    void Members(engine::JsonMembers& json) {
        json("roleId", roleId);
        json("lv", lv);
        json("exp", exp);
        json("ss", slotCount);
    }
};

// An owned rune as the server sends it.
struct UserRuneVo {
    int id = 0;
    // The role that carries it, and the slot there.
    int roleId = 0;
    int index = 0;
    int type = 0;
    int quality = 0;
    int star = 0;
    std::map<int, int> property;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("roleId", roleId);
        json("index", index);
        json("type", type);
        json("quality", quality);
        json("star", star);
        json("property", property);
    }
};

// What the player bought of one offer.
struct UserMallVo {
    int id = 0;
    int bought = 0;
    int price = 0;

    void Members(engine::JsonMembers& json) {
        json("id", id);
        json("bought", bought);
        json("price", price);
    }
};

}  // namespace duskvale
