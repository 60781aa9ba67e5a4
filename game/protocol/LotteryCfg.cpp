#include "game/protocol/LotteryCfg.h"

#include <cmath>

namespace duskvale {

int LotteryCfg::TotalWeight() const {
    int total = 0;
    for (const LotteryTier& tier : tiers) total += tier.weight;
    return total;
}

std::vector<float> LotteryCfg::GetRate() const {
    std::vector<float> rates;
    const auto total = static_cast<float>(TotalWeight());
    for (const LotteryTier& tier : tiers) rates.push_back(100 * static_cast<float>(tier.weight) / total);
    return rates;
}

float LotteryCfg::GetBestRate() const {
    if (tiers.empty()) return 0;
    const double chance = static_cast<double>(tiers.back().weight) / TotalWeight();
    if (maxCount <= 0 || chance <= 0) return static_cast<float>(maxCount > 0 ? 100.0 / maxCount : 100 * chance);
    // The mean number of draws from one to the next.
    const double draws = (1 - std::pow(1 - chance, maxCount)) / chance;
    return static_cast<float>(100 / draws);
}

}  // namespace duskvale
