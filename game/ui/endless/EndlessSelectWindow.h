#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "game/framework/base/Callback.h"
#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class RewardItem;
class Scroll;
class UIButton;
struct EndlessCfg;

// A floor in the list. One that is closed tells what opens it.
class EndlessSelectCell : public IScrollCell {
  public:
    struct CellData {
        const EndlessCfg* vo = nullptr;
        int ceng = 0;  // counted over all chapters
        std::string name;
        int star = 0;
        int maxStep = 0;
        bool unlock1 = false, unlock2 = false;
        std::string tiaojian1, tiaojian2;
        // It has opened since the player last looked.
        bool isEffect = false;

        bool IsOpen() const { return unlock1 && unlock2; }
    };

    void RefreshData(const ScrollData& data, int index) override;

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    void ShowFloor(const CellData& floor);
    // Who leads the chapter's board.
    void ShowBest(int chapter);
    void ShowOpen(bool isOpen);
    void ShowUnlocking();
    void ClickChallenge();

    engine::Ref<engine::Text> level, cellName, maxStep, tiaojian1, tiaojian2, RankNameTxt;
    engine::Ref<engine::Image> rankHead, headBorder;
    engine::Ref<engine::Object> content, unlockEffect, unlock, locked, starsLayer, itemsLayer;
    engine::Ref<UIButton> ok, RankBtn;
    // Of the floor that is shown.
    Lifetime shown;
};

// The choice of a floor for an endless run.
class EndlessSelectWindow : public Window {
  public:
    static inline const UICfg info{.name = "EndlessSelectWindow",
                                   .path = "endlessSelectWindow",
                                   .resConfigs = Atlases({"endless_atlas", "game_atlas", "role_atlas"}),
                                   .showsCurrencies = true};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void ShowFloors();
    // Down to the floor that was played last.
    void ScrollTo(int floor);

    engine::Ref<Scroll> scroll;
    engine::Ref<UIButton> closeBtn;
    // Floors as the player last saw them: open or not.
    std::map<int, bool> unlock;
};

}  // namespace duskvale
