#pragma once
#include <string>
#include <vector>

#include "game/framework/widget/IScrollCell.h"
#include "game/framework/window/Window.h"

namespace engine {
class ScrollView;
class Text;
}  // namespace engine

namespace duskvale {

class Scroll;
class UIButton;

// Something to collect, where it comes from, and whether the player has it.
class JiyiPartCell : public IScrollCell {
  public:
    struct Data {
        std::string name, origin;
        bool isComplete = false;
    };

    void RefreshData(const ScrollData& data, int index) override;

    void Describe(engine::Fields& fields) override;

  private:
    engine::Ref<engine::Text> jiyiName, origin;
    engine::Ref<engine::Object> state;
};

// Where to find the fragments of a story, or the souls of all monsters.
class JiyiOriginPanel : public Window {
  public:
    static inline const UICfg info{
        .name = "JiyiOriginPanel", .path = "partOriginPanel", .layer = 3, .resConfigs = Atlases({"shouji_atlas"})};

    void OpenOrigin(int group);
    void OpenOrigin();

    void Describe(engine::Fields& fields) override;
    void OnCreated() override;

  private:
    void Show(const std::vector<JiyiPartCell::Data>& list);

    engine::Ref<Scroll> scroll;
    engine::Ref<engine::ScrollView> view;
    engine::Ref<UIButton> closeBtn;
};

}  // namespace duskvale
