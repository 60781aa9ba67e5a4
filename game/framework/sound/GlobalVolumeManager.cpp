#include "game/framework/sound/GlobalVolumeManager.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "engine/Engine.h"

namespace duskvale {
namespace {

constexpr int easingTicks = 60;

float Temperature(TemperatureEffect effect) {
    switch (effect) {
        case TemperatureEffect::Warm:
            return 100;
        case TemperatureEffect::Cold:
            return -50;
        default:
            return 0;
    }
}

}  // namespace

void GlobalVolumeManager::OnCreate() {
    Instance = this;
}

void GlobalVolumeManager::OnDestroy() {
    if (Instance == this) Instance = nullptr;
}

void GlobalVolumeManager::SetGlobalBloom(bool on) {
    post_.bloom = on;
}

void GlobalVolumeManager::SetTemperature(TemperatureEffect effect) {
    whiteBalanceFinalVal = Temperature(effect);
    whiteBalanceCurrentTick = 0;
    isSetWhiteBalance = true;
}

void GlobalVolumeManager::SetExposureShine(bool on, float min, float max, float speed) {
    if (on && min > max) return;
    isExposure = on;
    if (!on) return;
    exposureMin = min;
    exposureMax = max;
    exposureSpeed = speed;
}

void GlobalVolumeManager::ResetExposure() {
    isExposure = false;
    post_.exposure = 0;
}

void GlobalVolumeManager::OnFrame(float) {
    engine::Engine& engine = engine::Engine::Get();
    if (isSetWhiteBalance) {
        if (++whiteBalanceCurrentTick > easingTicks) {
            isSetWhiteBalance = false;
            whiteBalanceVal = whiteBalanceFinalVal;
        } else {
            const float part = static_cast<float>(whiteBalanceCurrentTick) / easingTicks;
            post_.temperature = whiteBalanceVal + part * (whiteBalanceFinalVal - whiteBalanceVal);
        }
    }
    if (isExposure) {
        const auto wave = static_cast<float>(std::cos(engine.time() * exposureSpeed * 10) + 1) / 2;
        post_.exposure = exposureMin + (exposureMax - exposureMin) * wave;
    }
    if (engine.renderer()) engine.renderer()->post = post_;
}

float CPUTest::RunCPUBenchmark() {
    const auto start = std::chrono::steady_clock::now();
    volatile float sum = 0;
    for (int i = 0; i < NumTasks; ++i) sum = sum + std::sqrt(static_cast<float>(i));
    const std::chrono::duration<float, std::milli> spent = std::chrono::steady_clock::now() - start;
    return spent.count();
}

}  // namespace duskvale
