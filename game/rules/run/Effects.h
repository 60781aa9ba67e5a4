#pragma once
#include "engine/base/Geometry.h"
#include "game/rules/Fwd.h"

// The words in which rules tell the picture what to show.
namespace duskvale {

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
        Centre
    };

    Spot(const ViewPtr& view, Part part = View, engine::Vec2 offset = {})
        : view(view.get()), part(part), offset(offset) {}
    // A place of a role's panel.
    Spot(const RoleCard& role, Part part) : role(&role), part(part) {}
    static Spot Middle() { return Spot(nullptr, Centre); }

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
enum class Missile { Thunder, Bomb, Boomerang, Bow, MagicSword, Lance, Rock, Dung, Banana, FishingRod };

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
