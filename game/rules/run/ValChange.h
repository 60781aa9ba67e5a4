#pragma once
#include "game/data/config/Enums.h"
#include "game/framework/time/CountDown.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// A request to change a card's value: a monster's strength, a role's HP, a weapon's damage.
struct ValChangeInfo {
    // The card that causes it; none when a tag or a rule does.
    CardPtr changeSource;
    // Negative is damage or loss.
    int val = 0;
    // The card that is credited with it, and whose tags decide piercing.
    CardPtr sourceOwner;
    ChangeType type = ChangeType::Physical;
    NatureType natureType = NatureType::None;
    ChangeWay way = ChangeWay::Near;
    // A gain does not lift the final value above it; -1 for no cap.
    int max = -1;

    ValChangeInfo(CardPtr source, int val, CardPtr owner = nullptr, ChangeType type = ChangeType::Physical,
                  NatureType nature = NatureType::None, ChangeWay way = ChangeWay::Near, int max = -1)
        : changeSource(std::move(source)),
          val(val),
          sourceOwner(owner ? std::move(owner) : changeSource),
          type(type),
          natureType(nature),
          way(way),
          max(max) {}
};

enum class ResultStatus { Normal = 0, Immune = 1, Dodge = 2, Invalid = 3 };

struct ValChangeResult {
    // What the card had before: a role its HP, any other card its modifier.
    int before = 0;
    // What really changed, after caps and floors.
    int changeVal = 0;
    // The role's armour that went with it; negative when it took damage.
    int changeArmor = 0;
    // Ends when the consequences (the card's death) have.
    CountDown cd;
    bool isDead = false;
    ResultStatus status = ResultStatus::Normal;

    // For a card that cannot change: it has no value, or it is dead.
    static ValChangeResult InValid() { return {0, 0, 0, {}, false, ResultStatus::Invalid}; }
    // For a hit that missed.
    static ValChangeResult Dodge() { return {0, 0, 0, {}, false, ResultStatus::Dodge}; }

    template <class F>
    CountDown End(F step) const {
        return cd.End(std::move(step));
    }
};

}  // namespace duskvale
