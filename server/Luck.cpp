#include "server/Luck.h"

#include <openssl/rand.h>

#include <cstdint>
#include <stdexcept>

namespace duskvale::server {

int Luck(int count) {
    std::uint64_t number = 0;
    if (RAND_bytes(reinterpret_cast<unsigned char*>(&number), sizeof number) != 1)
        throw std::runtime_error("no random numbers");
    return static_cast<int>(number % static_cast<std::uint64_t>(count));
}

}  // namespace duskvale::server
