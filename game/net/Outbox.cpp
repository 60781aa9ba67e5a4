#include "game/net/Outbox.h"

#include <algorithm>
#include <set>

#include "game/data/Constants.h"
#include "game/net/NetEventManager.h"

namespace duskvale {
namespace {

namespace Names = Constants::SendEventName;

}  // namespace

bool Outbox::IsLasting(const std::string& name) {
    static const std::set<std::string> names = {Names::GameOver, Names::AchieveComplete, Names::GotSoul,
                                                Names::JiYiPart, Names::GuideComplete};
    return names.count(name) > 0;
}

void Outbox::Keep(const std::string& name, const std::string& data) {
    // Before the player's stores are loaded there is nothing to keep it with.
    if (!Instance) return;
    std::vector<Request>& requests = Instance->requests;
    // A tutorial state is whole: the newest one holds all earlier ones.
    const bool isWhole = name == Names::GuideComplete;
    std::erase_if(requests, [&](const Request& held) { return held.name == name && (isWhole || held.data == data); });
    requests.push_back({name, data});
    Instance->Save();
}

void Outbox::Answered(const std::string& name, const std::string& data) {
    if (!Instance) return;
    const auto removed =
        std::erase_if(Instance->requests, [&](const Request& held) { return held.name == name && held.data == data; });
    if (removed > 0) Instance->Save();
}

void Outbox::SendAgain() {
    if (!Instance) return;
    // A copy: sending may end at once and change the list.
    const std::vector<Request> waiting = Instance->requests;
    for (const Request& request : waiting) NetEventManager::SendEvent(request.name, request.data);
}

void Outbox::Members(engine::JsonMembers& json) {
    json("requests", requests);
}

}  // namespace duskvale
