#pragma once
#include <string_view>

#include "engine/base/Geometry.h"
#include "engine/draw/Texture.h"

namespace duskvale {

// Hue as a fraction of a full turn, saturation, value and alpha.
struct HsvColor {
    float h = 0, s = 0, v = 0, a = 1;
};

class ColorUtil {
  public:
    // A code of the tables: "#RRGGBB" or "#RRGGBBAA", with or without "#". Anything else is clear and gets logged.
    static engine::Color FormString(std::string_view code);
    static HsvColor RGBToHSV(engine::Color color);
    static engine::Color HSVToRGB(HsvColor color);
    // Soft grey noise, twenty clouds across.
    static engine::TexturePtr RandomTexture(int width, int height);
};

}  // namespace duskvale
