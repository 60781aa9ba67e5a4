#pragma once
#include "game/protocol/records/LoginRecords.h"

namespace duskvale {

// The player's stores as a whole.
class DataManager {
  public:
    // The server's versions at login.
    static SaveDataVersion netVersion;

    // Loads the stores of the current user (see PlayerPrefsTools::ResetNowUser). A store that cannot be read starts
    // empty, and the server then sends its block whole.
    static void LoadLocalData();
    // The versions that the game holds, for the server to send what is newer.
    static SaveDataVersion LocalVersions();
    // Whether there is what every player has from his first day. Without it there is no way into a run.
    static bool IsPlayable();
};

}  // namespace duskvale
