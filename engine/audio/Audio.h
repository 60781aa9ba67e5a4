#pragma once
#include <memory>
#include <span>
#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class SoundClip;

// A playing sound, by value. Once it has ended or been stopped, every call does nothing.
class Sound {
  public:
    Sound() = default;
    bool IsPlaying() const;  // also while it waits for its delay
    bool IsFading() const;
    const SoundClip* clip() const;  // none once it has ended
    float volume() const;
    void SetVolume(float volume);  // ends a fade
    void FadeTo(float volume, float seconds);
    void Stop(float fadeSeconds = 0);

  private:
    friend class Audio;
    struct Voice;
    Ref<Voice> voice_;
};

// Plays any number of sounds at once. Delays, fades and ends follow the game's clock, with or without a sound device.
class Audio {
  public:
    struct How {
        float volume = 1;
        bool loop = false;
        float delay = 0;
        float fadeIn = 0;  // begins after the delay
    };

    explicit Audio(bool withDevice);
    ~Audio();

    Sound Play(std::shared_ptr<SoundClip> clip, const How& how);
    Sound Play(std::shared_ptr<SoundClip> clip) { return Play(std::move(clip), How{}); }
    // Silence while the program is in the background; the sounds go on afterwards.
    void Pause(bool paused);
    void Frame(float seconds);

  private:
    using Voice = Sound::Voice;
    // Turns everything down at once where what plays together would be too loud for the device, and slowly up again.
    struct Limiter {
        void Apply(std::span<float> samples);
        float gain = 1;
    };
    void Begin(Voice& voice);
    int FreeChannel();

    bool device_ = false;
    Limiter limiter_;  // belongs to the device's thread
    std::vector<std::unique_ptr<Voice>> voices_;  // used again once they have ended
};

}  // namespace engine
