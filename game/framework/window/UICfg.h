#pragma once
#include <initializer_list>
#include <string>
#include <vector>

#include "game/framework/assets/ResLoadManager.h"

namespace duskvale {

enum class WindowOpenMovie { None, Scale, FrogIn, EndlessFrogIn };
enum class WindowCloseMovie { None, Scale, Left, Right, Fade };
enum class WindowSwitchMode { None, Frog, EndlessFrog };

// Everything that the game knows about a window before it opens. Its class says it once, as `info`.
struct UICfg {
    std::string name;     // its key, and the name of its object in the scene
    std::string path;     // its template
    bool isBase = false;  // stays open when the screens switch
    // 0 to 5, in front of the lower ones: 0 has the full screens, 1 to 3 panels and popups, 4 what guides and warns, 5
    // the questions before all others.
    int layer = 0;
    // What opening and closing look like where the caller does not say.
    WindowOpenMovie openMovie = WindowOpenMovie::None;
    WindowCloseMovie closeMovie = WindowCloseMovie::None;
    bool Noscale = false;  // the content keeps its size on small screens
    bool destroy = false;  // made anew for each opening
    // What must be loaded before it shows.
    std::vector<ResLoadManager::ResConfig> resConfigs = {};
    bool showsCurrencies = false;  // the player's currencies stay in sight over it
};

// Bundles whose sprites a window shows.
inline std::vector<ResLoadManager::ResConfig> Atlases(std::initializer_list<const char*> names) {
    std::vector<ResLoadManager::ResConfig> configs;
    for (const char* name : names) configs.push_back({name, {{name}}});
    return configs;
}

}  // namespace duskvale
