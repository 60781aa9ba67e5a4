#include "server/Lottery.h"

#include "game/protocol/LotteryCfg.h"
#include "server/Luck.h"

namespace duskvale::server {

static const LotteryTier& DrawTier(const LotteryCfg& lottery) {
    int left = Luck(lottery.TotalWeight());
    for (const LotteryTier& tier : lottery.tiers) {
        left -= tier.weight;
        if (left < 0) return tier;
    }
    return lottery.tiers.back();
}

RewardItemVo DrawPrize(const LotteryCfg& lottery, int& drawCount) {
    const LotteryTier& best = lottery.tiers.back();
    const bool isPromised = ++drawCount >= lottery.maxCount && lottery.maxCount > 0;
    const LotteryTier& tier = isPromised ? best : DrawTier(lottery);
    if (&tier == &best) drawCount = 0;
    return tier.prizes[static_cast<std::size_t>(Luck(static_cast<int>(tier.prizes.size())))];
}

}  // namespace duskvale::server
