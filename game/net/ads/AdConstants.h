#pragma once

// Settings of the build, for the platform's advertisements.
namespace duskvale::AdConstants {

inline constexpr const char* AppId = "duskvale";
// Every offer of the game shows those of one slot.
inline constexpr const char* Slot = "reward";

}  // namespace duskvale::AdConstants
