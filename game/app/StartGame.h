#pragma once

namespace engine {
class Engine;
}

namespace duskvale {

// Starts the game on a new engine; from then on the engine's frames run it. The program and the journeys begin here.
void StartGame(engine::Engine& engine);
// Before the engine goes: lets go of all that outlives a screen, so that another game may start in the same process.
void EndGame();

}  // namespace duskvale
