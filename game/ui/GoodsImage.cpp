#include "game/ui/GoodsImage.h"

#include "engine/draw/Image.h"
#include "game/data/config/GoodsManager.h"
#include "game/framework/assets/RM.h"

namespace duskvale {

bool ShowGoods(engine::Image& image, int goodsId) {
    const GoodsCfg* goods = goodsId > 0 ? GoodsManager::GetGameGoods(goodsId) : nullptr;
    const engine::SpritePtr sprite = goods ? RM::GetSprite(goods->res) : nullptr;
    if (!sprite) return false;
    image.sprite = sprite;
    return true;
}

}  // namespace duskvale
