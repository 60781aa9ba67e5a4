/*
 * Plays music, effects and interface sounds from silent clips through the SoundManager, and eases
 * the temperature and exposure that GlobalVolumeManager keeps. The fixture writes the clips into
 * the test's own folder and registers them in the "audios" bundle, where the manager finds them by
 * name. Time moves only when a test runs a frame, so fades, delays and ends of clips happen at
 * known moments. GlobalData::Instance and the fast mode hook are global, and the fixture puts both
 * back when a test ends.
 */
#include <filesystem>
#include <fstream>

#include "engine/audio/SoundClip.h"
#include "game/framework/save/GlobalData.h"
#include "game/framework/sound/GlobalVolumeManager.h"
#include "game/framework/sound/SoundManager.h"
#include "tests/framework/scene/Stage.h"

namespace duskvale {
namespace {

// A silent WAV file: 1000 one-byte samples a second.
std::shared_ptr<engine::SoundClip> MakeClip(const std::string& file, float seconds) {
    // One byte is one sample, so 9 seconds make 9000 bytes of data.
    const auto count = static_cast<uint32_t>(seconds * 1000);
    // The dots hold the place of the RIFF size, which is not worked out here.
    std::string bytes = "RIFF....WAVEfmt ";
    const auto add = [&](uint32_t value, int size) {
        // WAV numbers have their low byte first: 1000 in four bytes becomes E8 03 00 00.
        for (int i = 0; i < size; ++i) bytes += static_cast<char>(value >> (8 * i));
    };
    // In order: length of the format block, PCM, one channel, samples a second, bytes a second,
    // bytes per sample frame, bits per sample.
    add(16, 4), add(1, 2), add(1, 2), add(1000, 4), add(1000, 4), add(1, 2), add(8, 2);
    bytes += "data";
    add(count, 4);
    // Eight-bit samples are unsigned, so silence is the middle value 0x80 and not zero. The
    // unnamed stream closes at the end of this statement, so the file is complete before it is
    // loaded.
    std::ofstream(file, std::ios::binary) << bytes << std::string(count, '\x80');
    return engine::SoundClip::Load(std::filesystem::path(file).stem().string(), file);
}

class SoundManagerTest : public Stage {
  protected:
    // The member "sound" is made before this body runs, so the manager is added while neither the
    // settings nor the clips are there yet.
    SoundManagerTest() {
        GlobalData::Instance = std::make_shared<GlobalData>();
        auto audios = AddBundle("audios");
        const std::pair<const char*, float> clips[] = {
            {"bg_title", 9}, {"bg_endless", 9}, {"effect_bomb", 1}, {"ui_openMenu", 1}, {"effect_rainFall", 2}};
        for (const auto& [name, seconds] : clips) audios->sounds[name] = MakeClip(folder.path + name + ".wav", seconds);
    }
    ~SoundManagerTest() override {
        // The hook is static and would carry over into the next test.
        SoundManager::isFastMode = [] { return false; };
        GlobalData::Instance = nullptr;
    }
    // One single frame of that length, not many short ones: a whole fade can pass in one update.
    void Run(double seconds) { engine.Frame(seconds); }

