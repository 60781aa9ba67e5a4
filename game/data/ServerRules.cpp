#include "game/data/ServerRules.h"

#include <algorithm>
#include <stdexcept>

#include "game/framework/base/Tools.h"

namespace duskvale {

int UpdateRule::LeastCode() const {
    return Tools::VersionToInt(leastVersion);
}

void UpdateRule::Members(engine::JsonMembers& json) {
    json("leastVersion", leastVersion);
    json("address", address);
    if (leastVersion.empty() != address.empty())
        throw std::invalid_argument("\"leastVersion\" and \"address\" need each other");
    // Games compare all three numbers: "2.4" would be older than any of them.
    if (!leastVersion.empty() && std::ranges::count(leastVersion, '.') != 2)
        throw std::invalid_argument("\"leastVersion\" needs three numbers, as 2.4.0: " + leastVersion);
    LeastCode();  // refuses what is no version
}

void ServerRules::Members(engine::JsonMembers& json) {
    json("staminaMax", engine::Within{staminaMax, 1, 1000000});
    // Written as records, so that the packer sees what these do not know.
    json("settings", sentSettings);
    json("settings", settings);
    json("zones", sentZones);
    json("zones", zones);
    json("update", update);
    json("newPlayer", newPlayer);
    json("adCards", adCards);
    json("mall", mall);
    json("souls", souls);
    json("runes", runes);
    json("letters", letters);
    json("dailyShare", dailyShare);
    json("endlessWeek", endlessWeek);
    json("matchTiers", matchTiers);
    json("matchWeek", matchWeek);
    json("strengthDay", strengthDay);
    json("endlessDay", endlessDay);
    json("rewardGroups", rewardGroups);
    json("matches", matches);
    json("run", run);
    if (!json.IsReading()) return;
    // The game needs a value for each.
    engine::Json whole = engine::ToJson(settings);
    whole.update(sentSettings);
    sentSettings = std::move(whole);
}

}  // namespace duskvale
