#pragma once
#include <cstddef>
#include <iterator>

#include "game/protocol/Kinds.h"

// What the server counts over the whole account.
namespace duskvale::Counters {

// Diamonds for watching advertisements.
inline constexpr const char* AdDiamonds = "Diamonds_ad";
// Hours of what the monsters' souls produce, once the player takes it.
inline constexpr const char* SoulHours = "yjk_soul";

// What tasks ask for.
inline constexpr const char* Runs[] = {"", "runs", "runs_endless", "runs_daily", "runs_pvp"};  // by game mode
static_assert(std::size(Runs) == static_cast<std::size_t>(GameMode::Count));
inline constexpr const char* Ads = "ads";
inline constexpr const char* DeckEdits = "deck_edits";
inline constexpr const char* SoulHarvests = "soul_harvests";
inline constexpr const char* Activity = "activity";  // the points that tasks bring
inline constexpr const char* Summons = "summons";
inline constexpr const char* Purchases = "purchases";
inline constexpr const char* RuneUpgrades = "rune_upgrades";
inline constexpr const char* Upgrades = "upgrades";  // of cards and roles

}  // namespace duskvale::Counters
