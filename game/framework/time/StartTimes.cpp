#include "game/framework/time/StartTimes.h"

#include <chrono>
#include <cmath>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

using Clock = std::chrono::steady_clock;  // the game's own may stand still for a test

Clock::time_point began, last;
std::vector<std::pair<std::string, double>> steps;
bool isOn = false;

double Ms(Clock::duration time) {
    return std::chrono::duration<double, std::milli>(time).count();
}

}  // namespace

void StartTimes::Begin() {
    began = last = Clock::now();
    steps.clear();
    isOn = true;
}

void StartTimes::Passed(const std::string& step) {
    if (!isOn) return;
    const Clock::time_point now = Clock::now();
    steps.emplace_back(step, Ms(now - last));
    last = now;
}

void StartTimes::End() {
    if (!isOn) return;
    isOn = false;
    std::string table;
    for (const auto& [step, ms] : steps) table += "\n  " + step + ": " + std::to_string(std::lround(ms)) + " ms";
    engine::Log::Info("启动用时 " + std::to_string(std::lround(Ms(Clock::now() - began))) + " ms" + table);
}

const std::vector<std::pair<std::string, double>>& StartTimes::Steps() {
    return steps;
}

}  // namespace duskvale
