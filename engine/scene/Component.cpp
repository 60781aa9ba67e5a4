#include "engine/scene/Component.h"

#include "engine/scene/Object.h"

namespace engine {

void Component::SetEnabled(bool on) {
    if (enabled_ == on) return;
    enabled_ = on;
    if (object_) object_->Refresh(*this);
}

bool Component::IsActive() const {
    return enabled_ && object_ && object_->activeInScene() && !IsRetired();
}

}  // namespace engine
