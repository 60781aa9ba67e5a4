#include "tools/pack/Wave.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <stdexcept>

namespace duskvale::pack {
namespace {

// A delay line that feeds back, or only shifts phases.
class Comb {
  public:
    explicit Comb(size_t length) : line_(length) {}
    float Echo(float in, float feedback, float damping) {
        const float out = line_[at_];
        low_ += (out - low_) * (1 - damping);
        Push(in + low_ * feedback);
        return out;
    }
    float Smear(float in) {
        const float delayed = line_[at_], out = delayed - 0.5f * in;
        Push(in + 0.5f * delayed);
        return out;
    }

  private:
    void Push(float value) {
        line_[at_] = value;
        at_ = (at_ + 1) % line_.size();
    }
    std::vector<float> line_;
    size_t at_ = 0;
    float low_ = 0;
};

// Schroeder's reverberator: parallel echoes of unlike lengths, then two smears.
void AddRoomTo(std::vector<float>& samples, const std::vector<float>& source, float wet, size_t spread) {
    std::array<Comb, 6> echoes{Comb(1557 + spread), Comb(1617 + spread), Comb(1491 + spread),
                               Comb(1422 + spread), Comb(1277 + spread), Comb(1356 + spread)};
    std::array<Comb, 2> smears{Comb(225 + spread), Comb(556 + spread)};
    for (size_t i = 0; i < samples.size(); ++i) {
        const float in = i < source.size() ? source[i] * 0.1f : 0;
        float sum = 0;
        for (Comb& echo : echoes) sum += echo.Echo(in, 0.82f, 0.35f);
        for (Comb& smear : smears) sum = smear.Smear(sum);
        samples[i] += sum * wet * 2.5f;
    }
}

struct Memory {
    std::string bytes;
    sf_count_t at = 0;
};

}  // namespace

void Wave::Stretch(double seconds) {
    const auto wanted = static_cast<size_t>(std::max(0.0, seconds) * kRate);
    if (wanted <= size()) return;
    left.resize(wanted);
    right.resize(wanted);
}

void Wave::Add(const Wave& other, double at, float volume) {
    const auto start = static_cast<size_t>(at * kRate);
    if (start + other.size() > size()) {
        left.resize(start + other.size());
        right.resize(start + other.size());
    }
    for (size_t i = 0; i < other.size(); ++i) {
        left[start + i] += other.left[i] * volume;
        right[start + i] += other.right[i] * volume;
    }
}

void Wave::AddRoom(float wet, double tail) {
    if (wet <= 0) return;
    const Wave dry = *this;
    Stretch(seconds() + tail);
    AddRoomTo(left, dry.left, wet, 0);
    AddRoomTo(right, dry.right, wet, 23);
}

void Wave::Loop(double seconds) {
    const auto length = static_cast<size_t>(seconds * kRate);
    if (length == 0 || length >= size()) return;
    for (size_t i = length; i < size(); ++i) {
        left[i % length] += left[i];
        right[i % length] += right[i];
    }
    left.resize(length);
    right.resize(length);
}

void Wave::Center() {
    for (std::vector<float>* samples : {&left, &right}) {
        double before = 0, out = 0;
        for (float& sample : *samples) {
            out = 0.9965 * (out + sample - before);  // from about 25 Hz downwards
            before = sample;
            sample = static_cast<float>(out);
        }
    }
}

void Wave::Trim() {
    float peak = 0;
    for (size_t i = 0; i < size(); ++i) peak = std::max({peak, std::abs(left[i]), std::abs(right[i])});
    size_t end = size();
    while (end > 1 && std::max(std::abs(left[end - 1]), std::abs(right[end - 1])) < peak * 0.004f) --end;
    left.resize(end);
    right.resize(end);
}

void Wave::Level(float loudness, bool fadeOut) {
    const size_t window = kRate / 20;
    double loudest = 0;
    float peak = 0;
    for (size_t start = 0; start < size(); start += window / 2) {
        double sum = 0;
        for (size_t i = start; i < std::min(start + window, size()); ++i) {
            sum += left[i] * left[i] + right[i] * right[i];
            peak = std::max({peak, std::abs(left[i]), std::abs(right[i])});
        }
        loudest = std::max(loudest, std::sqrt(sum / (2.0 * static_cast<double>(window))));
    }
    if (loudest <= 0) return;
    const float factor = std::min(loudness / static_cast<float>(loudest), 0.89f / peak);
    const size_t fade = fadeOut ? std::min<size_t>(size(), kRate / 50) : 0;
    for (size_t i = 0; i < size(); ++i) {
        const size_t rest = size() - i;
        const float part = rest < fade ? static_cast<float>(rest) / static_cast<float>(fade) : 1.f;
        left[i] *= factor * part;
        right[i] *= factor * part;
    }
}

std::string Wave::ToOgg() const {
    Memory memory;
    SF_VIRTUAL_IO io{};
    io.get_filelen = [](void* user) { return static_cast<sf_count_t>(static_cast<Memory*>(user)->bytes.size()); };
    io.seek = [](sf_count_t offset, int whence, void* user) {
        auto& file = *static_cast<Memory*>(user);
        const auto end = static_cast<sf_count_t>(file.bytes.size());
        return file.at = offset + (whence == SEEK_CUR ? file.at : whence == SEEK_END ? end : 0);
    };
    io.read = [](void*, sf_count_t, void*) { return sf_count_t{0}; };
    io.write = [](const void* data, sf_count_t count, void* user) {
        auto& file = *static_cast<Memory*>(user);
        const auto end = static_cast<size_t>(file.at + count);
        if (file.bytes.size() < end) file.bytes.resize(end);
        std::memcpy(file.bytes.data() + file.at, data, static_cast<size_t>(count));
        file.at += count;
        return count;
    };
    io.tell = [](void* user) { return static_cast<Memory*>(user)->at; };

    SF_INFO info{};
    info.samplerate = kRate;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open_virtual(&io, SFM_WRITE, &info, &memory);
    if (!file) throw std::runtime_error(std::string("can't write sound: ") + sf_strerror(nullptr));
    double quality = 0.4;
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // In pieces: the encoder keeps each call's samples on the stack.
    std::vector<float> both(2 * 4096);
    for (size_t start = 0; start < size(); start += 4096) {
        const size_t count = std::min<size_t>(4096, size() - start);
        for (size_t i = 0; i < count; ++i) {
            both[2 * i] = left[start + i];
            both[2 * i + 1] = right[start + i];
        }
        sf_writef_float(file, both.data(), static_cast<sf_count_t>(count));
    }
    sf_close(file);
    return std::move(memory.bytes);
}

}  // namespace duskvale::pack
