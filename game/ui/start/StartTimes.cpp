#include "game/ui/start/StartTimes.h"

#include <chrono>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

using Clock = std::chrono::steady_clock;  // the game's own may stand still for a test

Clock::time_point began, last;
std::string table;
bool isOn = false;

std::string Ms(Clock::duration time) {
    return std::to_string(std::chrono::duration_cast<std::chrono::milliseconds>(time).count()) + " ms";
}

}  // namespace

void StartTimes::Begin() {
    began = last = Clock::now();
    table.clear();
    isOn = true;
}

void StartTimes::Passed(const std::string& step) {
    if (!isOn) return;
    const Clock::time_point now = Clock::now();
    table += "\n  " + step + ": " + Ms(now - last);
    last = now;
}

void StartTimes::End() {
    if (!isOn) return;
    isOn = false;
    engine::Log::Info("启动用时 " + Ms(Clock::now() - began) + table);
}

}  // namespace duskvale
