#include "tools/pack/Synth.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <map>
#include <stdexcept>

#include "engine/base/Json.h"

namespace duskvale::pack {
namespace {

using engine::Json;
constexpr double kPi = 3.14159265358979;

class Random {
  public:
    explicit Random(int seed) : state_(static_cast<uint32_t>(seed) * 2654435761u + 12345) {}
    double Next() {  // -1 to 1
        state_ = state_ * 1664525u + 1013904223u;
        return static_cast<double>(state_ >> 8) / (1 << 23) - 1;
    }

  private:
    uint32_t state_;
};

// Lets through what lies around a frequency. The smaller the width, the more it sings.
class Band {
  public:
    double Pass(double in, double frequency, double width) {
        const double f = 2 * std::sin(kPi * std::clamp(frequency, 20.0, 9000.0) / (Wave::kRate * 2));
        for (int i = 0; i < 2; ++i) {
            low_ += f * band_;
            band_ += f * (in - low_ - width * band_);
        }
        return band_ * std::sqrt(width);
    }

  private:
    double low_ = 0, band_ = 0;
};

struct Partial {
    double ratio, volume, fade;  // the higher ones die sooner
};

const std::vector<Partial>& PartialsOf(const std::string& wave) {
    static const std::map<std::string, std::vector<Partial>, std::less<>> all = {
        {"sine", {{1, 1, 1}}},
        {"triangle", {{1, 1, 1}, {3, 0.11, 1}, {5, 0.04, 1}}},
        {"saw", {{1, 0.6, 1}, {2, 0.3, 1}, {3, 0.2, 1}, {4, 0.14, 1}, {5, 0.1, 1}, {6, 0.07, 1}, {7, 0.05, 1}}},
        {"bell", {{1, 0.8, 1}, {2.0, 0.45, 1.5}, {3.01, 0.2, 2.2}, {4.17, 0.18, 3}, {5.43, 0.1, 4}}},
        {"metal",
         {{1, 0.5, 1},
          {1.47, 0.4, 1.2},
          {2.09, 0.42, 1.6},
          {2.56, 0.3, 2},
          {3.39, 0.25, 2.6},
          {4.91, 0.2, 3.4},
          {6.83, 0.12, 5}}}};
    const auto found = all.find(wave);
    if (found == all.end()) throw std::invalid_argument("no wave is called \"" + wave + "\"");
    return found->second;
}

std::array<double, 3> FormantsOf(const std::string& vowel) {
    static const std::map<std::string, std::array<double, 3>, std::less<>> all = {{"a", {800, 1200, 2600}},
                                                                                  {"e", {450, 1900, 2500}},
                                                                                  {"i", {300, 2200, 3000}},
                                                                                  {"o", {450, 800, 2600}},
                                                                                  {"u", {320, 700, 2300}}};
    const auto found = all.find(vowel);
    if (found == all.end()) throw std::invalid_argument("no vowel is called \"" + vowel + "\"");
    return found->second;
}

}  // namespace

Wave MakeLayer(const Json& layer, double pitch, double speed, int seed) {
    const std::string wave = layer.value("wave", "noise");
    const Json tone = layer.value("tone", Json(440));
    const double from = (tone.is_array() ? tone.at(0) : tone).get<double>() * pitch;
    const double to = (tone.is_array() ? tone.at(1) : tone).get<double>() * pitch;
    const double length = layer.value("length", 0.3) / speed,
                 attack = std::max(layer.value("attack", 0.004) / speed, 0.002);
    const double width = layer.value("width", 0.8), curve = layer.value("curve", 4.0);
    const double tremble = layer.value("tremble", 0.0), flutter = layer.value("flutter", 0.0);
    const double volume = layer.value("volume", 1.0), pan = layer.value("pan", 0.0);
    const int grains = layer.value("grains", 0);
    const bool isVoice = wave == "voice", isNoise = wave == "noise";
    const std::vector<Partial>* partials = isVoice || isNoise ? nullptr : &PartialsOf(wave);
    const std::array<double, 3> formants = isVoice ? FormantsOf(layer.value("vowel", "a")) : std::array<double, 3>{};
    const double size = layer.value("size", 1.0);  // of the throat: above 1 is a giant's

    Wave made(length);
    Random random(seed), grainRandom(seed + 7);
    Band band, second;
    std::array<Band, 3> throat;
    std::vector<double> phases(partials ? partials->size() : 1);
    double grainLevel = grains > 0 ? 0 : 1;
    for (size_t i = 0; i < made.size(); ++i) {
        const double time = static_cast<double>(i) / Wave::kRate, part = time / length;
        const double waver = 1 + 0.03 * tremble * std::sin(2 * kPi * 6.5 * time);
        const double frequency = from * std::pow(to / from, part) * waver;
        double sample = 0;
        if (isNoise) {
            // Twice, for a steeper edge: single-filtered noise hisses.
            sample = second.Pass(band.Pass(random.Next(), frequency, width), frequency, width) * 2.4;
        } else if (isVoice) {
            phases[0] += frequency / Wave::kRate;
            const double pulse = std::pow(1 - std::fmod(phases[0], 1.0), 3) - 0.25 + random.Next() * 0.06;
            for (size_t k = 0; k < 3; ++k)
                sample += throat[k].Pass(pulse, formants[k] / size, 0.13) / (1.0 + 1.3 * static_cast<double>(k));
        } else {
            for (size_t k = 0; k < phases.size(); ++k) {
                const Partial& partial = (*partials)[k];
                phases[k] += frequency * partial.ratio / Wave::kRate;
                if (frequency * partial.ratio > 15000) continue;
                sample += std::sin(2 * kPi * phases[k]) * partial.volume * std::exp(-part * curve * (partial.fade - 1));
            }
        }
        // Rises at once or slowly, then dies away and ends in silence.
        double level = time < attack ? time / attack : std::exp(-curve * (time - attack) / length);
        level *= std::min(1.0, (1 - part) * 12);
        // What keeps its loudness goes on for ever: its end and its next beginning sound together, and are as loud.
        if (curve == 0) level = std::sqrt(level);
        if (flutter > 0) level *= 0.6 + 0.4 * std::sin(2 * kPi * flutter * speed * time);
        if (grains > 0) {
            if ((grainRandom.Next() + 1) / 2 < grains / (length * Wave::kRate))
                grainLevel = 0.5 + std::abs(grainRandom.Next()) / 2;
            level *= grainLevel;
            grainLevel *= 1 - 1.0 / (0.008 * Wave::kRate);
        }
        const double out = sample * level * volume;
        made.left[i] = static_cast<float>(out * std::min(1.0, 1 - pan));
        made.right[i] = static_cast<float>(out * std::min(1.0, 1 + pan));
    }
    return made;
}

}  // namespace duskvale::pack