    SoundManager& sound = Root().AddChild("sound").Add<SoundManager>();
};

TEST_F(SoundManagerTest, MusicCrossFadesAndRestartsAfterAPause) {
    sound.PlayBg(SoundConfig::Bg::bg_title);
    Run(2);
    // An unknown name must leave the running music alone.
    sound.PlayBg("noSuchMusic");
    EXPECT_EQ(sound.GetCurrentBgName(), "bg_title");
    sound.PlayBg(SoundConfig::Bg::bg_endless);
    EXPECT_EQ(sound.GetCurrentBgName(), "bg_endless");
    sound.PlayBg(SoundConfig::Bg::bg_title);  // while the old one still fades
    Run(2);
    EXPECT_EQ(sound.GetCurrentBgName(), "bg_title");
    sound.PauseBg(true, 1);
    Run(2);
    sound.PlayBg(SoundConfig::Bg::bg_title);
    Run(2);
    // Switching everything off and on again must not forget which music was playing.
    sound.SetAllState(false);
    sound.SetAllState(true);
    EXPECT_EQ(sound.GetCurrentBgName(), "bg_title");
}

TEST_F(SoundManagerTest, AnEndedNodeIsUsedAgainAndItsOldHandleIsNone) {
    SoundNode first = sound.PlayEffect(SoundConfig::Effect::bomb);
    ASSERT_TRUE(first);
    EXPECT_FALSE(sound.PlayEffect("noSuchSound"));
    // The clip lasts one second, so after two its node is free.
    Run(2);
    EXPECT_FALSE(first);
    SoundNode second = sound.PlayEffect(SoundConfig::Effect::bomb);
    EXPECT_TRUE(second);
    // The old handle must stay empty even when its node plays again, or its owner would control
    // somebody else's sound.
    EXPECT_FALSE(first);
}

TEST_F(SoundManagerTest, ADelayedSoundIsNotSweptAway) {
    // The last argument is the delay. The clip starts at 3 s and would end at 4 s, so at 3.5 s it
    // must be playing.
    SoundNode delayed = sound.PlayEffect("bomb", false, false, 1, 3);
    Run(3.5);
    ASSERT_TRUE(delayed);
    EXPECT_TRUE(delayed->IsPlaying());
}

TEST_F(SoundManagerTest, WithSoundOffOnlyShortOnesAreSkipped) {
    GlobalData::Instance->sound = false;
    sound.ResetEffVolume();
    EXPECT_FALSE(sound.PlayEffect("bomb"));
    // A loop is started even without sound, at volume 0, so that it can be heard once the sound is
    // back on. The two-second rain is kept as well, while the one-second bomb is dropped.
    SoundNode loop = sound.PlayEffect("bomb", true);
    ASSERT_TRUE(loop);
    EXPECT_TRUE(sound.PlayEffect("rainFall"));
    EXPECT_EQ(loop->source.volume(), 0);
    Run(2);
    GlobalData::Instance->sound = true;
    sound.ResetEffVolume();
    EXPECT_FLOAT_EQ(loop->source.volume(), SoundManager::DefaultEff);
}

TEST_F(SoundManagerTest, FastModeSilencesEffectsAlone) {
    SoundManager::isFastMode = [] { return true; };
    EXPECT_FALSE(sound.PlayEffect("bomb"));
    // Nothing is returned to compare, so this only has to run without throwing.
    sound.PlayUISound(SoundConfig::UI::openMenu);
}

using GlobalVolume = Stage;

TEST_F(GlobalVolume, EasesFromTheLastTemperatureWithinASecond) {
    auto& volume = Root().AddChild("volume").Add<GlobalVolumeManager>();
    volume.SetTemperature(TemperatureEffect::Cold);
    engine.Frame(2);
    EXPECT_FLOAT_EQ(volume.post().temperature, -50);
    volume.SetTemperature(TemperatureEffect::Warm);
    engine.Frame(0.5);
    // Measured halfway through the second, on the way up from the -50 reached before.
    EXPECT_FLOAT_EQ(volume.post().temperature, 25);

    volume.SetExposureShine(true, 0.25f, 0.75f, 2);
    engine.Frame(0.5);
    volume.SetExposureShine(true, 1, 0, 1);  // senseless: the pulse goes on as it was
    const float before = volume.post().exposure;
    engine.Frame(0.1);
    EXPECT_NE(volume.post().exposure, before);
    // Stopping freezes the exposure at its last value; only the reset brings it back to 0.
    volume.SetExposureShine(false);
    const float last = volume.post().exposure;
    engine.Frame(0.1);
    EXPECT_EQ(volume.post().exposure, last);
    volume.ResetExposure();
    EXPECT_EQ(volume.post().exposure, 0);
}

}  // namespace
}  // namespace duskvale
