#include "tools/pack/SoundBundle.h"

#include <cmath>
#include <map>
#include <stdexcept>

#include "engine/base/Json.h"
#include "tools/pack/Parallel.h"
#include "tools/pack/Report.h"
#include "tools/pack/Score.h"
#include "tools/pack/Store.h"
#include "tools/pack/Synth.h"

namespace duskvale::pack {
namespace {

using engine::Json;

// Raise when the making itself changes, so that stored sounds are made anew.
constexpr const char* kSoundVersion = "3";

// The recipe with those that it is like beneath it; pitches and speeds multiply.
Json Resolve(const Json& all, const std::string& name, int depth = 0) {
    const auto found = all.find(name);
    if (found == all.end()) throw std::invalid_argument("no sound is called \"" + name + "\"");
    if (depth > 16) throw std::invalid_argument("\"" + name + "\" is like itself");
    if (found->is_string()) return Resolve(all, found->get<std::string>(), depth + 1);
    if (!found->contains("like")) return *found;
    Json recipe = Resolve(all, found->at("like"), depth + 1);
    for (const auto& [key, value] : found->items()) {
        if (key == "pitch" || key == "speed")
            recipe[key] = recipe.value(key, 1.0) * value.get<double>();
        else if (key != "like")
            recipe[key] = value;
    }
    return recipe;
}

Wave MakeSound(const Json& recipe) {
    Wave wave;
    const double pitch = recipe.value("pitch", 1.0), speed = recipe.value("speed", 1.0);
    int seed = recipe.value("seed", 1);
    for (const Json& layer : recipe.value("layers", Json::array()))
        wave.Add(MakeLayer(layer, pitch, speed, seed++), layer.value("start", 0.0) / speed, 1);
    const bool loop = recipe.value("loop", false);
    // A layer fades out within its last twelfth. There the next round already begins.
    double length = wave.seconds() * (loop ? 11.0 / 12 : 1);
    if (recipe.contains("score")) {
        Score score = Score::Read(recipe["score"]);
        score.tempo *= speed;
        const int shift = static_cast<int>(std::lround(12 * std::log2(pitch)));
        for (Note& note : score.notes) note.key += note.channel == 9 ? 0 : shift;
        length = std::max(length, score.seconds());
        wave.Add(Perform(score), 0, recipe.value("scoreVolume", 1.f));
    }
    wave.Center();
    wave.AddRoom(recipe.value("room", 0.15f), loop ? 3 : recipe.value("tail", 0.5));
    if (loop)
        wave.Loop(length);
    else
        wave.Trim();
    wave.Level(recipe.value("loudness", 0.12f), !loop);
    return wave;
}

struct Sound {
    std::string name, key;
    std::filesystem::path file;
    int line;
    Json recipe;
};

}  // namespace

Json WriteSounds(const std::vector<std::filesystem::path>& tables, const std::filesystem::path& folder, Store& store,
                 Report& report) {
    std::vector<Sound> sounds;
    for (const auto& path : tables) {
        const SourceFile file = SourceFile::Read(path, report);
        const Json all = file.Parse(report);
        int line = 1;
        for (const auto& [name, value] : all.items()) {
            line = file.LineOfMember(name, line);
            if (name.starts_with('~')) continue;
            try {
                Sound sound{name, {}, path, line, Resolve(all, name)};
                sound.key = Fingerprint({"sound", kSoundVersion, sound.recipe.dump()});
                sounds.push_back(std::move(sound));
            } catch (const std::exception& error) {
                report.Error(path, line, "sound \"" + name + "\": " + error.what());
            }
        }
    }

    // Equal recipes share a file, which has the name of the first.
    std::map<std::string, const Sound*> first;
    for (const Sound& sound : sounds) first.emplace(sound.key, &sound);
    const std::vector<std::pair<std::string, const Sound*>> work(first.begin(), first.end());
    ParallelFor(work.size(), [&](size_t i) {
        const Sound& sound = *work[i].second;
        const auto place = folder / "sounds" / (sound.name + ".ogg");
        try {
            auto bytes = store.Get(sound.key);
            if (!bytes) store.Put(sound.key, *(bytes = MakeSound(sound.recipe).ToOgg()));
            if (ReadFile(place) != bytes) WriteFile(place, *bytes);
        } catch (const std::exception& error) {
            report.Error(sound.file, sound.line, "sound \"" + sound.name + "\": " + error.what());
        }
    });

    Json index = Json::object();
    for (const Sound& sound : sounds) index[sound.name] = {{"file", "sounds/" + first[sound.key]->name + ".ogg"}};
    return index;
}

}  // namespace duskvale::pack
