#pragma once
#include <cstdint>

// What this program's "new" has done so far.
struct Memory {
    static std::int64_t Taken();  // times it was called
    static std::int64_t Held();   // pieces not yet given back
};
