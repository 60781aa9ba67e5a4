#pragma once
#include <memory>
#include <vector>

#include "engine/scene/Object.h"

namespace engine {

// The tree of all living objects and the per-frame calls to their components.
class Scene {
  public:
    Scene();
    ~Scene();

    // Its rectangle is the canvas: 750 wide, as high as the screen's shape asks.
    Object& root() { return *root_; }

    // OnStart of the new, OnFrame of all, OnLateFrame of all, then the destroyed are let go.
    void Frame(float seconds);

  private:
    friend class Object;
    friend class Component;
    void Enter(Component& component);          // became active
    void Bury(std::unique_ptr<Tracked> dead);  // until the end of the frame: its hooks may still be running

    std::unique_ptr<Object> root_;
    std::vector<Ref<Component>> starting_, running_;
    std::vector<std::unique_ptr<Tracked>> graveyard_;
};

}  // namespace engine
