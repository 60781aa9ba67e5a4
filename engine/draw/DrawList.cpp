/*
 * Turns the object tree into vertices, indices and items, plus an order to draw them in. Collect
 * walks the tree; components add graphics through Add, or windows through Cut. A graphic's Draw
 * then calls back into Quad or Triangles, which append to the open item. Close clips that item to
 * its windows, drops it if nothing is visible, and records its sort key. The open item is the last
 * one, so its vertices and indices can be cut back or replaced at the end of the buffers.
 */
#include "engine/draw/DrawList.h"

#include <algorithm>
#include <limits>

#include "engine/draw/Graphic.h"
#include "engine/draw/Mask.h"
#include "engine/draw/Texture.h"
#include "engine/scene/Object.h"

namespace engine {
namespace {

constexpr uint32_t maxItemVertices = 60000;  // indices have 16 bits, and clipping may add some

Rect Bounds(const Vec2* points, int count) {
    Vec2 min = points[0], max = points[0];
    for (int i = 1; i < count; ++i) {
        min = {std::min(min.x, points[i].x), std::min(min.y, points[i].y)};
        max = {std::max(max.x, points[i].x), std::max(max.y, points[i].y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

Rect Overlap(const Rect& a, const Rect& b) {
    const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    // Rectangles that lie apart give a negative size: 0 to 10 and 15 to 20 give x = 15 and width =
    // -5. Callers must test for that.
    return {x, y, std::min(a.x + a.width, b.x + b.width) - x, std::min(a.y + a.height, b.y + b.height) - y};
}

bool Touches(const Rect& a, const Rect& b) {
    // The comparisons are strict, so rectangles that merely share an edge don't touch.
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

Vertex Between(const Vertex& a, const Vertex& b, float t) {
    const auto mix = [t](float from, float to) { return from + (to - from) * t; };
    return {mix(a.x, b.x), mix(a.y, b.y), mix(a.u, b.u), mix(a.v, b.v), mix(a.r, b.r),
            mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a), mix(a.s, b.s), mix(a.t, b.t)};
}

// The part of a polygon to the left of the line from a to b.
void CutByLine(const std::vector<Vertex>& polygon, Vec2 a, Vec2 b, std::vector<Vertex>& left) {
    left.clear();
    const Vec2 along = b - a;
    // The cross product is positive to the left of the line, negative to the right and 0 on it.
    const auto side = [&](const Vertex& v) { return along.x * (v.y - a.y) - along.y * (v.x - a.x); };
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Vertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        const float sideFrom = side(from), sideTo = side(to);
        if (sideFrom >= 0) left.push_back(from);
        // The edge crosses the line where the side becomes 0: with 3 and -1 that is at 3 / 4 of
        // the way. As one side is negative and the other is not, the divisor can't be 0.
        if ((sideFrom >= 0) != (sideTo >= 0)) left.push_back(Between(from, to, sideFrom / (sideFrom - sideTo)));
    }
}

// Whether its light is brighter than white. Other materials only change the picture.
bool AddsGlow(const Material& material) {
    const auto found = material.values.find("_Color");
    // A "_Color" that holds another type than Color gives null and counts as no glow.
    const Color* light = found == material.values.end() ? nullptr : std::get_if<Color>(&found->second);
    return light && std::max({light->r, light->g, light->b}) > 1;
}

}  // namespace

void DrawList::Collect(Object& root) {
    vertices.clear();
    indices.clear();
    items.clear();
    softMasks.clear();
    windows_.clear();
    keys_.clear();
    bright = false;
    Visit(root, 1, 0, 0, -1);

    // The low half of a key is the item's index, so keys are unique and items of equal order stay
    // in the sequence they were added.
    if (!std::is_sorted(keys_.begin(), keys_.end())) std::sort(keys_.begin(), keys_.end());
    sorted.clear();
    // The cast drops the order and leaves the item's index.
    for (uint64_t key : keys_) sorted.push_back(static_cast<uint32_t>(key));
}

void DrawList::Visit(Object& object, float alpha, int order, int shift, int window) {
    alpha *= object.alpha();
    // A hidden object hides its whole subtree, since the children are visited from here.
    if (!object.activeSelf() || alpha <= 0) return;
    // An object's own order replaces the inherited one, but shifts add up. With order 5 and shift
    // 2 it draws at 7, and a child with neither does so too.
    order = object.order().value_or(order);
    shift += object.orderShift;

    // A Mask among the components changes inner_ through Cut. The object's own graphics keep the
    // outer window, and the children get the inner one.
    inner_ = window;
    for (const auto& component : object.components()) {
        if (!component->enabled()) continue;
        // Set anew for each component, because adding a graphic may change window_.
        alpha_ = alpha;
        order_ = order + shift;
        window_ = window;
        component->AddTo(*this);
    }
    // Taken before the children are visited, as their own visits overwrite inner_.
    const int inner = inner_;
    for (const auto& child : object.children()) Visit(*child, alpha, order, shift, inner);
}

void DrawList::Cut(const Mask& mask) {
    // Starting from inner_ makes several masks on one object narrow each other.
    inner_ = AddWindow(mask, inner_);
}

int DrawList::AddWindow(const Mask& mask, int parent) {
    const Transform2D& place = mask.object().worldTransform();
    const Rect rect = mask.Window();
    Window window;
    window.corners[0] = place.Apply({rect.x, rect.y});
    window.corners[1] = place.Apply({rect.x + rect.width, rect.y});
    window.corners[2] = place.Apply({rect.x + rect.width, rect.y + rect.height});
    window.corners[3] = place.Apply({rect.x, rect.y + rect.height});
    // Clip takes the left of each edge as the inside, so the corners must run counterclockwise.
    // Mirroring reverses them, and swapping two opposite corners puts that right.
    if (place.a * place.d - place.b * place.c < 0) std::swap(window.corners[1], window.corners[3]);  // mirrored
    window.parent = parent;
    // Without rotation or skew the window is itself a rectangle, so that its bounds can stand for
    // its shape.
    window.upright = place.b == 0 && place.c == 0;
    window.bounds = Bounds(window.corners, 4);
    // The parent's soft mask goes on applying unless this mask brings its own sprite, which takes
    // its place.
    window.softMask = parent < 0 ? -1 : windows_[parent].softMask;
    if (parent >= 0) window.bounds = Overlap(window.bounds, windows_[parent].bounds);

    if (mask.sprite && rect.width > 0 && rect.height > 0) {
        const Rect& part = mask.sprite->uv;
        // Maps the mask's rectangle onto its part of the texture. The y scale is negative because
        // v runs downwards: the rectangle's lower edge lands on part.y + part.height and its upper
        // edge on part.y.
        const float x = part.width / rect.width, y = -part.height / rect.height;
        const Transform2D toPart{x, 0, 0, y, part.x - rect.x * x, part.y + part.height - rect.y * y};
        // Read from right to left: from the world into the mask's own space, then onto the sprite.
        softMasks.push_back({mask.sprite->texture.get(), toPart * place.Inverse(), part, false});
        window.softMask = static_cast<int>(softMasks.size()) - 1;
    }
    windows_.push_back(window);
    return static_cast<int>(windows_.size()) - 1;
}

void DrawList::Add(Graphic& graphic) {
    if (graphic.color.a <= 0) return;
    graphic_ = &graphic;
    transform_ = graphic.object().worldTransform();
    // Changed before UseMaterial, which may still add a window of its own to this graphic.
    if (graphic.maskMode == Graphic::MaskMode::Ignore) window_ = -1;
    open_ = false;
    area_ = {0, 0, 1, 1};
    UseMaterial(graphic.material.get());
    graphic.Draw(*this);
    // Must come before graphic_ is reset, since closing reads its mask mode.
    Close();
    graphic_ = nullptr;
}

void DrawList::UseMaterial(const Material* material) {
    // The open item has to be closed with the window it was drawn under, before that changes
    // below.
    Close();
    material_ = material;
    additive_ = false;
    tint_ = {};
    if (!material) return;
    // Light that is added needs no shader of its own, so that it joins its neighbours' batch.
    if (material->shader == "additive") {
        additive_ = true;
        if (auto found = material->values.find("_Color"); found != material->values.end())
            if (const Color* tint = std::get_if<Color>(&found->second)) tint_ = *tint;
    }
    if (auto found = material->values.find("_StencilComp"); found != material->values.end()) {
        const float* comparison = std::get_if<float>(&found->second);
        // Without a mask for effects the graphic keeps its current window.
        const Mask* mask = comparison && *comparison != 0 ? Mask::ForEffects() : nullptr;
        if (mask) window_ = AddWindow(*mask, window_);
    }
}

bool DrawList::Sees(const Rect& place) const {
    // All four corners are needed, as a turned rectangle may have its extremes at any of them.
    const Vec2 corners[4] = {transform_.Apply({place.x, place.y}), transform_.Apply({place.x + place.width, place.y}),
                             transform_.Apply({place.x + place.width, place.y + place.height}),
                             transform_.Apply({place.x, place.y + place.height})};
    const Rect bounds = Bounds(corners, 4);
    // The canvas is centred on the origin.
    if (!Touches(bounds, {-canvas.x / 2, -canvas.y / 2, canvas.x, canvas.y})) return false;
    const bool outside = graphic_ && graphic_->maskMode == Graphic::MaskMode::Outside;
    // A graphic that shows outside its mask can't be ruled out by the window's bounds.
    return window_ < 0 || outside || Touches(bounds, windows_[window_].bounds);
}

float DrawList::PixelScale() const {
    // The determinant is the change in area, so its root is a mean scale: 2 by 8 gives 4. The
    // absolute value allows for mirroring.
    return std::sqrt(std::abs(transform_.a * transform_.d - transform_.b * transform_.c)) * pixelsPerUnit;
}

void DrawList::Quad(const Rect& place, const Texture* texture, const Rect& uv, Color color) {
    const float right = place.x + place.width, top = place.y + place.height;
    const Vec2 corners[4] = {{place.x, place.y}, {right, place.y}, {right, top}, {place.x, top}};
    Quad(corners, texture, uv, color);
}

void DrawList::Quad(const Vec2 (&corners)[4], const Texture* texture, const Rect& uv, Color color) {
    const float right = uv.x + uv.width, bottom = uv.y + uv.height;
    // The corners run from the lower left counterclockwise. The lower two take the larger v, while
    // the last two values run from 0 to 1 across the quad whatever part of the texture it shows.
    const Vertex quad[4] = {
        {corners[0].x, corners[0].y, uv.x, bottom, color.r, color.g, color.b, color.a, 0, 0},
        {corners[1].x, corners[1].y, right, bottom, color.r, color.g, color.b, color.a, 1, 0},
        {corners[2].x, corners[2].y, right, uv.y, color.r, color.g, color.b, color.a, 1, 1},
        {corners[3].x, corners[3].y, uv.x, uv.y, color.r, color.g, color.b, color.a, 0, 1},
    };
    static constexpr uint16_t order[6] = {0, 1, 2, 0, 2, 3};
    Triangles(quad, 4, order, 6, texture);
}

void DrawList::Triangles(const Vertex* added, int count, const uint16_t* order, int indexCount,
                         const Texture* texture) {
    // Open may close one item and begin another, so the vertex count must be read afterwards.
    Item& item = Open(texture);
    const uint32_t first = item.vertexCount;
    for (int i = 0; i < count; ++i) {
        Vertex v = added[i];
        const Vec2 place = transform_.Apply({v.x, v.y});
        v.x = place.x;
        v.y = place.y;
        // Colours are stored multiplied by alpha: a red of 1 at alpha 0.5 becomes 0.5. Additive
        // light then gets alpha 0, which in premultiplied blending leaves the background in full.
        const float alpha = v.a * alpha_ * tint_.a;
        v.r *= alpha * tint_.r;
        v.g *= alpha * tint_.g;
        v.b *= alpha * tint_.b;
        v.a = additive_ ? 0 : alpha;
        vertices.push_back(v);
    }
    // Indices count from the item's first vertex, not from the start of the buffer, which keeps
    // them within 16 bits.
    for (int i = 0; i < indexCount; ++i) indices.push_back(static_cast<uint16_t>(first + order[i]));
    item.vertexCount += count;
    item.indexCount += indexCount;
}

void DrawList::Hide(const Rect& place) {
    // Only what is certain: no part of a soft or turned mask, of another shader or of a turned picture.
    if (!open_ || material_ || alpha_ < 1 || transform_.b != 0 || transform_.c != 0) return;
    if (window_ >= 0 && (windows_[window_].softMask >= 0 || graphic_->maskMode == Graphic::MaskMode::Outside)) return;
    // The window's bounds equal what is really visible only if it and all its parents are upright.
    for (int window = window_; window >= 0; window = windows_[window].parent)
        if (!windows_[window].upright) return;
    const Vec2 corners[2] = {transform_.Apply({place.x, place.y}),
                             transform_.Apply({place.x + place.width, place.y + place.height})};
    Rect solid = Bounds(corners, 2);
    if (window_ >= 0) solid = Overlap(solid, windows_[window_].bounds);
    constexpr float worthIt = 3000;  // square units
    // The claim is kept with the open item, the last in the list. A place of 60 by 50 is just
    // large enough.
    if (solid.width > 0 && solid.height > 0 && solid.width * solid.height >= worthIt) items.back().solid = solid;
}

// Quads of one graphic with the same texture share an item.
DrawList::Item& DrawList::Open(const Texture* texture) {
    // A change of texture or area, or a full item, begins a new one.
    if (open_ && items.back().texture == texture && items.back().area == area_ &&
        items.back().vertexCount < maxItemVertices)
        return items.back();
    Close();
    open_ = true;
    // Additive light and an empty shader name count as no material, since the vertices already
    // carry the tint and the zero alpha.
    const Material* material =
        material_ && material_->shader != "additive" && !material_->shader.empty() ? material_ : nullptr;
    items.push_back({texture,
                     material,
                     window_ < 0 ? -1 : windows_[window_].softMask,
                     area_,
                     {},
                     {},
                     static_cast<uint32_t>(vertices.size()),
                     0,
                     static_cast<uint32_t>(indices.size()),
                     0});
    return items.back();
}

void DrawList::Close() {
    if (!open_) return;
    open_ = false;
    Item& item = items.back();
    const bool outside = graphic_->maskMode == Graphic::MaskMode::Outside;
    // Clipping comes before the bounds are measured, so that they cover what is left.
    if (window_ >= 0) Clip(item, window_, outside);

    // Starts inside out, so that the first vertex sets both ends.
    Vec2 min{std::numeric_limits<float>::max(), std::numeric_limits<float>::max()}, max = -min;
    bool isBright = item.material && AddsGlow(*item.material);
    for (size_t i = item.firstVertex; i < vertices.size(); ++i) {
        min = {std::min(min.x, vertices[i].x), std::min(min.y, vertices[i].y)};
        max = {std::max(max.x, vertices[i].x), std::max(max.y, vertices[i].y)};
        isBright = isBright || std::max({vertices[i].r, vertices[i].g, vertices[i].b}) > 1;
    }
    item.bounds = {min.x, min.y, max.x - min.x, max.y - min.y};
    // An item that was clipped away or lies off the canvas is taken back entirely and gets no key.
    if (item.indexCount == 0 || !Touches(item.bounds, {-canvas.x / 2, -canvas.y / 2, canvas.x, canvas.y})) {
        vertices.resize(item.firstVertex);
        indices.resize(item.firstIndex);
        items.pop_back();
        return;
    }
    bright = bright || isBright;
    // Flipping the top bit turns -1 into 0x7FFFFFFF and 0 into 0x80000000, which sort rightly as
    // unsigned numbers.
    const uint64_t order = static_cast<uint32_t>(order_) ^ 0x80000000u;  // so that negative ones come first
    keys_.push_back(order << 32 | (items.size() - 1));
}

void DrawList::Clip(Item& item, int window, bool outside) {
    if (outside && item.softMask >= 0) {
        // The sprite's cover decides, also where it reaches beyond the graphic.
        SoftMask mask = softMasks[item.softMask];
        mask.outside = true;
        softMasks.push_back(mask);
        item.softMask = static_cast<int>(softMasks.size()) - 1;
        return;
    }
    // Only the innermost window is shown from outside; its parents still cut in the usual way.
    for (bool subtract = outside; window >= 0; window = windows_[window].parent, subtract = false) {
        const Window& region = windows_[window];
        bool cuts = subtract;
        // A triangle lies within an upright window if its corners do, so an item that is wholly
        // inside skips the cutting.
        for (size_t i = item.firstVertex; i < vertices.size() && !cuts; ++i)
            cuts = !region.upright || !region.bounds.Contains({vertices[i].x, vertices[i].y});
        if (!cuts) continue;

        cut_.clear();
        cutIndices_.clear();
        const auto keep = [&](const std::vector<Vertex>& polygon) {
            const size_t first = cut_.size();
            cut_.insert(cut_.end(), polygon.begin(), polygon.end());
            // Splits the convex polygon into a fan around its first corner: four corners give 0,
            // 1, 2 and 0, 2, 3. Fewer than three give no triangle.
            for (size_t i = 2; i < polygon.size(); ++i)
                for (size_t corner : {first, first + i - 1, first + i})
                    cutIndices_.push_back(static_cast<uint16_t>(corner));
        };
        for (size_t i = item.firstIndex; i + 2 < indices.size(); i += 3) {
            polygons_[0].clear();
            for (size_t corner = 0; corner < 3; ++corner)
                polygons_[0].push_back(vertices[item.firstVertex + indices[i + corner]]);
            for (int edge = 0; edge < 4 && !polygons_[0].empty(); ++edge) {
                const Vec2 from = region.corners[edge], to = region.corners[(edge + 1) % 4];
                if (subtract) {  // what lies beyond this edge is seen; the rest goes on to the next edge
                    // With its ends swapped, the line keeps the part beyond the edge. As the rest
                    // alone goes on, the pieces kept at the four edges don't overlap.
                    CutByLine(polygons_[0], to, from, polygons_[1]);
                    keep(polygons_[1]);
                }
                CutByLine(polygons_[0], from, to, polygons_[1]);
                std::swap(polygons_[0], polygons_[1]);
            }
            if (!subtract) keep(polygons_[0]);
        }
        // The cut triangles no longer share vertices, so the item may have more of them than
        // before; the counts must follow.
        vertices.resize(item.firstVertex);
        vertices.insert(vertices.end(), cut_.begin(), cut_.end());
        indices.resize(item.firstIndex);
        indices.insert(indices.end(), cutIndices_.begin(), cutIndices_.end());
        item.vertexCount = static_cast<uint32_t>(cut_.size());
        item.indexCount = static_cast<uint32_t>(cutIndices_.size());
    }
}

}  // namespace engine
