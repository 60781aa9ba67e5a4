#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/Material.h"

namespace engine {

class Graphic;
class Mask;
class Object;

struct Vertex {
    float x, y;        // canvas
    float u, v;        // texture
    float r, g, b, a;  // weighted by the opacity; may exceed 1 where it shall glow
    // For materials: the place within the graphic from 0 to 1, whatever part of an atlas it shows.
    float s, t;
};

// What one frame shows, before it is batched. Its memory is kept from frame to frame.
class DrawList {
  public:
    // Set before collecting.
    Vec2 canvas{750, 1334};
    float pixelsPerUnit = 1;  // of the screen, for one canvas unit
    float time = 0;           // seconds, for what moves by itself

    // Walks the tree, lets everything active add itself, and sorts.
    void Collect(Object& root);

    // How often the screen's area is coloured, after all clipping and hiding: phones pay for each time. Slow.
    float Fill() const;

    // --- For graphics, while they draw. Positions are in the object's own space; a texture of none is plain white.
    void Quad(const Rect& place, const Texture* texture, const Rect& uv, Color color);
    // Corners: lower left, lower right, upper right, upper left.
    void Quad(const Vec2 (&corners)[4], const Texture* texture, const Rect& uv, Color color);
    // The most general form. Vertices have straight colours, which the opacity of the object then weakens.
    void Triangles(const Vertex* vertices, int count, const uint16_t* indices, int indexCount, const Texture* texture);
    // What was drawn last leaves nothing of all that lies behind this place.
    void Hide(const Rect& place);
    // Draws what follows from the same graphic with another material.
    void UseMaterial(const Material* material);
    // Adds light instead of covering, without a material and so without a batch of its own.
    void UseAdditive(bool additive) { additive_ = additive; }
    // For materials that look beyond the quad: the whole sprite's part of the texture.
    void UseArea(const Rect& uv) { area_ = uv; }

    // False when nothing of this part of the object's own space is on the screen or inside its masks.
    bool Sees(const Rect& place) const;
    const Transform2D& transform() const { return transform_; }
    // Screen pixels for one unit of the object's own space.
    float PixelScale() const;

    // --- For what components add.
    void Add(Graphic& graphic);
    void Cut(const Mask& mask);  // everything below the mask's object

    // --- For the renderer.
    struct SoftMask {
        const Texture* texture = nullptr;
        Transform2D toTexture;  // from the canvas
        Rect part;              // of the texture: the sprite
        bool outside = false;
        bool operator==(const SoftMask&) const = default;
    };
    struct Item {
        const Texture* texture;
        const Material* material;
        int softMask;  // index into softMasks, -1: none
        Rect area;
        Rect bounds;                                                // on the canvas
        Rect solid;                                                 // likewise: where nothing behind it can be seen
        uint32_t firstVertex, vertexCount, firstIndex, indexCount;  // indices count from the item's first vertex
    };
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
    std::vector<Item> items;
    std::vector<uint32_t> sorted;  // the order in which items are drawn
    std::vector<SoftMask> softMasks;
    bool bright = false;  // something may be brighter than white

  private:
    // What masks leave of the screen: a convex region, and the nearest sprite mask.
    struct Window {
        Vec2 corners[4];  // counter-clockwise, on the canvas
        int parent;       // the one around it, which clips too; -1: none
        int softMask;
        Rect bounds;   // of everything that can be seen through it
        bool upright;  // then `bounds` says it all
    };

    void Visit(Object& object, float alpha, int order, int shift, int window);
    int AddWindow(const Mask& mask, int parent);
    Item& Open(const Texture* texture);
    void Close();
    void Clip(Item& item, int window, bool outside);

    std::vector<Window> windows_;
    std::vector<uint64_t> keys_;  // order and place in the tree of each item
    std::vector<Vertex> polygons_[2], cut_;
    std::vector<uint16_t> cutIndices_;

    Transform2D transform_;
    float alpha_ = 1;
    int order_ = 0;
    int window_ = -1, inner_ = -1;  // for the object's own graphics, and for what lies below it
    Graphic* graphic_ = nullptr;
    const Material* material_ = nullptr;
    bool additive_ = false;
    bool open_ = false;  // the last item still grows
    Rect area_;
    Color tint_;
};

}  // namespace engine
