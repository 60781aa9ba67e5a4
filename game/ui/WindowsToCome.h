#pragma once
#include "game/framework/window/UICfg.h"

namespace duskvale {

// The windows that have no class yet. Opening one tells the player that it is still to come. Whoever builds one moves
// its `info` into the class.
// clang-format off
struct PvpLevelInfoWindow { static inline const UICfg info{.name = "PvpLevelInfoWindow", .path = "pvpLevelInfoWindow", .layer = 2, .openMovie = WindowOpenMovie::Scale, .closeMovie = WindowCloseMovie::Scale, .resConfigs = Atlases({"pvp_window_atlas"})}; };
struct PvpReportWindow { static inline const UICfg info{.name = "PvpReportWindow", .path = "pvpReportWindow", .layer = 2, .openMovie = WindowOpenMovie::Scale, .closeMovie = WindowCloseMovie::Scale, .resConfigs = Atlases({"pvp_window_atlas"})}; };
struct PvpResultWindow { static inline const UICfg info{.name = "PvpResultWindow", .path = "pvpResultWindow", .layer = 2, .resConfigs = Atlases({"pvp_window_atlas"})}; };
struct PvpGuideWindow { static inline const UICfg info{.name = "PvpGuideWindow", .path = "pvpGuide", .layer = 2, .resConfigs = Atlases({"game_atlas"})}; };
// clang-format on

}  // namespace duskvale
