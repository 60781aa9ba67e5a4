#pragma once
#include <future>
#include <memory>
#include <string>

struct Mix_Chunk;

namespace engine {

// A sound file (WAV, or Ogg Vorbis) and how loud it is meant to be. It is decoded when it is first played.
class SoundClip {
  public:
    // None, with a line in the log, when the file is no sound that can be read.
    static std::shared_ptr<SoundClip> Load(std::string name, std::string file, float volume = 1);

    const std::string& name() const { return name_; }
    float length() const { return length_; }  // seconds
    float volume() const { return volume_; }

  private:
    friend class Audio;
    using Samples = std::shared_ptr<Mix_Chunk>;
    SoundClip(std::string name, std::string file, float length, float volume);
    // What the device plays. None while a long clip is still being decoded on another thread.
    Samples Decoded();

    std::string name_, file_;
    float length_, volume_;
    // Music is let go of when nobody plays it any more: a minute takes twenty megabytes.
    Samples kept_;
    std::weak_ptr<Mix_Chunk> shared_;
    std::future<Samples> decoding_;
    bool broken_ = false;
};

}  // namespace engine
