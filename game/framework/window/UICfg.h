#pragma once
#include <string>
#include <vector>

#include "game/framework/assets/ResLoadManager.h"

namespace duskvale {

enum class WindowOpenMovie { None, Scale, FrogIn, EndlessFrogIn };
enum class WindowCloseMovie { None, Scale, Left, Right, Fade };
enum class WindowSwitchMode { None, Frog, EndlessFrog };

// What the window table says about one window.
struct UICfg {
    std::string name;     // the key by which all code knows the window
    std::string path;     // its template
    bool isBase = false;  // stays open when the screens switch
    int layer = 0;        // 0 to 5, in front of the lower ones
    // What opening and closing look like where the caller does not say.
    WindowOpenMovie openMovie = WindowOpenMovie::None;
    WindowCloseMovie closeMovie = WindowCloseMovie::None;
    bool Noscale = false;  // the content keeps its size on small screens
    bool destroy = false;  // made anew for each opening
    // What must be loaded before it shows.
    std::vector<ResLoadManager::ResConfig> resConfigs = {};
};

}  // namespace duskvale
