#pragma once
#include <string>

#include "engine/base/Geometry.h"

namespace duskvale {

// Values of the whole process, set at the start.
struct Global {
    // Both folders end with "/": where saves lie, and where downloads do.
    static inline std::string savePath;
    static inline std::string CachePath;
    // Where the players' saves lie below savePath. Every server counts its players from 1, so each has its own; empty
    // for the one that starts with the game, else a path that ends with "/".
    static inline std::string serverFolder;

    // The screen in pixels, and the canvas that fills it; both change when the player resizes the window.
    static inline engine::Vec2 screenSize;
    static inline engine::Vec2 canvasSize;
    static constexpr engine::Vec2 designSize{750, 1334};
    // Canvas units for a pixel.
    static inline float gameScale = 1;
    static inline engine::Vec2 screenScale{1, 1};
};

}  // namespace duskvale
