#pragma once
#include <vector>

#include "game/framework/window/Window.h"

namespace duskvale {

class UIButton;

// A page of the memories: one story, whose fragments light up once they are found. A tap on one tells its part,
// or where it is to be found.
class PartPanel : public engine::Component {
  public:
    int level = 0;  // the story

    void Init(bool isShown);
    void Open();
    void Close();
    void Refresh();

    void Describe(engine::Fields& fields) override;

  private:
    void OnClick(engine::Object& slot, int fragment);

    engine::Ref<engine::Object> parts;  // the places of its fragments, in their order
    bool isOpen = false;
};

// The tab of a story.
class ZhangjieBtn : public engine::Component {
  public:
    void Init(PartPanel& story, bool isSelected);
    void Show();
    void Hide();

    void Describe(engine::Fields& fields) override;

  private:
    PartPanel* panel = nullptr;  // lives as long as this
    engine::Ref<engine::Object> select;
};

// The memory fragments, story by story.
class SJPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "SJPanel", .path = "shoujiPanel", .layer = 2, .resConfigs = Atlases({"shouji_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void RefreshPart();
    void RefreshRewardRed();
    void RefreshBtnState();
    void TurnTo(std::size_t page);

    engine::Ref<UIButton> closeBtn, left, right, originBtn, rewardBtn;
    std::vector<PartPanel*> parts;   // live as long as this, as do their tabs
    std::vector<ZhangjieBtn*> tabs;  // in the same order
    std::size_t select = 0;
};

}  // namespace duskvale
