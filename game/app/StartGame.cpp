#include "game/app/StartGame.h"

#include "engine/Engine.h"

namespace duskvale {

void StartGame(engine::Engine&) {}

}  // namespace duskvale
