#pragma once

namespace duskvale::server {

struct Call;

// Daily and weekly tasks, the rewards for coming back, and the supply pass of the month. All count from what the
// account's counters were when they began.

// Once in each day, week and month, with the player's first request in it. True when something has begun.
bool BeginTasks(Call& call);
void SendTasks(Call& call);
// Those alone that follow this counter.
void SendTasksOf(Call& call, const char* counter);
// Its better row, until the month ends.
void OpenSupplyPass(Call& call);

}  // namespace duskvale::server
