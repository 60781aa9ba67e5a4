#pragma once
#include <cstdint>
#include <memory>

#include "engine/audio/Audio.h"
#include "engine/base/Ref.h"

namespace duskvale {

// One voice of the sound manager, used for sound after sound. Fades and delays are in seconds.
class AudioNode : public engine::Tracked {
  public:
    void Init(std::shared_ptr<engine::SoundClip> clip, bool isLoop);
    // From the clip's beginning. While it waits for its delay it counts as playing.
    void Play(float volume, bool isFade, float fadeDuring, float delay);
    void Stop(bool isFade, float fadeDuring);
    // Follows a changed volume of the game: softly while the sound has only just begun, or where `doFade` asks.
    void SetVolume(float volume, bool doFade);
    void Reset();
    bool IsPlaying() const { return source.IsPlaying(); }

    const engine::SoundClip* clip() const { return clip_.get(); }
    engine::Sound source;

  private:
    std::shared_ptr<engine::SoundClip> clip_;
    bool isLoop_ = false;
    // When the last play begins to sound, or the last stop was asked, in milliseconds of the engine's time.
    std::int64_t startSetTime = 0;
    // Until then a change of volume is spread over the rest of the time.
    std::int64_t endSetTime = 0;
    // The length of the fade that runs.
    float fadeDuring_ = 0;
    bool playingMode = false;
};

}  // namespace duskvale
