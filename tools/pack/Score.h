#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonFwd.h"
#include "tools/pack/Wave.h"

namespace duskvale::pack {

struct Note {
    double start = 0, length = 0;  // beats
    int channel = 0;
    int key = 60;    // 60 is the middle C
    int force = 80;  // 1 to 127
};

// A small score. Chords stand bar by bar, and its parts play patterns over them or tunes of their own:
//   {"tempo": 72, "beats": 4, "chords": "Am | F | C G", "room": 0.3, "parts": [
//       {"instrument": 46, "low": "c4", "force": 60, "pan": 0.3, "pattern": "1:.5 2:.5 3:.5 4:.5"},
//       {"instrument": 73, "tune": "e5:2 a5:1 g5:1 | f5:4"},
//       {"drums": true, "pattern": "36:2 38:2"}]}
// A pattern starts anew with every chord; its numbers count the chord's notes upwards from "low", "r" is the root and
// "f" the fifth, "1+2+3" sound together and "-" is a rest. Instruments are those of General MIDI, from 0.
struct Score {
    double tempo = 80;
    double beats = 0;  // its whole length
    struct Voice {
        int instrument = 0;
        bool drums = false;
        double pan = 0;  // -1 to 1
    };
    std::vector<Voice> voices;  // by channel
    std::vector<Note> notes;

    double seconds() const { return beats * 60 / tempo; }
    static Score Read(const engine::Json& json);  // throws std::invalid_argument
};

// Plays the score with the sound font of the system. The last notes ring on after its end.
Wave Perform(const Score& score);

}  // namespace duskvale::pack
