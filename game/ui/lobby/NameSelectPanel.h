#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/framework/window/Window.h"

namespace engine {
class Text;
}

namespace duskvale {

class UIButton;

// A part of a name on a button; empty while its number is 0.
class NameSelectItem : public engine::Component {
  public:
    int Id() const { return _id; }
    void SetId(int id);
    void Show(bool visible);
    std::string Name() const;

    void Describe(engine::Fields& fields) override;

  private:
    void ShowText();

    int _id = 0;  // place in the table of names, from 1
    engine::Ref<engine::Text> text;
    engine::Tween _tweener;
};

// Names are put together from two parts out of a changing choice.
class NameSelectPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "nameSelectPanel", .path = "nameSelectPanel", .layer = 2, .resConfigs = Atlases({"name_atlas"})};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;
    void OnClosed() override;

  private:
    void SelectName(NameSelectItem& item);
    void Select(NameSelectItem& slot);
    void ClickRefresh();
    void Refill();
    void RefreshSure();
    void Close(bool needSave);
    void UserInfoChange();

    std::vector<NameSelectItem*> items;  // live as long as this
    engine::Ref<NameSelectItem> prefix, suffix, _nowSelected;
    engine::Ref<engine::Object> selectBorder, refreshIcon;
    engine::Ref<UIButton> refreshBtn, backBtn, sureBtn;
    std::array<int, 2> _old{};
    bool isFirst = false;
};

}  // namespace duskvale
