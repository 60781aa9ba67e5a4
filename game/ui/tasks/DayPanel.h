#pragma once
#include <array>

#include "game/framework/window/Window.h"

namespace duskvale {

class SJRewardCell;
class UIButton;

// A reward for each of the first days on which the player comes.
class DayPanel : public Window {
  public:
    static inline const UICfg info{.name = "DayPanel",
                                   .path = "dayPanel",
                                   .layer = 1,
                                   .openMovie = WindowOpenMovie::Scale,
                                   .closeMovie = WindowCloseMovie::Scale,
                                   .resConfigs = Atlases({"day_atlas", "shouji_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnPopup() override;
    void OnClosed() override;

  private:
    void Refresh();

    engine::Ref<UIButton> closeBtn;
    std::array<engine::Ref<SJRewardCell>, 7> items;
};

// Tells of the new day's tasks.
class DayMainPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "DayMainPanel", .path = "dayMainPanel", .layer = 1, .openMovie = WindowOpenMovie::Scale};

    // Once a day, but not on the player's first.
    static void OpenOnNewDay();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnPopup() override;

  private:
    engine::Ref<UIButton> closeBtn, chakanBtn;
};

}  // namespace duskvale
