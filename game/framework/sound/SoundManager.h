#pragma once
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/framework/sound/AudioNode.h"
#include "game/framework/sound/SoundConfig.h"

namespace engine {
class SoundClip;
}

namespace duskvale {

// What PlayEffect and PlayVoice return, to stop a sound early. It may be none, and reads as none once the sound has
// ended and its node plays something else.
using SoundNode = engine::Ref<AudioNode>;

// Plays every sound of the game by name: music that cross-fades when it changes, and effects, interface sounds and
// voices side by side. Volumes follow the music and sound switches of the device settings.
class SoundManager : public engine::Component {
  public:
    static inline SoundManager* Instance = nullptr;
    static constexpr float DefaultEff = 0.618f;
    static constexpr float DefaultBg = 1;

    // Set by the room that knows: runs that are replayed fast are silent.
    static inline std::function<bool()> isFastMode = [] { return false; };

    void PlayBg(const std::string& name);
    void PlayBg(SoundConfig::Bg sound) { PlayBg(SoundConfig::Name(sound)); }
    void PauseBg(bool isFade, float fadeDuring);
    void ResumeBg(bool isFade, float fadeDuring, float delay);  // from its beginning
    std::string GetCurrentBgName() const;
    void ChangeBgVolume(float volume);  // only while the music is switched on
    void ResetBgVolume();
    void ResetEffVolume();
    void SetAllState(bool on);

    // None in fast mode, and for short sounds while sound is switched off.
    SoundNode PlayEffect(const std::string& name, bool isLoop = false, bool isFade = false, float fadeDuring = 1,
                         float delay = 0);
    SoundNode PlayEffect(SoundConfig::Effect sound, bool isLoop = false, bool isFade = false, float fadeDuring = 1,
                         float delay = 0) {
        return PlayEffect(SoundConfig::Name(sound), isLoop, isFade, fadeDuring, delay);
    }
    void PlayEffectDelay(const std::string& name, float delay) { PlayEffect(name, false, false, 1, delay); }
    void PlayEffectDelay(SoundConfig::Effect sound, float delay) { PlayEffect(sound, false, false, 1, delay); }
    void PlayUISound(SoundConfig::UI sound);
    SoundNode PlayVoice(const std::string& name, bool isFade = false, float fadeDuring = 1, float delay = 0);
    SoundNode PlayVoice(SoundConfig::Voice sound, bool isFade = false, float fadeDuring = 1, float delay = 0) {
        return PlayVoice(SoundConfig::Name(sound), isFade, fadeDuring, delay);
    }

    void OnCreate() override;
    void OnDestroy() override;
    bool WantsFrames() const override { return true; }
    void OnFrame(float seconds) override;

  private:
    std::shared_ptr<engine::SoundClip> GetClip(const std::string& name);
    AudioNode* GetSoundNode(const std::string& name, bool isLoop);
    void ApplyBgVolume();
    void ApplyEffVolume();

    int _nextCheckFrame = 30;
    std::map<std::string, std::shared_ptr<engine::SoundClip>> _audioClips;  // only those that were found
    // The wanted music, and the one before it that fades out.
    std::unique_ptr<AudioNode> currentBg, prevBg;
    std::list<std::unique_ptr<AudioNode>> _effAudioCache, _playingEffAudio;
    float nowBgVolume = DefaultBg;
    float nowEffVolume = DefaultEff;
};

}  // namespace duskvale
