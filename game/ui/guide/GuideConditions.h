#pragma once

namespace duskvale {

struct GuideVo;

// Whether the player and his run are where a waiting step wants them.
bool IsReady(const GuideVo& step);

}  // namespace duskvale
