#include "game/framework/sound/SoundConfig.h"

#include <cstddef>

namespace duskvale {
namespace {

#define X(name) #name,
constexpr const char* bgNames[] = {DUSKVALE_BG_SOUNDS(X)};
constexpr const char* uiNames[] = {DUSKVALE_UI_SOUNDS(X)};
constexpr const char* voiceNames[] = {DUSKVALE_VOICE_SOUNDS(X)};
constexpr const char* effectNames[] = {DUSKVALE_EFFECT_SOUNDS(X)};
#undef X

// Numbers come from animations and tables too: an unknown one has no clip.
template <class E, size_t count>
const char* Find(const char* const (&names)[count], E sound) {
    const auto index = static_cast<size_t>(sound);
    return index < count ? names[index] : "";
}

}  // namespace

const char* SoundConfig::Name(Bg sound) {
    return Find(bgNames, sound);
}
const char* SoundConfig::Name(UI sound) {
    return Find(uiNames, sound);
}
const char* SoundConfig::Name(Voice sound) {
    return Find(voiceNames, sound);
}
const char* SoundConfig::Name(Effect sound) {
    return Find(effectNames, sound);
}

}  // namespace duskvale
