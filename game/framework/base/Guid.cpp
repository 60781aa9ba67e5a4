#include "game/framework/base/Guid.h"

#include <random>

namespace duskvale {

std::string NewGuid() {
    static thread_local std::mt19937_64 source = [] {
        std::random_device device;
        std::seed_seq seed{device(), device(), device(), device(), device(), device(), device(), device()};
        return std::mt19937_64(seed);
    }();
    std::string text;
    text.reserve(32);
    for (int word = 0; word < 2; ++word) {
        std::uint64_t bits = source();
        for (int digit = 0; digit < 16; ++digit, bits >>= 4) text.push_back("0123456789abcdef"[bits & 15]);
    }
    return text;
}

}  // namespace duskvale
