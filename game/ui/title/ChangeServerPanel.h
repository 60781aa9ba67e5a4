/*
 * Declares the window that lists the zones and the cell that draws one of them. The window fills
 * the scroll and controls its movement; the cell takes its zone from the scroll's data and starts
 * the change itself.
 */
#pragma once
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
class Text;
}  // namespace engine

namespace duskvale {

struct ZoneStatusVo;
class Scroll;
class UIButton;

// The list of the server's zones, to choose another one.
class ChangeServerPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "ChangeServerPanel", .path = "changeServerPanel", .layer = 3, .resConfigs = Atlases({"role_atlas"})};

    // Needs a filled GameServerManagement::serverList, and another call after that list changes,
    // since the rows are copies.
    void SetData();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;

  private:
    engine::Ref<UIButton> closeBtn;
    engine::Ref<Scroll> scroll;
    engine::Ref<engine::ScrollView> view;
};

// One zone of the list.
class GameServerItem : public IScrollCell {
  public:
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    void RefreshData(const ScrollData& data, int index) override;

  private:
    void Choose();

    engine::Ref<UIButton> btnChange;
    engine::Ref<engine::Text> textName;
    engine::Ref<engine::Image> status, avatar, border, iconRecommend;
};

}  // namespace duskvale
