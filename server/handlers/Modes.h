#pragma once

namespace duskvale {
enum class GameMode;
}

namespace duskvale::server {

// Whether the server lets players into runs of the mode.
bool IsPlayable(GameMode mode);

}  // namespace duskvale::server
