#include "game/framework/assets/MergeAtlas.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

#include "engine/draw/PagePlan.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Texture.h"

namespace duskvale {
namespace {

using engine::PagePlan;
using engine::Pixels;
using engine::SpritePtr;
using engine::Texture;

// A part of a texture, in pixels, and where it goes.
struct Copy {
    Texture::Source from;
    int x, y, width, height;
    PagePlan::Place to;

    explicit Copy(const SpritePtr& picture) : from(picture->texture->source()) {
        const auto pixels = [](float part, int whole) {
            return static_cast<int>(std::lround(part * static_cast<float>(whole)));
        };
        x = pixels(picture->uv.x, from.width);
        y = pixels(picture->uv.y, from.height);
        width = pixels(picture->uv.width, from.width);
        height = pixels(picture->uv.height, from.height);
    }

    // A lost picture leaves its place empty, and is told.
    void Onto(Pixels& page) const {
        const Texture::Sizes whole = from.load ? from.load(1) : Texture::Sizes();
        if (whole.empty()) return;
        for (int row = 0; row < height; ++row) {
            uint8_t* target = &page.rgba[(static_cast<std::size_t>(to.y + row) * page.width + to.x) * 4];
            std::memcpy(target, whole.front().At(x, y + row), static_cast<std::size_t>(width) * 4);
        }
    }
};

}  // namespace

MergeAtlas::MergeAtlas(int size, const std::vector<SpritePtr>& pictures, int gap) {
    std::vector<Copy> copies(pictures.begin(), pictures.end());
    std::vector<PagePlan::Size> boxes;
    for (const Copy& copy : copies) boxes.push_back({copy.width, copy.height});
    const PagePlan plan = engine::ArrangeBoxes(boxes, size, gap);
    if (plan.pages.size() != 1) throw std::runtime_error("图集打包失败");
    for (std::size_t i = 0; i < copies.size(); ++i) copies[i].to = plan.places[i];

    const auto [width, height] = plan.pages.front();
    const auto load = [copies, width = width, height = height](float share) {
        Pixels page{width, height, std::vector<uint8_t>(static_cast<std::size_t>(width) * height * 4), true};
        for (const Copy& copy : copies) copy.Onto(page);
        return Texture::Shrink(std::move(page), share);
    };
    // Whole from the first: a card that is shown large would have all of them loaded again, in one frame.
    const auto texture = std::make_shared<Texture>(Texture::Source{width, height, 0, load}, Texture::Sizes());
    texture->Prepare();
    for (std::size_t i = 0; i < copies.size(); ++i) {
        engine::Sprite sprite = *pictures[i];
        const auto part = [](int pixels, int whole) { return static_cast<float>(pixels) / static_cast<float>(whole); };
        sprite.texture = texture;
        sprite.uv = {part(copies[i].to.x, width), part(copies[i].to.y, height), part(copies[i].width, width),
                     part(copies[i].height, height)};
        sprites[sprite.name] = std::make_shared<engine::Sprite>(sprite);
    }
}

SpritePtr MergeAtlas::GetSprite(std::string_view name) const {
    const auto found = sprites.find(name);
    return found == sprites.end() ? nullptr : found->second;
}

}  // namespace duskvale
