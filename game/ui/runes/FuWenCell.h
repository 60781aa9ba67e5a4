#pragma once
#include <memory>
#include <optional>

#include "engine/draw/Image.h"
#include "game/framework/widget/IScrollCell.h"

namespace duskvale {

struct FuWenData;

// The entry of a rune in the list.
struct FuwenCellData {
    std::shared_ptr<FuWenData> vo;
    // The list is taking runes apart, and this one is chosen for it.
    bool isRecycling = false, isSelect = false;
    // The cell glides to its next place, from where it stood last.
    bool isMovie2 = false;
    std::optional<engine::Vec2> dataPosition;
};

class FuWenCell : public IScrollCell {
  public:
    void RefreshData(const ScrollData& data, int index) override;
    void SetAnchordPosition(engine::Vec2 position) override;
    void Describe(engine::Fields& fields) override;
    void OnLoaded() override;

  private:
    engine::Ref<engine::Image> bg, icon, head;
    engine::Ref<engine::Object> stars, selector, selectSate;
};

}  // namespace duskvale
