#include "game/rules/run/RandomTools.h"

#include <limits>
#include <numeric>

#include "engine/base/Log.h"

namespace duskvale {

TinyMT32Random& RandomTools::Of(TinyMT32Random* random) {
    static TinyMT32Random shared;
    return random ? *random : shared;
}

void RandomTools::ReportNoWeight() {
    engine::Log::Error("权重结果为0");
}

std::vector<int> RandomTools::DistributeHurt(int sum, const std::vector<int>& pools, TinyMT32Random* random) {
    std::vector<int> shares(pools.size());
    // Indices of the pools that can take more.
    std::vector<std::size_t> open;
    long long room = 0;
    for (std::size_t i = 0; i < pools.size(); ++i) {
        if (pools[i] <= 0) continue;
        open.push_back(i);
        room += pools[i];
    }
    int left = static_cast<int>(std::min<long long>(std::max(sum, 0), room));
    while (left > 0 && left >= static_cast<int>(open.size())) {
        int share = left / static_cast<int>(open.size());
        for (std::size_t i : open) share = std::min(share, pools[i] - shares[i]);
        for (std::size_t i : open) shares[i] += share;
        left -= share * static_cast<int>(open.size());
        std::erase_if(open, [&](std::size_t i) { return shares[i] == pools[i]; });
    }
    for (std::size_t i : Sampling(open, left, random)) ++shares[i];
    return shares;
}

}  // namespace duskvale
