#include "engine/scene/Scene.h"

#include "engine/base/Log.h"
#include "engine/scene/Component.h"

namespace engine {

Scene::Scene() : root_(std::make_unique<Object>("root")) {
    root_->scene_ = this;
    root_->activeInScene_ = true;
    root_->SetSize({750, 1334});
}

Scene::~Scene() {
    root_->Destroy();
}

void Scene::Enter(Component& component) {
    if (!component.started_) starting_.push_back(&component);
    if (component.listed_ || !component.WantsFrames()) return;
    component.listed_ = true;
    running_.push_back(&component);
}

void Scene::Bury(std::unique_ptr<Tracked> dead) {
    graveyard_.push_back(std::move(dead));
}

void Scene::Frame(float seconds) {
    // By index: a start may make more objects, which then start in the same frame.
    for (size_t i = 0; i < starting_.size(); ++i) {
        Component* component = starting_[i].Get();
        if (!component || component->started_ || !component->active_) continue;
        component->started_ = true;
        Log::Guard([&] { component->OnStart(); });
    }
    starting_.clear();

    // What becomes active from here on starts with the next frame.
    const size_t count = running_.size();
    for (size_t i = 0; i < count; ++i)
        if (Component* component = running_[i].Get(); component && component->active_ && component->started_)
            Log::Guard([&] { component->OnFrame(seconds); });
    for (size_t i = 0; i < count; ++i)
        if (Component* component = running_[i].Get(); component && component->active_ && component->started_)
            Log::Guard([&] { component->OnLateFrame(seconds); });

    std::erase_if(running_, [](const Ref<Component>& ref) {
        Component* component = ref.Get();
        if (component && component->active_) return false;
        if (component) component->listed_ = false;
        return true;
    });
    // Destructors may destroy more.
    while (!graveyard_.empty()) std::vector<std::unique_ptr<Tracked>>().swap(graveyard_);
}

}  // namespace engine
