#pragma once

namespace engine {
class Image;
}

namespace duskvale {

// Shows the picture of some goods: an avatar, a frame, a currency. False, and nothing changes, when there is none.
bool ShowGoods(engine::Image& image, int goodsId);

}  // namespace duskvale
