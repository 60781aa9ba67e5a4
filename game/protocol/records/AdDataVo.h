#pragma once
#include <optional>
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// An advertisement that was shown or tapped.
struct AdDataVo {
    std::string busNo;
    std::string appId;
    std::string slotId;
    std::optional<double> ecpm;
    std::optional<std::string> adnName;

    void Members(engine::JsonMembers& json) {
        json("busNo", busNo);
        json("appId", appId);
        json("slotId", slotId);
        json("ecpm", ecpm);
        json("adnName", adnName);
    }
};

}  // namespace duskvale
