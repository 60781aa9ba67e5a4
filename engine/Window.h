#pragma once
#include <memory>
#include <string>

#include "engine/Engine.h"

namespace engine {

// The screen: a window, or, offscreen, a drawing surface that nobody sees. Turns the system's events into the input's
// and the engine's.
class Window {
  public:
    explicit Window(const Engine::Options& options);
    ~Window();

    void ReadEvents(Engine& engine);
    void Present();
    void Resize(int width, int height);

    Vec2 pixels() const;  // all of it, bars beside the canvas included
    bool IsMinimized() const;

  private:
    struct System;
    std::unique_ptr<System> system_;
};

}  // namespace engine
