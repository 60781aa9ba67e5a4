#pragma once
#include <string>
#include <string_view>

#include "engine/base/Log.h"

namespace duskvale {

// Whether runs are logged move by move. On while a player looks on (see BoardViews::Use); off for the many runs
// that are only calculated.
inline bool runLogEnabled = false;

inline std::string LogPiece(std::string_view text) {
    return std::string(text);
}
inline std::string LogPiece(int number) {
    return std::to_string(number);
}

// Logs what happens in a run. The text is only put together when it is wanted.
template <class... Parts>
void RunLog(const Parts&... parts) {
    if (runLogEnabled) engine::Log::Info((LogPiece(parts) + ...));
}

}  // namespace duskvale
