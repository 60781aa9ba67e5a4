#pragma once
#include "game/framework/sound/SoundManager.h"
#include "game/framework/window/Window.h"

namespace engine {
class Particles;
class Text;
}  // namespace engine

namespace duskvale {

class UIButton;

// Where the player summons: for free, or with summoning tickets.
class ChouKaPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "ChouKaPanel", .path = "choukaPanel", .layer = 2, .resConfigs = Atlases({"chouka_atlas"})};

    void Refresh();
    // 0 idle, 1 summoning.
    void ChangeState(int state);
    // While they are off a draw is running, which a touch skips.
    void SetButtons(bool isEnabled);
    bool IsWaiting() const;
    // In the world.
    engine::Vec2 DoorPlace() const;

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;
    void OnDestroy() override;

  private:
    void ClickOne();
    void ClickFive();
    void ClickAddZhaoHuan();
    void ClickAddDiamond();
    void ClickHelp();
    void ClickClose();
    void Silence();

    engine::Ref<UIButton> oneBtn, fiveBtn, addZhaohuan, addDiamond, closeBtn, helpBtn;
    engine::Ref<engine::Text> zhaohuanBook, diamond, bichu, curCount;
    engine::Ref<engine::Image> oneImage, fiveImage, bichuImage, swirl;
    engine::Ref<engine::Particles> swirlParticle, swirlSubParticle;
    engine::Ref<engine::Object> door, skip, onePrice;
    engine::MaterialPtr swirlMaterial;
    SoundNode environment, flame;
    int zhaohuanshuCount = 0;
};

}  // namespace duskvale
