#pragma once

namespace duskvale {

// From an accepted login to the player's data and back to the title screen.
class LoginFlow {
  public:
    // The player may play: loads his stores, and asks the server for what is newer.
    static void InitPlayerData();
    // Covers the screen until the first of it is there. After that he can go on without the server.
    static void WaitForData();
    static inline bool hasData = false;
    // Logs out of the platform, whose answer brings back the title screen. Without an answer the logout happens here.
    static void Logout();
};

}  // namespace duskvale
