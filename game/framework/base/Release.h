#pragma once
#include <string>

// What is set for each release.
namespace duskvale::Release {

// The game server's base address, set anew at each start; its path ends in "/server/client/".
inline std::string server = "http://127.0.0.1:8080/server/client/";
// The application's version text, such as "2.4.0".
inline const std::string GameVersion = "2.4.0";
// The page that the links to the privacy policy open.
inline const std::string privacyPolicy = "/server/privacyPolicy";

// An address that begins with "/" is on the game's own server.
inline std::string Absolute(const std::string& address) {
    if (!address.starts_with('/')) return address;
    return server.substr(0, server.find('/', server.find("://") + 3)) + address;
}

}  // namespace duskvale::Release
