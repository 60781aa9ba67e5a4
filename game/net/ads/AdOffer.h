#pragma once
#include <map>
#include <string>

#include "game/framework/base/Callback.h"
#include "game/protocol/AdRewardType.h"

namespace duskvale {

struct NetEventData;

// Something that the player gets for watching an advertisement:
//
//     AdOffer::Prepare();                                                        // when the offer is shown
//     AdOffer::Watch(AdRewardType::Revive, {opening, [this] { GoOn(); }});       // when he takes it
class AdOffer {
  public:
    static void Prepare();
    // `granted` runs when the server has confirmed the reward; goods come by themselves. `extra` tells the server more.
    static void Watch(AdRewardType type, Callback granted = {}, std::map<std::string, std::string> extra = {});

    // The server's answer.
    static void AdCheckResult(const NetEventData& event);
};

}  // namespace duskvale
