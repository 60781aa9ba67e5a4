#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
class Text;
}  // namespace engine

namespace duskvale {

class UIButton;

// A formula of the book. One that the player has not discovered shows neither its crystals nor what it gives.
class CrystalBoolItem : public engine::Component {
  public:
    void SetData(const std::string& key, const std::string& text, bool isDiscovered);

    void Describe(engine::Fields& fields) override;

  private:
    std::array<engine::Ref<engine::Image>, 3> crystalIcons;
    engine::Ref<engine::Text> content;
    engine::Ref<engine::Image> markIcon;
};

// The book of crystal formulas.
class CrystalBookPanel : public Window {
  public:
    static inline const UICfg info{.name = "CrystalBookPanel", .path = "crystalBookPanel", .layer = 1};

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;
    void OnOpen() override;

  private:
    void SetList();

    engine::Ref<UIButton> close;
    engine::Ref<engine::ScrollView> scroll;
    engine::Ref<engine::Object> listBox;
    std::vector<CrystalBoolItem*> listItem;  // live as long as this
};

}  // namespace duskvale
