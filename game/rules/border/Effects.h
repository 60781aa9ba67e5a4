#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Geometry.h"
#include "game/rules/Fwd.h"

// The words in which rules tell the picture what to show.
namespace duskvale {

// The glowing edge of a picture that dissolves, and of one that is roasted.
inline constexpr engine::Color DissolveEdge{0.702519f, 3.278422f, 0.1463581f, 1};
inline constexpr engine::Color FireEdge{2.695011f, 0.6396769f, 0, 1};

enum class CardDisplayType { None = 0, Fade = 1, Scale = 2, Up = 3, Down = 4, Left = 5, Right = 6, Flip = 7 };

// Where an effect plays. A view means its middle; without a view the effect has no place and is not shown.
struct Spot {
    enum Part {
        View,
        // Parts of a role's view.
        Weapon,
        Crystals,
        // A role's panel outside the board.
        Avatar,
        HpBar,
        ArmorBar,
        Hand,
        // The middle of the board.
        Centre,
        // The button that shows the goals of a daily challenge.
        Goals
    };

    Spot(const ViewPtr& view, Part part = View, engine::Vec2 offset = {})
        : view(view.get()), part(part), offset(offset) {}
    // A place of a role's panel.
    Spot(const RoleCard& role, Part part) : role(&role), part(part) {}
    static Spot Middle() { return Spot(nullptr, Centre); }
    static Spot Goal() { return Spot(nullptr, Goals); }
    bool operator==(const Spot&) const = default;

    const CardView* view = nullptr;
    const RoleCard* role = nullptr;
    Part part = View;
    // In board units.
    engine::Vec2 offset;
};

// Short animations over a card.
enum class CardEffectName {
    AttackAround,
    AttackRange,
    AttackSingle,
    Blade,
    Bleed,
    Bomb,
    BombFly,
    BoomrangeFly,
    BowFly,
    MagicSwordFly,
    LanceFly,
    Coin,
    Curs,
    CursHurt,
    Dodge,
    Downgrade,
    Heal,
    Hurt,
    Lighting_1,
    Lighting_2,
    MoveIn,
    MoveOut,
    Poison,
    PoisonHurt,
    Slash,
    Spell,
    Upgrade,
    Win,
    ShowNumber,
    ShowImage
};

// Things that fly from one place to another.
enum class Missile {
    // Stands between the two places for a moment.
    Thunder,
    Bomb,
    Boomerang,
    Bow,
    MagicSword,
    Lance,
    Rock,
    Dung,
    Banana,
    FishingRod,
    // Takes a winding way, each another.
    DarkArrow,
    // What the furnace throws; they bounce.
    DarkOrb,
    FireOrb,
    GreenOrb,
    Pearl
};

// Something that a card has on the board for as long as it stands there: a mark on a cell that it will strike, a charge
// on its own cell, a belt to another card. It only shows what the card's fields say; see BaseData::Decorations.
struct Decoration {
    // The template.
    std::string name;
    Cell at;
    // The children of the template that are shown now; empty for all of them.
    std::vector<std::string> parts = {};
    float size = 1;
    // Set for something that leads to another cell.
    Cell to = {};
    // A sound that goes on meanwhile; may be empty.
    std::string sound = {};
    // Of the glow within it.
    std::optional<engine::Color> glow = {};
    // It grows to its size in that time, after a pause. 0: it is there at once.
    float grow = 0;
    float pause = 0;
    // It also shrinks away in that time, and moves more evenly.
    bool shrinks = false;

    bool operator==(const Decoration&) const = default;
};

// Words stamped over a card.
enum class Stamp { Dodge, Immune, Invalid };

// Styles of the numbers that rise from a card.
enum class NumberStyle { Default, Hp, Armor, Doll, HandCard };

// Coloured bursts.
enum class Burst { Upgrade, Downgrade, CardTurn };

enum class MoveEase { OutCubic, InBack, InOutCubic, OutQuint };

// How madness looks: the flash when it takes hold, and the whole screen with its music while it lasts.
enum class Madness { Stroke, Full, None };

}  // namespace duskvale
