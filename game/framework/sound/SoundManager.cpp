#include "game/framework/sound/SoundManager.h"

#include <utility>

#include "engine/audio/SoundClip.h"
#include "engine/base/Log.h"
#include "game/framework/assets/RM.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/GlobalData.h"

namespace duskvale {
namespace {

// One-shot sounds below this length are not worth starting while nobody can hear them.
constexpr float shortClip = 1.5f;
const ResetWithGame reset(SoundManager::isFastMode);

bool MusicOn() {
    return GlobalData::Instance && GlobalData::Instance->music;
}

bool SoundOn() {
    return GlobalData::Instance && GlobalData::Instance->sound;
}

}  // namespace

void SoundManager::OnCreate() {
    Instance = this;
}

void SoundManager::OnDestroy() {
    if (Instance == this) Instance = nullptr;
}

std::shared_ptr<engine::SoundClip> SoundManager::GetClip(const std::string& name) {
    const auto known = _audioClips.find(name);
    if (known != _audioClips.end()) return known->second;
    auto clip = RM::GetAudio(name);
    if (clip) _audioClips[name] = clip;
    return clip;
}

// --- Music.

void SoundManager::PlayBg(const std::string& name) {
    auto clip = GetClip(name);
    if (!clip) return engine::Log::Error("sound[" + name + "] not found");
    if (currentBg && currentBg->clip() == clip.get()) {
        // It was paused, or still fades in.
        if (currentBg->source.volume() < nowBgVolume) currentBg->Play(nowBgVolume, true, 1, 0);
        return;
    }
    if (currentBg) {
        if (prevBg && prevBg->IsPlaying()) prevBg->Stop(false, 1);
        std::swap(currentBg, prevBg);
        prevBg->Stop(true, 1);
    }
    if (!currentBg) currentBg = std::make_unique<AudioNode>();
    currentBg->Init(std::move(clip), true);
    currentBg->Play(nowBgVolume, true, 1, 0);
}

void SoundManager::PauseBg(bool isFade, float fadeDuring) {
    if (currentBg) currentBg->Stop(isFade, fadeDuring);
}

void SoundManager::ResumeBg(bool isFade, float fadeDuring, float delay) {
    if (currentBg) currentBg->Play(nowBgVolume, isFade, fadeDuring, delay);
}

std::string SoundManager::GetCurrentBgName() const {
    return currentBg && currentBg->clip() ? currentBg->clip()->name() : "";
}

// --- Volumes.

void SoundManager::ChangeBgVolume(float volume) {
    if (!MusicOn()) return;
    nowBgVolume = volume;
    ApplyBgVolume();
}

void SoundManager::ResetBgVolume() {
    nowBgVolume = MusicOn() ? DefaultBg : 0;
    ApplyBgVolume();
}

void SoundManager::ResetEffVolume() {
    nowEffVolume = SoundOn() ? DefaultEff : 0;
    ApplyEffVolume();
}

void SoundManager::SetAllState(bool on) {
    if (on) {
        ResetBgVolume();
        ResetEffVolume();
        return;
    }
    nowBgVolume = nowEffVolume = 0;
    ApplyBgVolume();
    ApplyEffVolume();
}

void SoundManager::ApplyBgVolume() {
    if (currentBg) currentBg->SetVolume(nowBgVolume, true);
    if (prevBg) prevBg->SetVolume(nowBgVolume, true);
}

void SoundManager::ApplyEffVolume() {
    for (const auto& node : _playingEffAudio) node->SetVolume(nowEffVolume, false);
}

// --- Effects, interface sounds and voices.

AudioNode* SoundManager::GetSoundNode(const std::string& name, bool isLoop) {
    auto clip = GetClip(name);
    if (!clip) return nullptr;
    if (GlobalData::Instance && !SoundOn() && clip->length() < shortClip && !isLoop) return nullptr;
    if (_effAudioCache.empty()) _effAudioCache.push_back(std::make_unique<AudioNode>());
    _playingEffAudio.splice(_playingEffAudio.end(), _effAudioCache, _effAudioCache.begin());
    AudioNode& node = *_playingEffAudio.back();
    node.Init(std::move(clip), isLoop);
    return &node;
}

SoundNode SoundManager::PlayEffect(const std::string& name, bool isLoop, bool isFade, float fadeDuring, float delay) {
    if (isFastMode()) return {};
    AudioNode* node = GetSoundNode("effect_" + name, isLoop);
    if (node) node->Play(nowEffVolume, isFade, fadeDuring, delay);
    return node;
}

void SoundManager::PlayUISound(SoundConfig::UI sound) {
    if (AudioNode* node = GetSoundNode(std::string("ui_") + SoundConfig::Name(sound), false))
        node->Play(nowEffVolume, false, 1, 0);
}

SoundNode SoundManager::PlayVoice(const std::string& name, bool isFade, float fadeDuring, float delay) {
    AudioNode* node = GetSoundNode("voice_" + name, false);
    if (node) node->Play(nowEffVolume, isFade, fadeDuring, delay);
    return node;
}

void SoundManager::OnFrame(float) {
    if (_nextCheckFrame-- > 1) return;
    _nextCheckFrame = 30;
    for (auto next = _playingEffAudio.begin(); next != _playingEffAudio.end();) {
        const auto node = next++;
        if ((*node)->IsPlaying()) continue;
        (*node)->Reset();
        _effAudioCache.splice(_effAudioCache.end(), _playingEffAudio, node);
    }
}

}  // namespace duskvale
