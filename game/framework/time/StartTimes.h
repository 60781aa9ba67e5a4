#pragma once
#include <string>
#include <utility>
#include <vector>

namespace duskvale {

// How long the steps of the start take, for the log.
class StartTimes {
  public:
    static void Begin();
    // Notes the time since the step before.
    static void Passed(const std::string& step);
    // Writes all steps into the log; later ones are not noted.
    static void End();
    // Of the latest start, each with its milliseconds.
    static const std::vector<std::pair<std::string, double>>& Steps();
};

}  // namespace duskvale
