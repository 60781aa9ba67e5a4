#pragma once
#include <memory>
#include <vector>

#include "game/rules/cards/NormalCard.h"

namespace duskvale {

// A weapon. Using the card equips a copy of it; its value is both its damage and its durability.
class BaseWeapon : public NormalCard {
  public:
    using NormalCard::NormalCard;

    bool ValEnable() const override { return true; }
    int GetBaseVal() const override { return IntAttr("val"); }
    // Equips the user, when it is a role.
    CountDown CardEffect(const ViewPtr& cardView, const CardPtr& user) override;

    // Aims: afterwards `targets` holds what an attack in that direction hits, the card in front first.
    void SetAttackDir(MoveDir dir);
    // Strikes the targets and wears the weapon by the damage.
    virtual CountDown Attack();

    RolePtr Owner() const { return owner.lock(); }
    void SetOwner(const RolePtr& role) { owner = role; }

    void Members(engine::JsonMembers& json) override;
    static WeaponPtr FromJson(const engine::Json& in);

    std::vector<ViewPtr> targets;

  protected:
    // Whom a strike reaches; by default the one in front. Everybody takes the damage that suits the first.
    virtual std::vector<ViewPtr> ResetTarget(MoveDir dir);
    virtual CountDown AttackTarget(const std::vector<ViewPtr>& views, int hurtVal) = 0;
    virtual CountDown OnBroken() { return {}; }
    // The live monster or role right in front of the owner.
    ViewPtr GetTargetView(MoveDir dir) const;
    // What a strike of that strength does to a target.
    ValChangeInfo Hit(int hurtVal, NatureType nature = NatureType::None) const;

  private:
    CountDown SpecialMonsterExtraHurts(const std::vector<CardPtr>& struck);

    std::weak_ptr<RoleCard> owner;
};

}  // namespace duskvale
