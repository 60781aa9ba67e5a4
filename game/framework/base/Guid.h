#pragma once
#include <string>

namespace duskvale {

// A new identifier that no other has: 32 lower-case hexadecimal digits.
std::string NewGuid();

}  // namespace duskvale
