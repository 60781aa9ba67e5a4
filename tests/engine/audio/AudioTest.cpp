#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <vector>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundClip.h"

namespace engine {
namespace {

// A WAV file of one value, by default a silent one: 8000 one-byte samples a second.
std::string WriteWav(const std::string& file, float seconds, char value = '\x80') {
    auto little = [](uint32_t value, int bytes) {
        std::string text;
        for (int i = 0; i < bytes; ++i) text += static_cast<char>(value >> (8 * i));
        return text;
    };
    auto samples = static_cast<uint32_t>(seconds * 8000);
    std::ofstream(file, std::ios::binary)
        << "RIFF" << little(36 + samples, 4) << "WAVEfmt " << little(16, 4) << little(1, 2) << little(1, 2)
        << little(8000, 4) << little(8000, 4) << little(1, 2) << little(8, 2) << "data" << little(samples, 4)
        << std::string(samples, value);
    return file;
}

class AudioTest : public testing::Test {
  protected:
    void Run(float seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 60 + 0.5f); ++i) audio.Frame(1 / 60.0f);
    }
    std::shared_ptr<SoundClip> clip = SoundClip::Load("beat", WriteWav("audio-test.wav", 1));
    Audio audio{false};
};

TEST_F(AudioTest, ReadsTheLengthAndRefusesOtherFiles) {
    EXPECT_FLOAT_EQ(clip->length(), 1);
    std::ofstream("audio-test.txt") << "no sound";
    EXPECT_EQ(SoundClip::Load("x", "audio-test.txt"), nullptr);
    EXPECT_EQ(SoundClip::Load("x", "no such file"), nullptr);
}

TEST_F(AudioTest, ASoundThatWaitsForItsDelayCountsAsPlaying) {
    Sound sound = audio.Play(clip, {.delay = 0.5f});
    Run(1.4f);
    EXPECT_TRUE(sound.IsPlaying());
    Run(0.2f);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(AudioTest, LoopsUntilItsFadeOutEnds) {
    Sound sound = audio.Play(clip, {.volume = 0.8f, .loop = true, .fadeIn = 1});
    Run(0.5f);
    EXPECT_NEAR(sound.volume(), 0.4f, 0.01f);
    Run(4);
    EXPECT_FLOAT_EQ(sound.volume(), 0.8f);
    sound.Stop(1);
    Run(0.5f);
    EXPECT_TRUE(sound.IsPlaying());
    Run(0.55f);
    EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(AudioTest, AnOldHandleNeverTouchesTheNextSound) {
    Sound first = audio.Play(clip);
    first.Stop();
    Sound second = audio.Play(clip);
    first.SetVolume(0);
    first.Stop();
    EXPECT_TRUE(second.IsPlaying());
    EXPECT_FLOAT_EQ(second.volume(), 1);
}

// SDL's "dummy" device takes samples as a real one does.
TEST(AudioOnADevice, DecodesShortAndLongClipsAndEndsInTheMiddle) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    auto shortClip = SoundClip::Load("short", WriteWav("audio-short.wav", 0.1f));
    auto longClip = SoundClip::Load("long", WriteWav("audio-long.wav", 60));
    for (int round = 0; round < 2; ++round) {
        Audio audio(true);
        std::vector<Sound> sounds;
        for (int i = 0; i < 20; ++i) sounds.push_back(audio.Play(i % 2 ? shortClip : longClip, {.loop = true}));
        for (int i = 0; i < 30; ++i) {
            audio.Frame(1 / 60.0f);
            SDL_Delay(1);
        }
        for (const Sound& sound : sounds) EXPECT_TRUE(sound.IsPlaying());
        sounds[0].Stop();
    }
}

// SDL's "disk" device writes down what one would hear.
TEST(AudioOnADevice, TurnsDownWhatWouldBeTooLoudTogether) {
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    const auto half = SoundClip::Load("half", WriteWav("audio-half.wav", 1, '\xC0'));
    struct Case {
        int count;
        bool loop;
        float expected;
        bool again = false;  // the last one once more, a moment later
    };
    for (const auto& [count, loop, expected, again] :
         {Case{1, true, 0.5f}, {10, true, 0.97f}, {10, false, 0.5f}, {2, false, 0.97f, true}}) {
        const std::string file = "audio-heard.raw";
        std::filesystem::remove(file);
        setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
        {
            Audio audio(true);
            Sound last;
            for (int i = 0; i < count; ++i) last = audio.Play(half, {.loop = loop});
            if (again) {
                last.Stop();
                audio.Frame(0.1f);
                audio.Play(half);
            }
            // A busy machine may have come here late.
            const auto begun = std::filesystem::file_size(file);
            for (int i = 0; i < 60000 && std::filesystem::file_size(file) < begun + (1u << 20); ++i) SDL_Delay(1);
        }
        std::ifstream in(file, std::ios::binary);
        float loudest = 0;
        for (float sample; in.read(reinterpret_cast<char*>(&sample), sizeof sample);)
            loudest = std::max(loudest, std::abs(sample));
        EXPECT_NEAR(loudest, expected, 0.1f) << count;
        EXPECT_LT(loudest, 1) << count;
    }
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

}  // namespace
}  // namespace engine
