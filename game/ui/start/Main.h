#pragma once
#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace engine {
class HttpClient;
}

namespace duskvale {

// The root of the running game: builds the layers of the screen, prepares the services and shows the loading screen.
// GameMain takes over from there.
class Main : public engine::Component {
  public:
    static inline Main* main = nullptr;

    // The client must outlive the game.
    explicit Main(engine::HttpClient& http) : http(http) {}

    void OnCreate() override;
    void OnDestroy() override;
    void OnResize() override;

    // Everything is loaded: starts the platform, which logs the player in.
    void EnterGame();

    engine::HttpClient& http;

  private:
    void StartLogger();
    void ConnectServices();
    void Measure();
};

}  // namespace duskvale
