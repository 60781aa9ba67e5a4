#pragma once
#include <array>

#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"
#include "game/ui/settings/PlayerAvatarManagement.h"

namespace engine {
class Text;
class Toggle;
}  // namespace engine

namespace duskvale {

class Scroll;
class UIButton;

// The player chooses his avatar, its frame, and the frame of his hero's card.
class AvatarSelectPanel : public Window {
  public:
    static inline const UICfg info{.name = "AvatarSelectPanel",
                                   .path = "avatarSelectPanel",
                                   .layer = 2,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"setting_panel_atlas", "role_atlas"})};

    AvatarSelectType currentType = AvatarSelectType::Avatar;
    void Choose(const PlayerResItem& item);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void ShowList(AvatarSelectType type);
    void ShowPreview();

    engine::Ref<engine::Image> avatar, border;
    engine::Ref<engine::Text> source;
    engine::Ref<UIButton> closeBtn, confirmBtn;
    engine::Ref<Scroll> scroll;
    std::array<engine::Ref<engine::Toggle>, 3> toggles;  // by AvatarSelectType
};

// One adornment of the list.
class PlayerResSelectCell : public IScrollCell {
  public:
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    void RefreshData(const ScrollData& data, int index) override;

  private:
    engine::Ref<UIButton> btn;
    engine::Ref<engine::Image> pic;
    engine::Ref<engine::Object> selected, lock;
};

}  // namespace duskvale
