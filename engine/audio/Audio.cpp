#include "engine/audio/Audio.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundClip.h"
#include "engine/base/Log.h"

namespace engine {

struct Sound::Voice : Tracked {
    std::shared_ptr<SoundClip> clip;  // none: free to be used again
    bool loop = false;
    bool isMute = false;  // as another copy of it sounds already
    float delay = 0;
    double played = 0, begun = 0;  // the device may begin later than the clock

    float volume = 1;
    float fadeFrom = 0, fadeTo = 0, fadeSeconds = 0, faded = 0;
    bool stopAfterFade = false;

    // On the device.
    int channel = -1;
    std::shared_ptr<Mix_Chunk> samples;

    void ShowVolume() const {
        if (channel < 0) return;
        float loudness = std::clamp(volume * clip->volume(), 0.0f, 1.0f);
        Mix_Volume(channel, static_cast<int>(std::lround(loudness * MIX_MAX_VOLUME)));
    }
    void StartFade(float to, float seconds) {
        fadeFrom = volume;
        fadeTo = to;
        fadeSeconds = seconds;
        faded = 0;
    }
    void End(bool silence) {
        if (channel >= 0 && silence) Mix_HaltChannel(channel);
        clip = nullptr;
        channel = -1;
        // The device may still sound the last samples after the clock has ended them.
        if (silence) samples = nullptr;
        ExpireHandles();
    }
};

bool Sound::IsPlaying() const {
    return static_cast<bool>(voice_);
}

bool Sound::IsFading() const {
    return voice_ && voice_->fadeSeconds > 0;
}

const SoundClip* Sound::clip() const {
    return voice_ ? voice_->clip.get() : nullptr;
}

float Sound::volume() const {
    return voice_ ? voice_->volume : 0;
}

void Sound::SetVolume(float volume) {
    if (!voice_) return;
    voice_->fadeSeconds = 0;
    voice_->volume = volume;
    voice_->ShowVolume();
}

void Sound::FadeTo(float volume, float seconds) {
    if (!voice_) return;
    if (seconds <= 0) return SetVolume(volume);
    voice_->StartFade(volume, seconds);
}

void Sound::Stop(float fadeSeconds) {
    if (!voice_) return;
    if (fadeSeconds <= 0 || voice_->delay > 0) return voice_->End(true);
    voice_->StartFade(0, fadeSeconds);
    voice_->stopAfterFade = true;
}

void Audio::Limiter::Apply(std::span<float> samples) {
    constexpr float loudest = 0.97f;
    constexpr float recovery = 1 / 20000.0f;  // of the whole volume with each sample: within a quarter of a second
    for (float& sample : samples) {
        gain = std::min(gain + recovery, 1.0f);
        if (std::abs(sample) * gain > loudest) gain = loudest / std::abs(sample);
        sample *= gain;
    }
}

Audio::Audio(bool withDevice) {
    if (!withDevice) return;
    // Whole numbers would cut the sum of many sounds off before it can be turned down.
    device_ = Mix_OpenAudio(44100, AUDIO_F32SYS, 2, 1024) == 0;
    if (!device_) {
        Log::Info(std::string("No sound device, playing silently: ") + Mix_GetError());
        return;
    }
    Mix_SetPostMix(
        [](void* limiter, Uint8* stream, int bytes) {
            static_cast<Limiter*>(limiter)->Apply(
                {reinterpret_cast<float*>(stream), static_cast<std::size_t>(bytes) / sizeof(float)});
        },
        &limiter_);
}

Audio::~Audio() {
    for (auto& voice : voices_) {
        // The decoder goes with the device.
        if (voice->clip && voice->clip->decoding_.valid()) voice->clip->decoding_.wait();
        voice->End(true);
    }
    voices_.clear();
    if (!device_) return;
    Mix_SetPostMix(nullptr, nullptr);
    Mix_CloseAudio();
}

Sound Audio::Play(std::shared_ptr<SoundClip> clip, const How& how) {
    Sound sound;
    if (!clip) return sound;
    auto free = std::ranges::find_if(voices_, [](const auto& voice) { return !voice->clip; });
    if (free == voices_.end()) free = voices_.insert(free, std::make_unique<Voice>());
    Voice& voice = **free;
    voice.samples = nullptr;
    voice.clip = std::move(clip);
    voice.loop = how.loop;
    voice.delay = how.delay;
    voice.played = 0;
    voice.isMute = false;
    voice.fadeSeconds = 0;
    voice.stopAfterFade = false;
    voice.volume = how.volume;
    if (how.fadeIn > 0) {
        voice.volume = 0;
        voice.StartFade(how.volume, how.fadeIn);
    }
    if (how.delay <= 0) Begin(voice);
    sound.voice_ = voice;
    return sound;
}

void Audio::Begin(Voice& voice) {
    if (!device_ || voice.channel >= 0 || voice.isMute) return;
    auto samples = voice.clip->Decoded();
    if (!samples) return;  // still being decoded: the next frame asks again
    // A blow that strikes ten cards is heard once: equal waves add up, and would be ten times as loud.
    constexpr double together = 0.035;
    voice.isMute = !voice.loop && std::ranges::any_of(voices_, [&](const auto& other) {
        return other->clip == voice.clip && other->channel >= 0 && !other->loop &&
               other->played - other->begun < together;
    });
    if (voice.isMute) return;
    voice.begun = voice.played;
    int channel = FreeChannel();
    voice.channel = Mix_PlayChannel(channel, samples.get(), voice.loop ? -1 : 0);
    voice.samples = std::move(samples);
    voice.ShowVolume();
}

int Audio::FreeChannel() {
    int count = Mix_AllocateChannels(-1);
    for (int i = 0; i < count; ++i)
        if (!Mix_Playing(i)) return i;
    Mix_AllocateChannels(count + 8);
    return count;
}

void Audio::Pause(bool paused) {
    if (device_) paused ? Mix_Pause(-1) : Mix_Resume(-1);
}

void Audio::Frame(float seconds) {
    for (auto& entry : voices_) {
        Voice& voice = *entry;
        if (!voice.clip) continue;
        float step = seconds;
        if (voice.delay > 0) {
            voice.delay -= seconds;
            if (voice.delay > 1e-5f) continue;
            step = -voice.delay;
            voice.delay = 0;
        }
        Begin(voice);
        voice.played += step;
        if (voice.fadeSeconds > 0) {
            voice.faded += step;
            float part = std::min(voice.faded / voice.fadeSeconds, 1.0f);
            voice.volume = voice.fadeFrom + (voice.fadeTo - voice.fadeFrom) * part;
            voice.ShowVolume();
            if (part >= 1) voice.fadeSeconds = 0;
        }
        if (voice.stopAfterFade && voice.fadeSeconds <= 0)
            voice.End(true);
        else if (!voice.loop && voice.played + 1e-5 >= voice.clip->length())
            voice.End(false);
    }
}

}  // namespace engine
