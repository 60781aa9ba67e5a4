#pragma once
#include <memory>

#include "game/board/SceneBaseCard.h"

namespace duskvale {

class CardArmor;
class CardCountDown;
class CardCrystal;
class CardEquip;
class CardTeam;
class RoleGameMark;

// The picture of a role, with its armour, weapon and crystals, and in a match its team and whose turn it is.
class SceneRoleCard : public SceneBaseCard {
  public:
    explicit SceneRoleCard(engine::Object& cardLayer);
    ~SceneRoleCard() override;

    // None before the view is bound.
    RolePtr RoleInfo() const;

    void DrawData() override;
    void UpdateTagIcon(bool doAnimation) override;
    engine::Vec2 WorldPos(Spot::Part part) const override;
    using SceneBaseCard::WorldPos;

    // The role's armour has changed by that.
    void UpdateArmor(int change);
    void RefreshCrystal();
    // While the role is shown large elsewhere.
    void HideCrystal();
    // The role holds another weapon, or none.
    void RefreshWeapon();
    void WeaponValueChange();
    // Left or right; other directions leave it as it is.
    void SetViewOrientation(MoveDir direction);
    // It is this role's turn.
    void SetGameMark(bool on);
    // The milliseconds that are left of its turn.
    void ShowCountDown(int milliseconds);
    void HideCountDown();

  protected:
    const char* Template() const override { return "SceneRoleCardView"; }
    int BaseLayer() const override { return 50; }
    void DrawPicture() override;
    void DropParts() override;

  private:
    void SetArmor(int change);
    // The weapon that the role holds now, if any.
    void TakeUpWeapon();
    void CheckDarkness();

    std::unique_ptr<CardArmor> armor;
    std::unique_ptr<CardEquip> equip;
    std::unique_ptr<CardCrystal> cardCrystal;
    std::unique_ptr<ParticlePart> shieldPurple;
    std::unique_ptr<CardTeam> team;
    std::unique_ptr<RoleGameMark> gameMark;
    std::unique_ptr<CardCountDown> countDown;
    WeaponPtr _nowWeapon;
};

}  // namespace duskvale
