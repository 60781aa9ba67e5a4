#pragma once
#include <array>

#include "engine/draw/Text.h"
#include "game/data/config/UpgradeCostManager.h"
#include "game/framework/window/Window.h"

namespace duskvale {

class RewardItem;
class UIButton;
struct RoleVo;

// Raises a role by a level: what it gains, and what that costs.
class UpgradeRolePanel : public Window {
  public:
    static inline const UICfg info{.name = "UpgradeRolePanel",
                                   .path = "UpgradeRolePanel",
                                   .layer = 1,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"role_panel_atlas", "role_atlas", "shouji_atlas"})};

    void SetRole(int roleId);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;
    void OnRefresh() override;
    void OnClosed() override;

  private:
    // One of the numbers, now and at the next level.
    struct Property {
        engine::Ref<engine::Text> now, next;
        engine::Ref<engine::Object> arrow;
        void Show(int value, int nextValue) const;
    };
    struct Price {
        engine::Ref<engine::Text> name, text;
        engine::Ref<RewardItem> item;
        // What the player lacks of it, as a sentence.
        std::string Show(int goodsId, int need) const;
    };

    void ShowCost(const UpgradeCostManager::Cost* cost, int exp);
    void Upgrade();
    void Celebrate();
    void HideEffects();

    engine::Ref<engine::Text> nameText, lvAndProText, remark, fullText;
    engine::Ref<engine::Image> head;
    engine::Ref<engine::Object> pro, costItem, effect1, effect2;
    engine::Ref<UIButton> upgradeBtn, closeBtn;
    Property blood, def, hd;
    Price exp, yiJieCard, tuPoCard;
    const RoleVo* _roleVo = nullptr;
    bool _isAnimation = false;
};

}  // namespace duskvale
