#pragma once

namespace duskvale {
struct LotteryCfg;
struct RewardItemVo;
}  // namespace duskvale

namespace duskvale::server {

// Draws a prize. `drawCount` are the draws since the last one of the best tier, which comes at the latest when that
// many are promised.
RewardItemVo DrawPrize(const LotteryCfg& lottery, int& drawCount);

}  // namespace duskvale::server
