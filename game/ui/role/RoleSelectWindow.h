#pragma once

#include "game/framework/window/Window.h"
#include "game/protocol/records/RunStart.h"

namespace engine {
class Text;
}

namespace duskvale {

class RoleViewContent;
class UIButton;

// The last screen before a run: who goes, and with which cards. The window before it says which run it is. Without one
// the player looks at his roles.
class RoleSelectWindow : public Window {
  public:
    static inline const UICfg info{.name = "roleSelect",
                                   .path = "roleSelectWindow",
                                   .resConfigs = Atlases({"role_panel_atlas", "role_atlas", "card_group_atlas"}),
                                   .showsCurrencies = true};

    // Everything but the role and the cards. Before the window opens.
    void SetRun(const GameStartReq& target) { run = target; }
    // The server has answered: the role steps from its page onto the board.
    void GameStart(int roleId);
    // The buttons rest while the roles turn and while the server is asked.
    void SetBtnEnable(bool enable);

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnRefresh() override;

  private:
    void RefreshBtn();
    void ShowUnlock();
    void SetGroupName();
    int GetHunHuoCost() const;
    void ClickStart();
    void ClickGroup();
    void PickGroup();
    void ClickBack();

    GameStartReq run;
    engine::Ref<RoleViewContent> roleViewContent;
    engine::Ref<UIButton> preBtn, nextBtn, backBtn, startBtn, chuzhanBtn, unlockBtn, cardGroup;
    engine::Ref<engine::Object> hunhuoObj, startGroup, unlockGroup;
    engine::Ref<engine::Text> hunHuoCostText, unlockCostNum, cardGroupName;
    engine::Ref<engine::Image> partImage, _tempAvatar;
    bool _animationPlaying = false;
};

}  // namespace duskvale
