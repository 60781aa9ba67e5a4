#pragma once
#include "engine/base/JsonFwd.h"
#include "tools/pack/Wave.h"

namespace duskvale::pack {

// One layer of an effect, made from scratch:
//   {"wave": "noise", "tone": [800, 200], "width": 0.8, "length": 0.4, "attack": 0.02, "volume": 0.7, "start": 0.1}
// "noise" is breath, wind and impact, narrowed around "tone" (Hz, from and to); "sine", "triangle" and "saw" sound at
// it; "bell" and "metal" ring with the overtones of those; "voice" sings the vowel of "vowel" (a, e, i, o, u).
// "tremble" wavers the pitch, "flutter" the volume (times a second), and "grains" breaks the layer into as many bits.
// "curve" says how fast it dies away; one of 0 keeps its loudness. In a loop give it an "attack" of a twelfth of its
// length, so that it begins while the round before ends.
Wave MakeLayer(const engine::Json& layer, double pitch, double speed, int seed);

}  // namespace duskvale::pack
