#pragma once

#include "game/framework/window/Window.h"

namespace engine {
class Mask;
class Text;
}  // namespace engine

namespace duskvale {

class UIButton;

// The main menu between runs: a button for every mode and service, with a red mark where something waits.
class LobbyWindow : public Window {
  public:
    static inline const UICfg info{.name = "lobby",
                                   .path = "lobbyWindow",
                                   .resConfigs = Atlases({"role_atlas", "bg_atlas"}),
                                   .showsCurrencies = true};

    void Refresh();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    void BindButtons();
    void RefreshPart();
    void RefreshCards();
    void RefreshAchieve();
    void RefreshSoul();
    void RefreshChallengeRed();
    void RefreshMall();
    void RefreshChouKa();
    void RefreshTasks();
    void RefreshMail();
    void SetPlayerProfile();
    void ClickFoldSwitchButton();

    engine::Ref<UIButton> avatarBtn, heroBtn, bookButton, achieveBtn, jyspBtn, gwzhBtn, rankBtn, shilianBtn, taskBtn,
        dayCheckInBtn, newGameBtn, settingBtn, upgradeBtn, endlessBtn, onlineBtn, purchaseBtn, choukaBtn, mailBtn,
        foldButton;
    engine::Ref<engine::Object> plusBox, iconFold;  // the box that folds, and the arrow on its button
    engine::Ref<engine::Image> playerHead, playerBorder;
    engine::Ref<engine::Image> gwzhFill;  // as full as the monsters' souls are
    engine::Ref<engine::Text> playerName;
    bool isFold = false;
    int timeRefreshLeft = 600;  // frames to the next look at what changes with time
    int day = 0;                // whose tasks are shown
};

// The entry to the endless mode, which glows.
class EndlessLobbyBtn : public engine::Component {
  public:
    void SetState(bool state);

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Ref<engine::Image> bg, light;
    engine::Ref<engine::Object> title, particle;
};

// The hero in the middle, who looks to the left or to the right, as luck has it.
class CardBtn : public engine::Component {
  public:
    void OnLoaded() override;
};

}  // namespace duskvale
