#pragma once
#include <string>

namespace duskvale {

// Values of the whole process, set once at the start. Both folders end with "/".
struct Global {
    // Where saves lie.
    static inline std::string savePath;
    // Where downloads lie.
    static inline std::string CachePath;
};

}  // namespace duskvale
