#include "game/framework/base/TinyMT32Random.h"

#include <bit>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/base/Clock.h"

namespace duskvale {
namespace {

constexpr std::uint32_t mask = 0x7FFFFFFF;
constexpr int minLoop = 8;
constexpr int preLoop = 8;

// The product is rounded to double before it is cut, which every peer does alike.
std::int32_t Scale(std::uint32_t draw, std::int32_t max) {
    double product = draw * 0x1p-32 * static_cast<double>(max);
    return static_cast<std::int32_t>(product);
}

}  // namespace

TinyMT32Random::TinyMT32Random() : TinyMT32Random(static_cast<std::uint32_t>(engine::Clock::UnixMs())) {}

TinyMT32Random::TinyMT32Random(std::uint32_t seed, bool isBack) : isBack(isBack) {
    Init(seed);
}

void TinyMT32Random::Init(std::uint32_t newSeed, std::uint32_t m1, std::uint32_t m2, std::uint32_t t) {
    seed = newSeed;
    mat1 = m1;
    mat2 = m2;
    tmat = t;
    status = {seed, mat1, mat2, tmat};
    for (std::uint32_t i = 1; i < minLoop; ++i) {
        std::uint32_t previous = status[(i - 1) % 4];
        status[i % 4] ^= i + 1812433253u * (previous ^ (previous >> 30));
    }
    bool isZero = (status[0] & mask) == 0 && status[1] == 0 && status[2] == 0 && status[3] == 0;
    if (isZero) status = {'T', 'I', 'N', 'Y'};

    bool keepsHistory = std::exchange(isBack, false);
    for (int i = 0; i < preLoop; ++i) NextState();
    isBack = keepsHistory;
    count = 0;
    historyStatus.clear();
    Record();
}

void TinyMT32Random::NextState() {
    std::uint32_t y = status[3];
    std::uint32_t x = (status[0] & mask) ^ status[1] ^ status[2];
    x ^= x << 1;
    y ^= (y >> 1) ^ x;
    status = {status[1], status[2], x ^ (y << 10), y};
    if (y & 1) {
        status[1] ^= mat1;
        status[2] ^= mat2;
    }
    Record();
}

void TinyMT32Random::Record() {
    if (!isBack) return;
    historyStatus.push_back(status);
    ++count;
}

std::uint32_t TinyMT32Random::GenNext() const {
    std::uint32_t t1 = status[0] + (status[2] >> 8);
    std::uint32_t draw = status[3] ^ t1;
    return t1 & 1 ? draw ^ tmat : draw;
}

std::uint32_t TinyMT32Random::NextUInt() {
    NextState();
    return GenNext();
}

std::int32_t TinyMT32Random::Next() {
    return static_cast<std::int32_t>(NextUInt() & mask);
}

std::int32_t TinyMT32Random::Next(std::int32_t max) {
    return Scale(NextUInt(), max);
}

std::int32_t TinyMT32Random::Next(std::int32_t min, std::int32_t max) {
    return min + Scale(NextUInt(), max - min);
}

double TinyMT32Random::NextDouble() {
    return NextUInt() * 0x1p-32;
}

float TinyMT32Random::NextFloat() {
    return static_cast<float>(NextUInt() >> 8) * 0x1p-24f;
}

float TinyMT32Random::NextFloat2() const {
    return std::bit_cast<float>((GenNext() >> 9) | 0x3F800000u);
}

void TinyMT32Random::Recover(std::int32_t step) {
    if (step < count) {
        if (step < 1) throw std::out_of_range("the generator has no state " + std::to_string(step));
        historyStatus.resize(static_cast<std::size_t>(step));
        status = historyStatus.back();
        count = step;
    } else if (step > count) {
        if (!isBack) throw std::logic_error("only a generator with history can recover a state");
        while (count < step) NextState();
    }
}

}  // namespace duskvale
