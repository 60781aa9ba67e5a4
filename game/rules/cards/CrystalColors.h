#pragma once

// The crystal colours of a role.
namespace duskvale::CrystalColors {

inline constexpr int Count = 3;
inline constexpr int Red = 0;
inline constexpr int Yellow = 1;
inline constexpr int Blue = 2;

}  // namespace duskvale::CrystalColors
