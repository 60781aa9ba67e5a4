#pragma once
#include <array>
#include <memory>

#include "engine/draw/Image.h"
#include "engine/draw/Text.h"
#include "engine/scene/Component.h"
#include "game/protocol/records/PlayerRecords.h"
#include "game/rules/Fwd.h"

namespace duskvale {

class FuWenBtn;
class FuwenEquip;
class UIButton;
struct Mode;
struct RoleVo;

// A page of the carousel: a role as it would enter a run, with its runes and its way to the next level.
class RoleView : public engine::Component {
  public:
    void SetData(const RoleVo& role, const Mode& runMode);
    void SetRotation(float angle);
    engine::Image& Avatar() const { return *avatar; }

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void RefreshFuwen();
    void RefreshView();
    void RefreshUpgradeRed();
    void ClickUpgrade();
    void ClickRune(int slot);

    engine::Ref<engine::Image> avatar, card;
    engine::Ref<engine::Text> nameText, skillRemark, roleRemark, blood, bloodEx, armor, armorEx, handCard, handCardEx,
        lvText;
    engine::Ref<engine::Object> content, lvProgress, runes;
    engine::Ref<UIButton> upgrade;
    engine::Ref<FuwenEquip> fuwenEquip;
    std::array<FuWenBtn*, 3> fuwenBtns{};  // live as long as this
    RolePtr roleData;
    const Mode* mode = nullptr;                  // of the run that is prepared
    std::shared_ptr<UserRoleDataVo> roleDataVo;  // null when the role is not owned
};

}  // namespace duskvale
