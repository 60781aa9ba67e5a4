#include <gmock/gmock.h>
#include <unistd.h>

#include <cmath>

#include "engine/base/Json.h"
#include "tools/pack/Report.h"
#include "tools/pack/Score.h"
#include "tools/pack/SoundBundle.h"
#include "tools/pack/Store.h"
#include "tools/pack/Synth.h"

namespace duskvale::pack {
namespace {

namespace fs = std::filesystem;
using engine::Json;
using testing::ElementsAre;
using testing::HasSubstr;

std::vector<int> Keys(const Score& score) {
    std::vector<int> keys;
    for (const Note& note : score.notes) keys.push_back(note.key);
    return keys;
}

TEST(ScoreTest, PlaysPatternsOverChords) {
    const Score score = Score::Read(Json::parse(R"({"tempo": 120, "chords": "C | Am F#", "parts": [
        {"low": "c4", "pattern": "1:1 r:1 3:1 4:1"}]})"));
    // The notes of C, then two beats each of A minor and F sharp, all from the same C upwards.
    EXPECT_THAT(Keys(score), ElementsAre(60, 60, 67, 72, 60, 69, 61, 66));
    EXPECT_DOUBLE_EQ(score.seconds(), 4);
}

TEST(ScoreTest, ReadsTunes) {
    const Score score =
        Score::Read(Json::parse(R"({"chords": "C | C", "parts": [{"tune": "a4:1 c#5:2 -:1 | bb3:4"}]})"));
    EXPECT_THAT(Keys(score), ElementsAre(69, 73, 58));
    EXPECT_NEAR(score.notes[2].start, 4, 0.05);
}

TEST(ScoreTest, RefusesMistakes) {
    for (const char* text : {R"({"parts": [{"tune": "a4:1 | c5:4"}]})", R"({"parts": [{"tune": "h4:4"}]})",
                             R"({"chords": "Cmoll", "parts": []})", R"({"parts": [{"pattern": "0:1"}]})"})
        EXPECT_ANY_THROW(Score::Read(Json::parse(text))) << text;
}

TEST(WaveTest, LoopsWithoutASeam) {
    Wave wave(2);
    for (size_t i = 0; i < wave.size(); ++i) wave.left[i] = wave.right[i] = i < Wave::kRate ? 1.f : 0.25f;
    wave.Loop(1);
    EXPECT_DOUBLE_EQ(wave.seconds(), 1);
    EXPECT_FLOAT_EQ(wave.left[10], 1.25f);
}

TEST(SynthTest, EveryWaveIsHeardAndStaysInBounds) {
    for (const char* name : {"noise", "sine", "triangle", "saw", "bell", "metal", "voice"}) {
        const Wave wave = MakeLayer({{"wave", name}, {"tone", {9000, 40}}, {"width", 0.1}, {"length", 0.5}}, 1, 1, 1);
        float peak = 0;
        for (float sample : wave.left) peak = std::isfinite(sample) ? std::max(peak, std::abs(sample)) : 1e9f;
        EXPECT_GT(peak, 0.02) << name;
        EXPECT_LT(peak, 10) << name;
    }
}

TEST(SynthTest, ASteadyLayerIsAsLoudWhereItsEndsMeet) {
    constexpr double length = 6, edge = length / 12;
    Wave wave = MakeLayer({{"tone", 900}, {"length", length}, {"attack", edge}, {"curve", 0}}, 1, 1, 1);
    wave.Loop(length - edge);
    const auto loudness = [&](double from, double to) {
        double sum = 0;
        for (auto i = static_cast<size_t>(from * Wave::kRate); i < static_cast<size_t>(to * Wave::kRate); ++i)
            sum += wave.left[i] * wave.left[i];
        return std::sqrt(sum / (to - from));
    };
    EXPECT_NEAR(loudness(0, edge) / loudness(edge, length - edge), 1, 0.1);
}

TEST(SoundBundleTest, SharesFilesAndReportsMistakes) {
    const fs::path folder = fs::temp_directory_path() / ("sound-test-" + std::to_string(getpid()));
    WriteFile(folder / "table.json", R"({"~tick": {"layers": [{"length": 0.05}]},
        "tick": "~tick", "tock": "~tick", "low": {"like": "~tick", "pitch": 0.5},
        "lost": "nothing"})");
    Store store(folder / "store");
    Report report;
    const Json index = WriteSounds({folder / "table.json"}, folder, store, report);
    EXPECT_THAT(report.errors(),
                ElementsAre(HasSubstr("table.json:3: sound \"lost\": no sound is called \"nothing\"")));
    EXPECT_EQ(index["tick"], index["tock"]);
    EXPECT_NE(index["tick"], index["low"]);
    EXPECT_FALSE(index.contains("~tick"));
    EXPECT_TRUE(fs::exists(folder / index["low"]["file"].get<std::string>()));
    fs::remove_all(folder);
}

}  // namespace
}  // namespace duskvale::pack
