#include "game/framework/sound/AudioNode.h"

#include <utility>

#include "engine/Engine.h"
#include "game/framework/sound/SoundManager.h"

namespace duskvale {
namespace {

// The clock that the sounds themselves follow: one set back by the player would leave fades hanging.
std::int64_t Now() {
    return static_cast<std::int64_t>(engine::Engine::Get().time() * 1000 + 0.5);
}

std::int64_t Milliseconds(float seconds) {
    return static_cast<std::int64_t>(seconds * 1000);
}

}  // namespace

void AudioNode::Init(std::shared_ptr<engine::SoundClip> clip, bool isLoop) {
    source.Stop();
    clip_ = std::move(clip);
    isLoop_ = isLoop;
}

void AudioNode::Play(float volume, bool isFade, float fadeDuring, float delay) {
    playingMode = true;
    source.Stop();
    startSetTime = Now() + Milliseconds(delay);
    endSetTime = isFade ? startSetTime : startSetTime + Milliseconds(fadeDuring);
    fadeDuring_ = fadeDuring;
    source = engine::Engine::Get().audio().Play(
        clip_, {.volume = volume, .loop = isLoop_, .delay = delay, .fadeIn = isFade ? fadeDuring : 0});
}

void AudioNode::Stop(bool isFade, float fadeDuring) {
    playingMode = false;
    startSetTime = Now();
    if (!source.IsPlaying()) return;
    endSetTime = isFade ? startSetTime : startSetTime + Milliseconds(fadeDuring);
    source.Stop(isFade ? fadeDuring : 0);
}

void AudioNode::SetVolume(float volume, bool doFade) {
    // Music that fades out must not come back.
    if (!playingMode) return;
    const std::int64_t now = Now();
    if (now < startSetTime) {
        if (source.IsFading()) Play(volume, true, fadeDuring_, static_cast<float>(startSetTime - now) / 1000);
    } else if (now < endSetTime) {
        if (SoundManager::isFastMode())
            source.SetVolume(volume);
        else
            source.FadeTo(volume, static_cast<float>(endSetTime - now) / 1000);
    } else if (!doFade) {
        source.SetVolume(volume);
    } else {
        source.FadeTo(volume, 0.5f);
        startSetTime = now;
        endSetTime = now + 500;
    }
}

void AudioNode::Reset() {
    source.Stop();
    clip_ = nullptr;
    ExpireHandles();
}

}  // namespace duskvale
