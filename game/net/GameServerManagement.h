#pragma once
#include <vector>

#include "game/data/config/Cfgm.h"

namespace duskvale {

// The server's zones: which one the player enters, and which ones are still to open.
class GameServerManagement {
  public:
    static std::vector<ZoneStatusVo> serverList;

    static void UpdateServerList(std::vector<ZoneStatusVo> zones);
    // The player's zone, else the first one. Null while the list is empty.
    static const ZoneStatusVo* GetCurrentServerInfo();
    // Null for an unknown zone.
    static const ZoneStatusVo* GetServerInfo(int zoneId);
    // The next login goes to this zone.
    static void ChangeServer(int zoneId);

  private:
    static void Watch();
    static void StopWatch();
};

}  // namespace duskvale
