#pragma once
#include "engine/draw/Renderer.h"
#include "engine/scene/Component.h"

namespace duskvale {

enum class TemperatureEffect { Normal, Warm, Cold };

// The light over the whole picture: bloom by the device's setting, warmth by the mood of the board, and a pulse of
// brightness while the lottery is open.
class GlobalVolumeManager : public engine::Component {
  public:
    static inline GlobalVolumeManager* Instance = nullptr;

    void SetGlobalBloom(bool on);
    // Eases there within a second.
    void SetTemperature(TemperatureEffect effect);
    // Pulses between two brightnesses. Switched off, it keeps the brightness of that moment until ResetExposure().
    void SetExposureShine(bool on, float min = 0, float max = 0, float speed = 1);
    void ResetExposure();

    const engine::Renderer::Post& post() const { return post_; }

    void OnCreate() override;
    void OnDestroy() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    engine::Renderer::Post post_;

    bool isSetWhiteBalance = false;
    float whiteBalanceFinalVal = 0;
    float whiteBalanceVal = 0;  // where the easing began
    int whiteBalanceCurrentTick = 0;

    bool isExposure = false;
    float exposureMin = 0;
    float exposureMax = 0;
    float exposureSpeed = 1;
};

// How fast this device is, to choose its first light setting.
struct CPUTest {
    static constexpr int NumTasks = 100000;
    static float RunCPUBenchmark();  // milliseconds
};

}  // namespace duskvale
