#pragma once
#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class OnOff;
class UIButton;

// The player's profile and account, and what he sets on his device.
class UserSettingPanel : public Window {
  public:
    static inline const UICfg info{.name = "UserSettingPanel",
                                   .path = "userSettingPanel",
                                   .layer = 1,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"setting_panel_atlas", "role_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void BindSwitches();
    void ShowProgress();
    void ShowContact();
    void Refresh();
    void RefreshAccount();
    void CopyQq();
    void OnClickZhuXiao();

    engine::Ref<engine::Image> avatar, border;
    engine::Ref<engine::Text> nameText, accountText, scoreText, qqText, userIdText;
    engine::Ref<engine::Text> jiYiText, soulText, achieveText;
    engine::Ref<engine::Object> jiYiSlider, soulSlider, achieveSlider, contractUsGroup;
    engine::Ref<OnOff> music, sound, light;
    engine::Ref<UIButton> avatarBtn, nameBtn, bindBtn, copyBtn, logoutBtn, zhuxiao, closeBtn;
    engine::Ref<UIButton> btnUserAgreement, btnPrivacyPolicy, btnAgeRestriction;
};

}  // namespace duskvale
