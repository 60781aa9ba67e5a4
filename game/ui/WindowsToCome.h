#pragma once
#include "game/framework/window/UICfg.h"

namespace duskvale {

// The windows that have no class yet. Opening one tells the player that it is still to come. Whoever builds one moves
// its `info` into the class.
// clang-format off
struct UpgradeStore { static inline const UICfg info{.name = "upgradeWindow", .path = "upgradeStoreWindow", .resConfigs = Atlases({"upgrade_store_atlas", "cards_atlas"})}; };
struct LuckyHelp { static inline const UICfg info{.name = "LuckyHelp", .path = "luckyHelpPanel", .layer = 3, .openMovie = WindowOpenMovie::Scale, .closeMovie = WindowCloseMovie::Scale}; };
struct EndlessOverPanel { static inline const UICfg info{.name = "eop", .path = "endlessOverPanel", .layer = 3}; };
struct EndlessBuffPanel { static inline const UICfg info{.name = "endlessBuffPanel", .path = "endlessBuffPanel", .layer = 1, .openMovie = WindowOpenMovie::Scale}; };
struct QianghuaShuxingPanel { static inline const UICfg info{.name = "QianghuaShuxingPanel", .path = "QianghuaShuxing", .layer = 1}; };
struct EndlessStarCompletedPanel { static inline const UICfg info{.name = "EndlessStarCompletedPanel", .path = "endlessLevelStartCompleted", .layer = 2, .closeMovie = WindowCloseMovie::Scale}; };
struct EndlessSelectWindow { static inline const UICfg info{.name = "EndlessSelectWindow", .path = "endlessSelectWindow", .resConfigs = Atlases({"endless_atlas", "game_atlas"}), .showsCurrencies = true}; };
struct CardGroupSelectList { static inline const UICfg info{.name = "CardGroupSelectList", .path = "cardGroupSelectList", .layer = 3, .openMovie = WindowOpenMovie::Scale, .closeMovie = WindowCloseMovie::Scale, .resConfigs = Atlases({"card_group_atlas", "upgrade_store_atlas", "cards_atlas"})}; };
struct PvpWindow { static inline const UICfg info{.name = "PvpWindow", .path = "pvpWindow", .layer = 1, .resConfigs = Atlases({"pvp_window_atlas", "role_panel_atlas"})}; };
struct PvpLevelInfoWindow { static inline const UICfg info{.name = "PvpLevelInfoWindow", .path = "pvpLevelInfoWindow", .layer = 2, .openMovie = WindowOpenMovie::Scale, .closeMovie = WindowCloseMovie::Scale, .resConfigs = Atlases({"pvp_window_atlas"})}; };
struct PvpReportWindow { static inline const UICfg info{.name = "PvpReportWindow", .path = "pvpReportWindow", .layer = 2, .openMovie = WindowOpenMovie::Scale, .closeMovie = WindowCloseMovie::Scale, .resConfigs = Atlases({"pvp_window_atlas"})}; };
struct PvpResultWindow { static inline const UICfg info{.name = "PvpResultWindow", .path = "pvpResultWindow", .layer = 2, .resConfigs = Atlases({"pvp_window_atlas"})}; };
struct PvpGuideWindow { static inline const UICfg info{.name = "PvpGuideWindow", .path = "pvpGuide", .layer = 2, .resConfigs = Atlases({"game_atlas"})}; };
// clang-format on

}  // namespace duskvale
