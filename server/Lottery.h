#pragma once

namespace duskvale {
struct LotteryCfg;
struct RewardItemVo;
}  // namespace duskvale

namespace duskvale::server {

// Draws a prize. `drawCount` are the draws since the last prize of the best tier. The next one comes within the
// lottery's `maxCount` draws, unless that is 0.
RewardItemVo DrawPrize(const LotteryCfg& lottery, int& drawCount);

}  // namespace duskvale::server
