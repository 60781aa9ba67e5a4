#include "game/board/effects/TextType.h"

namespace duskvale {

const TextType& TextType::Of(NumberStyle style) {
    constexpr engine::Color loss{0.87f, 0.87f, 0.87f, 1};
    static constexpr TextType types[] = {
        {"", {1, 0.8f, 0, 1}, loss},
        {"icon_xue_2", {0.07f, 0.8f, 0.03f, 1}, {0.8f, 0.16f, 0.16f, 1}},
        {"icon_hujia_2", {1, 0.8f, 0, 1}, loss},
        {"icon_effct_doll", {0.8f, 0.75f, 0, 1}, loss},
        {"icon_shoupai", {0, 0.55f, 0.75f, 1}, loss},
    };
    return types[static_cast<int>(style)];
}

}  // namespace duskvale
