#pragma once

// What the server counts over the whole account.
namespace duskvale::Counters {

// Diamonds for watching advertisements.
inline constexpr const char* AdDiamonds = "Diamonds_ad";
// Hours of what the monsters' souls produce, once the player takes it.
inline constexpr const char* SoulHours = "yjk_soul";

}  // namespace duskvale::Counters
