#include "game/ui/ImageSize.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/draw/Image.h"
#include "engine/scene/Object.h"

namespace duskvale {

void SetImageSize(engine::Image& image) {
    if (!image.sprite) return;
    const engine::Vec2 canvas = engine::Engine::Get().canvas();
    const engine::Vec2 own = image.sprite->size;
    image.object().SetSize(own * std::max(canvas.x / own.x, canvas.y / own.y));
}

}  // namespace duskvale
