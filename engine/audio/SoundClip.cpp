#include "engine/audio/SoundClip.h"

#include <SDL_mixer.h>

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <fstream>
#include <string_view>

#include "engine/base/Log.h"

namespace engine {
namespace {

// Longer clips are decoded beside the game, so that no frame waits for them.
constexpr float longSeconds = 4;
// What is longer is music, and takes much memory: nobody keeps it once it has ended.
constexpr float musicSeconds = 10;

uint32_t Little(std::string_view bytes, size_t at, int count) {
    uint32_t value = 0;
    for (int i = 0; i < count && at + i < bytes.size(); ++i)
        value |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[at + i])) << (8 * i);
    return value;
}

// The length of a sound in seconds, from its headers alone; 0: not a sound that we know.
float ReadLength(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    std::string head(4096, '\0');
    in.read(head.data(), static_cast<std::streamsize>(head.size()));
    head.resize(static_cast<size_t>(in.gcount()));
    in.clear();
    in.seekg(0, std::ios::end);
    auto size = static_cast<int64_t>(in.tellg());

    if (head.starts_with("RIFF")) {
        size_t format = head.find("fmt "), data = head.find("data");
        if (format == std::string::npos || data == std::string::npos) return 0;
        uint32_t bytesPerSecond = Little(head, format + 16, 4);
        int64_t bytes = std::min<int64_t>(Little(head, data + 4, 4), size);
        return bytesPerSecond ? static_cast<float>(static_cast<double>(bytes) / bytesPerSecond) : 0;
    }
    size_t vorbis = head.find("\x01vorbis");
    if (!head.starts_with("OggS") || vorbis == std::string::npos) return 0;
    uint32_t rate = Little(head, vorbis + 12, 4);
    // The last page says how many samples came before its end.
    std::string tail(static_cast<size_t>(std::min<int64_t>(size, 1 << 17)), '\0');
    in.seekg(size - static_cast<int64_t>(tail.size()));
    in.read(tail.data(), static_cast<std::streamsize>(tail.size()));
    size_t page = tail.rfind("OggS");
    return page == std::string::npos || !rate
               ? 0
               : static_cast<float>(Little(tail, page + 6, 4)) / static_cast<float>(rate);
}

std::shared_ptr<Mix_Chunk> Decode(const std::string& file) {
    Mix_Chunk* chunk = Mix_LoadWAV(file.c_str());
    if (!chunk) Log::Error(file + ": " + Mix_GetError());
    return chunk ? std::shared_ptr<Mix_Chunk>(chunk, Mix_FreeChunk) : nullptr;
}

}  // namespace

std::shared_ptr<SoundClip> SoundClip::Load(std::string name, std::string file, float volume) {
    float length = ReadLength(file);
    if (length <= 0) {
        Log::Error(file + ": not a sound that can be played");
        return nullptr;
    }
    return std::shared_ptr<SoundClip>(new SoundClip(std::move(name), std::move(file), length, volume));
}

SoundClip::SoundClip(std::string name, std::string file, float length, float volume)
    : name_(std::move(name)), file_(std::move(file)), length_(length), volume_(volume) {}

SoundClip::Samples SoundClip::Decoded() {
    if (kept_) return kept_;
    if (Samples shared = shared_.lock()) return shared;
    if (broken_) return nullptr;
    Samples samples;
    if (length_ < longSeconds) {
        samples = kept_ = Decode(file_);
    } else {
        if (!decoding_.valid()) decoding_ = std::async(std::launch::async, Decode, file_);
        if (decoding_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return nullptr;
        samples = decoding_.get();
        shared_ = samples;
        if (length_ < musicSeconds) kept_ = samples;
    }
    broken_ = !samples;
    return samples;
}

}  // namespace engine
