#pragma once
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace engine {
class Image;
class Text;
}  // namespace engine

namespace duskvale {

class MonsterAnimation;
struct ZoneStatusVo;
class UIButton;

// The title screen: first the loading bar, then the way into the game, with the chosen zone and the legal texts. No
// window: it is there before any window can be.
class IndexPanel : public engine::Component {
  public:
    static void ShowProgress();
    static void SetPro(float pro);  // from 0 to 1
    // `relogin` logs in to the platform anew.
    static void ShowLogin(bool relogin);
    static void SetAccountServerInfo();
    static void Close();
    static bool IsOpen();

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;
    void OnStart() override;
    void OnResize() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    static IndexPanel* TryOpen();
    // The login part needs pictures that are not loaded before the bar is full.
    bool MakeLoginPart();
    void CheckServerState(const ZoneStatusVo* zone);
    static void ClickLogin();

    engine::Ref<engine::Image> bg;
    engine::Ref<engine::Object> processGroup, loginPlace, bar;
    engine::Ref<engine::Text> loadingText, versionText, text;
    std::vector<engine::Ref<MonsterAnimation>> monsterAnimations;
    float max = 0;  // the full bar's width
    int _frame = 0;

    engine::Ref<engine::Object> login, tipsObject;
    engine::Ref<UIButton> btnStart, btnAgeRestriction, btnPrivacyPolicy, btnUserAgreement, btnAnnouncement,
        btnSwitchAccount, btnAccountLogin, btnChangeServer;
    engine::Ref<engine::Text> serverName, tips;
    engine::Ref<engine::Image> serverState;
};

}  // namespace duskvale
