/*
 * Spells each shader property name once as an inline constant, so that code setting a material
 * value shares one string and a mistyped name fails to compile.
 */
#pragma once

// Names of the game's shader properties.
namespace duskvale::ShaderProperty {

inline constexpr const char* Pos = "_Pos";
inline constexpr const char* Scale = "_Scale";
inline constexpr const char* Color = "_Color";
inline constexpr const char* Width = "_Width";
inline constexpr const char* OtherTex = "_OtherTex";
inline constexpr const char* OtherTexUV = "_OtherTexUV";
inline constexpr const char* MainTexUV = "_MainTexUV";
inline constexpr const char* Step = "_Step";

}  // namespace duskvale::ShaderProperty
