#pragma once
#include <functional>

#include "engine/tween/Tween.h"
#include "game/board/parts/CardPart.h"
#include "game/rules/Fwd.h"

namespace duskvale {

// A badge with a number, which swells and springs back when it changes.
class NumberBadge : public CardPart {
  public:
    int Number() const { return number; }

  protected:
    // `textPath`: where the number stands in the template.
    NumberBadge(const char* name, const char* textPath, engine::Object& parent);

    void Write(int value, bool isAnimate);
    SpriteText& Text() const { return *text; }

  private:
    engine::Ref<engine::Object> layer;
    engine::Ref<SpriteText> text;
    int number = 0;
};

// The value of a card: a monster's strength, the points of food.
class CardValue : public NumberBadge {
  public:
    explicit CardValue(engine::Object& parent) : NumberBadge("CardValue", "badge/textLayerUI", parent) { Shift({}); }
    void RefreshValue(const BaseData& card, bool isAnimate);
    // So far from its corner of the card.
    void Shift(engine::Vec2 way) { Part("badge").SetLocalPosition(way); }
};

// The role's armour.
class CardArmor : public NumberBadge {
  public:
    explicit CardArmor(engine::Object& parent) : NumberBadge("CardArmor", "textUI", parent) {}
    // Shows what led to the number; 0 for nothing.
    void SetValue(int value, int change);
};

// The whole seconds that are left of a role's turn.
class CardCountDown : public NumberBadge {
  public:
    explicit CardCountDown(engine::Object& parent) : NumberBadge("CardCountDown", "textUI", parent) {}
    void SetTime(int milliseconds);
};

// The role's weapon and what it still can do.
class CardEquip : public NumberBadge {
  public:
    explicit CardEquip(engine::Object& parent) : NumberBadge("CardEquip", "textUI", parent) {}
    void SetData(const BaseWeapon& weapon);
    void SetValue(const BaseWeapon& weapon);
    // The weapon is laid down; `then` may drop the badge or show another weapon on it.
    void WeaponHide(std::function<void()> then);
    bool IsHiding() const { return _weaponTween.IsRunning(); }
    // The weapon has just been taken up.
    void WeaponShow(const BaseWeapon& weapon);

  private:
    engine::Tween _weaponTween;
};

}  // namespace duskvale
