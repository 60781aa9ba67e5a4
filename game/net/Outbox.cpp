#include "game/net/Outbox.h"

#include <algorithm>

#include "game/net/NetEventManager.h"
#include "game/protocol/HttpEventConfig.h"

namespace duskvale {

void Outbox::Keep(const HttpEventConfig& at, const std::string& data) {
    // Before the player's stores are loaded there is nothing to keep it with.
    if (!Instance) return;
    std::vector<Request>& requests = Instance->requests;
    // The newest whole state holds all earlier ones.
    const bool isWhole = at.Is(HttpEventConfig::WholeState);
    std::erase_if(requests,
                  [&](const Request& held) { return held.name == at.name && (isWhole || held.data == data); });
    requests.push_back({at.name, data});
    Instance->Save();
    PlayerPrefsTools::SaveSoon();
}

void Outbox::Answered(const HttpEventConfig& at, const std::string& data) {
    if (!Instance) return;
    const auto removed = std::erase_if(Instance->requests,
                                       [&](const Request& held) { return held.name == at.name && held.data == data; });
    if (removed > 0) Instance->Save();
}

void Outbox::SendAgain() {
    if (!Instance) return;
    // A copy: sending may end at once and change the list.
    const std::vector<Request> waiting = Instance->requests;
    for (const Request& request : waiting) NetEventManager::SendEvent(request.name, request.data, true);
}

void Outbox::Members(engine::JsonMembers& json) {
    json("requests", requests);
}

}  // namespace duskvale
