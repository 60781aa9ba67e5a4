#pragma once
#include <functional>
#include <vector>

#include "engine/base/JsonFwd.h"

namespace duskvale::balance {

// Does the jobs in so many processes, as the rules know only one run at a time, and answers their results in the order
// of the jobs. Throws when a process ends early.
std::vector<engine::Json> InProcesses(int processes, const std::vector<std::function<engine::Json()>>& jobs);

}  // namespace duskvale::balance
