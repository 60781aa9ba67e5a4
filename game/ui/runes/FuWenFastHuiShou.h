#pragma once
#include <array>
#include <string>
#include <vector>

#include "engine/draw/Text.h"
#include "engine/ui/Toggle.h"

namespace duskvale {

class UIButton;

// Takes apart all runes of some qualities at once, but for those that are worn and those of the best quality.
class FuWenFastHuiShou : public engine::Component {
  public:
    void Open(const engine::Object& anchor);
    void Close();
    void Refresh();
    bool isOpen = false;

    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    // As in "蓝色符文(2)", the colour's name in its colour.
    std::string Label(std::size_t quality) const;
    void ClickOk();

    std::vector<engine::Toggle*> toggles;  // live as long as this
    engine::Ref<engine::Object> choices, window, mask;
    engine::Ref<UIButton> ok;
    std::array<int, 4> qualitys{};
};

}  // namespace duskvale
