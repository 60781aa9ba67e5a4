#include <fluidsynth.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include "tools/pack/Score.h"

namespace duskvale::pack {
namespace {

constexpr double kRing = 4;  // seconds for the last notes to die away

const char* FindSoundFont() {
    for (const char* path : {"/usr/share/sounds/sf2/FluidR3_GM.sf2", "/usr/share/sounds/sf2/default-GM.sf2",
                             "/usr/share/soundfonts/default.sf2"}) {
        if (std::filesystem::exists(path)) return path;
    }
    throw std::runtime_error("no sound font is installed (package fluid-soundfont-gm)");
}

}  // namespace

Wave Perform(const Score& score) {
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);  // it frets about harmless settings of its own
    std::unique_ptr<fluid_settings_t, void (*)(fluid_settings_t*)> settings(new_fluid_settings(),
                                                                            delete_fluid_settings);
    fluid_settings_setnum(settings.get(), "synth.sample-rate", Wave::kRate);
    fluid_settings_setnum(settings.get(), "synth.gain", 0.5);
    fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);  // only what the score plays
    fluid_settings_setint(settings.get(), "synth.reverb.active", 0);           // the recipe says which room
    std::unique_ptr<fluid_synth_t, void (*)(fluid_synth_t*)> synth(new_fluid_synth(settings.get()), delete_fluid_synth);
    if (!synth || fluid_synth_sfload(synth.get(), FindSoundFont(), 1) < 0)
        throw std::runtime_error("can't load the sound font");
    int channel = 0;
    for (const Score::Voice& voice : score.voices) {
        if (channel == 9) ++channel;
        fluid_synth_program_change(synth.get(), channel, voice.instrument);
        fluid_synth_cc(synth.get(), channel, 10, 64 + static_cast<int>(std::lround(voice.pan * 60)));
        ++channel;
    }

    struct Event {
        size_t at;
        int channel, key, force;  // no force: the note ends
    };
    std::vector<Event> events;
    const double frames = Wave::kRate * 60 / score.tempo;  // a beat
    for (const Note& note : score.notes) {
        events.push_back({static_cast<size_t>(note.start * frames), note.channel, note.key, note.force});
        events.push_back({static_cast<size_t>((note.start + note.length) * frames) - 1, note.channel, note.key, 0});
    }
    std::stable_sort(events.begin(), events.end(), [](const Event& a, const Event& b) { return a.at < b.at; });

    Wave wave(score.seconds() + kRing);
    size_t at = 0;
    auto play = [&](size_t until) {
        until = std::min(until, wave.size());
        if (until > at)
            fluid_synth_write_float(synth.get(), static_cast<int>(until - at), &wave.left[at], 0, 1, &wave.right[at], 0,
                                    1);
        at = std::max(at, until);
    };
    for (const Event& event : events) {
        play(event.at);
        if (event.force > 0)
            fluid_synth_noteon(synth.get(), event.channel, event.key, event.force);
        else
            fluid_synth_noteoff(synth.get(), event.channel, event.key);
    }
    play(wave.size());
    return wave;
}

}  // namespace duskvale::pack
