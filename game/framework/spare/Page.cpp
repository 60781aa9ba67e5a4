#include "game/framework/spare/Page.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/scene/Object.h"
#include "engine/ui/Layout.h"
#include "game/framework/assets/RM.h"
#include "game/framework/widget/Extends.h"

namespace duskvale {

void Page::Describe(engine::Fields& fields) {
    fields("item", item)("row", row)("cols", cols)("startX", startX)("startY", startY)("spaceX", spaceX)(
        "spaceY", spaceY)("scale", scale);
}

void Page::RefreshData(const ScrollData& data, int index) {
    IScrollCell::RefreshData(data, index);
    Init(false);
}

void Page::Init(bool isForce) {
    if (inited && !isForce) return;
    for (engine::Object* cell : cells) RM::BackToCache(item, *cell);
    cells.clear();
    engine::Object* next = RM::GetPrefab(item);
    inited = next != nullptr;
    if (!inited) return;

    engine::Relayout(object());
    const engine::Vec2 step{scale.x * (next->size().x + spaceX), scale.y * (next->size().y + spaceY)};
    const auto fitting = [](float room, float length) { return std::max(1, static_cast<int>(room / length)); };
    if (row == 0) row = fitting(object().size().y - startY, step.y);
    if (cols == 0) cols = fitting(object().size().x - startX, step.x);
    for (int place = 0; place < row * cols; ++place) {
        if (!next) next = RM::GetPrefab(item);
        Extends::SetParentInSpriteGroup(*next, object());
        next->SetAnchors({0, 1}, {0, 1});
        next->SetPivot({0, 1});
        next->SetScale(scale);
        next->SetAnchoredPosition(
            {startX + step.x * static_cast<float>(place % cols), -startY - step.y * static_cast<float>(place / cols)});
        cells.push_back(std::exchange(next, nullptr));
    }
}

}  // namespace duskvale
