#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/assets/Fields.h"
#include "engine/draw/Text.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

bool IsPlaced(const Object& child) {
    return child.activeSelf() && child.anchorMin() == child.anchorMax();
}

// Its own arrangers, so that its size is right. What lies deeper has arrangers that run by themselves.
void ArrangeOne(Object& object) {
    for (const auto& component : object.components())
        if (auto* arranger = dynamic_cast<Arranger*>(component.get()); arranger && arranger->enabled())
            arranger->Arrange();
}

}  // namespace

void Arranger::OnLateFrame(float) {
    // A layout above arranges its children itself, after it has given them their width.
    const Object* parent = object().parent();
    const Layout* above = parent ? parent->Get<Layout>() : nullptr;
    if (!above || !above->IsActive() || !IsPlaced(object())) Arrange();
}

void Relayout(Object& object) {
    object.Walk([](Object& each) { ArrangeOne(each); }, false);
    // Sizes may depend on what lies deeper: once more from below.
    std::vector<Object*> all;
    object.Walk([&](Object& each) { all.push_back(&each); }, false);
    for (size_t i = all.size(); i-- > 0;) ArrangeOne(*all[i]);
}

void Layout::Describe(Fields& fields) {
    fields("flow", flow, {"Row", "Column", "Grid"})("spacing", spacing)("align", align)("cell", cell);
    fields("left", left)("bottom", bottom)("right", right)("top", top)("columns", columns);
    fields("stretch", stretch)("fitWidth", fitWidth)("fitHeight", fitHeight);
}

void Layout::Arrange() {
    Object& self = object();
    const auto& children = self.children();
    const Vec2 room = self.size() - Vec2{left + right, bottom + top};

    int count = 0;
    Vec2 content;  // the size of all children together
    for (const auto& child : children) {
        if (!IsPlaced(*child)) continue;
        ++count;
        if (flow == Flow::Grid) {
            child->SetSize(cell);
        } else if (stretch) {
            child->SetSize(flow == Flow::Row ? Vec2{child->size().x, room.y} : Vec2{room.x, child->size().y});
        }
        ArrangeOne(*child);
        const Vec2 size = child->size() * child->scale();
        if (flow == Flow::Row) {
            content = {content.x + size.x + (count > 1 ? spacing.x : 0), std::max(content.y, size.y)};
        } else if (flow == Flow::Column) {
            content = {std::max(content.x, size.x), content.y + size.y + (count > 1 ? spacing.y : 0)};
        }
    }
    int across = columns;
    if (flow == Flow::Grid) {
        if (across <= 0) across = std::max(1, static_cast<int>((room.x + spacing.x) / (cell.x + spacing.x)));
        const int wide = std::min(across, count), high = (count + across - 1) / across;
        content = count == 0 ? Vec2{} : (cell + spacing) * Vec2{float(wide), float(high)} - spacing;
    }
    if (fitWidth || fitHeight)
        self.SetSize({fitWidth ? content.x + left + right : self.size().x,
                      fitHeight ? content.y + bottom + top : self.size().y});

    // From the upper left corner of the contents, in the object's own space.
    const Rect rect = self.rect();
    const Vec2 free = self.size() - Vec2{left + right, bottom + top} - content;
    const Vec2 corner{rect.x + left + free.x * align.x, rect.y + bottom + free.y * align.y + content.y};
    Vec2 at = corner;
    int index = 0;
    for (const auto& child : children) {
        if (!IsPlaced(*child)) continue;
        const Vec2 size = child->size() * child->scale();
        Vec2 place = at;  // of the child's upper left corner
        if (flow == Flow::Row) {
            place.y -= (content.y - size.y) * (1 - align.y);
            at.x += size.x + spacing.x;
        } else if (flow == Flow::Column) {
            place.x += (content.x - size.x) * align.x;
            at.y -= size.y + spacing.y;
        } else {
            const int column = index % across, line = index / across;
            place = corner + Vec2{float(column), -float(line)} * (cell + spacing);
        }
        child->SetLocalPosition({place.x + size.x * child->pivot().x, place.y - size.y * (1 - child->pivot().y)});
        ++index;
    }
}

void FitText::Describe(Fields& fields) {
    fields("width", width)("height", height)("mostWidth", mostWidth)("margin", margin);
}

void FitText::Arrange() {
    const Text* text = object().Get<Text>();
    if (!text) return;
    Vec2 size = object().size() - margin;
    if (width) size.x = std::ceil(text->PreferredWidth());
    if (width && mostWidth > 0) size.x = std::min(size.x, mostWidth);
    if (height) size.y = std::ceil(text->PreferredHeight(size.x));
    object().SetSize(size + margin);
}

}  // namespace engine
