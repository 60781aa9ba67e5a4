#pragma once

// Real milliseconds for each frame of a live match, whose server has a clock of its own. With fewer the player is
// faster than the clock of his turn.
inline int matchFrameMs = 14;
