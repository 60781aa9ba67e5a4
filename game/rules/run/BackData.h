#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// The state of one role, which a time capsule keeps.
struct BackData {
    int MaxHp = 0;
    int NowHp = 0;
    int Armor = 0;
    // The tags as a JSON text, without the capsule itself.
    std::string TagJson;
    // The same tags as objects, since the text leaves out what their classes do not save.
    std::vector<TagPtr> tags;

    static BackData BackUp(const RoleCard& role);
    // Tags that were added since are purified, and the saved ones come back.
    void RollBack(const RolePtr& of) const;

    void Members(engine::JsonMembers& json) {
        json("mh", MaxHp);
        json("nh", NowHp);
        json("a", Armor);
        json("t", TagJson);
    }
};

}  // namespace duskvale
