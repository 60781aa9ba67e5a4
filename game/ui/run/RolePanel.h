#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "engine/scene/Object.h"
#include "game/board/UserGameInfoManager.h"
#include "game/rules/border/Effects.h"

namespace duskvale {

// A role beside the board: who plays it, its health, its guard and how many cards it holds.
class RolePanel : public engine::Component, public UserGameInfoPanel {
  public:
    // None hides the panel.
    void Init(const RolePtr& role) override;
    void SetHp(const RoleHpChangeData& change) override;
    void SetMaxHp(const RoleMaxHpChangeData& change) override;
    void SetHc(const HandCardChangeData& change) override;
    void SetDoll(const RoleDollChangeData& change) override;

    virtual void ShowHp();
    virtual void ShowHandCount();
    void ShowDoll();
    // On the canvas.
    engine::Vec2 PlaceOf(Spot::Part part) const;
    void FlashHpBar();

    void Describe(engine::Fields& fields) override;

  private:
    // The part of the bar between two values lights up, or breaks off.
    void PlayHpPiece(float from, float to);
    void SetText(int dollHp);

    engine::Ref<engine::Image> avatar, border;
    engine::Ref<engine::Text> nameText, hpText, hcText;
    engine::Ref<engine::Object> hpBar, dollHpBar, avatarParticle;
    int shownHp = 0;
    // The bar empties towards its right end.
    bool isReverse = false;
};

}  // namespace duskvale
