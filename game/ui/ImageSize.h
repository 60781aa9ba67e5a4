#pragma once

namespace engine {
class Image;
}

namespace duskvale {

// Makes a background cover the whole canvas and keep its shape.
void SetImageSize(engine::Image& image);

}  // namespace duskvale
