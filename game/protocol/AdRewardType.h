#pragma once

namespace duskvale {

// What an advertisement is watched for.
enum class AdRewardType {
    ZuanShi = 1,
    Settlement = 2,
    HunHuo = 3,
    Revive = 4,
    StoreRefresh = 5,  // an offer of a run's store
    EndlessBuffRefresh = 6,
};

}  // namespace duskvale
