#pragma once
#include "engine/scene/Object.h"

namespace duskvale {

class MonoBind;

// A view over an instance of a template that is no component itself: MonoBind finds its parts by their names.
class BaseUI {
  public:
    virtual ~BaseUI() = default;

    engine::Object& gameObject() const { return *_gameObject; }
    // False once the instance is gone.
    bool IsAlive() const { return static_cast<bool>(_gameObject); }

    // Lists the parts: bind("iconUI", iconUI)("titleUI", titleUI);
    virtual void Parts(MonoBind& bind) = 0;
    virtual void OnCreated() {}  // all parts are bound
    virtual void Clear() {}

  private:
    friend class MonoBind;
    engine::Ref<engine::Object> _gameObject;
};

}  // namespace duskvale
