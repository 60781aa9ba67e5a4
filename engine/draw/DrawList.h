#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/draw/Material.h"

namespace engine {

class Object;

struct Vertex {
    float x, y;        // canvas
    float u, v;        // texture
    float r, g, b, a;  // may exceed 1 where it shall glow
    // For materials: the place within the graphic from 0 to 1, whatever part of an atlas it shows.
    float s, t;
};

// What one frame shows, before it is sorted and batched. Its memory is kept from frame to frame.
class DrawList {
  public:
    // Walks the tree and lets every active graphic add itself.
    void Collect(Object& root);

    // --- For graphics, while they draw. Positions are in the object's own space.
    void Quad(const Rect& place, const Texture* texture, const Rect& uv, Color color);
    void Quad(const Vec2 (&corners)[4], const Texture* texture, const Rect& uv, Color color);
    void Triangles(const Vertex* vertices, int count, const uint16_t* indices, int indexCount, const Texture* texture);
    // Draws what follows from the same graphic with another material.
    void UseMaterial(const Material* material);

    struct Item {
        int order;
        uint32_t sequence;  // tree order
        const Texture* texture;
        const Material* material;
        int clip;  // index into clips, -1: none
        uint32_t firstVertex, firstIndex, indexCount;
    };
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Item> items;  // sorted by Collect
    std::vector<Rect> clips;  // canvas rectangles of masks

  private:
    Item current_{};
    Transform2D transform_;
    float alpha_ = 1;
};

}  // namespace engine
