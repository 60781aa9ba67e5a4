#pragma once
#include <string>
#include <vector>

namespace duskvale::pack {

// Stereo sound.
struct Wave {
    static constexpr int kRate = 44100;
    std::vector<float> left, right;

    explicit Wave(double seconds = 0) { Stretch(seconds); }
    size_t size() const { return left.size(); }
    double seconds() const { return static_cast<double>(size()) / kRate; }
    void Stretch(double seconds);  // longer, with silence
    void Add(const Wave& other, double at, float volume);

    // An echo as of a hall: `wet` from 0 to 1. Its tail makes the sound longer.
    void AddRoom(float wet, double tail);
    // Cuts off what follows `seconds` and adds it to the start, so that the sound can be repeated without a seam.
    void Loop(double seconds);
    // Takes out what swings slower than can be heard: some recorded instruments lean to one side.
    void Center();
    void Trim();  // the silence at its end
    // Brings the loudest moment to this loudness, and, where asked, fades out the last milliseconds.
    void Level(float loudness, bool fadeOut);

    std::string ToOgg() const;
};

}  // namespace duskvale::pack
