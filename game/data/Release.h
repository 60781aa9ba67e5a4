#pragma once
#include <string>

// What is set for each release.
namespace duskvale::Release {

// The game server's base address, a setting of the build; its path ends in "/server/client/".
inline std::string server = "http://127.0.0.1:8080/server/client/";
// The application's version text, such as "2.4.0".
inline const std::string GameVersion = "2.4.0";

}  // namespace duskvale::Release
