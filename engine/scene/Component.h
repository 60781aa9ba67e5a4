#pragma once
#include "engine/base/Ref.h"

namespace engine {

class DrawList;
class Fields;
class Object;

// What an object does or shows. Components live and die with their object.
//
// Hooks, in the order in which they come: OnCreate (once, as soon as the object is first active), OnEnable and
// OnDisable (each time the object becomes active or inactive in the scene, or `enabled` changes), OnStart (once,
// before the first frame), OnFrame (every frame while active), OnLateFrame (after all OnFrame calls), OnDestroy (only
// after an OnCreate). A hook may destroy, move or hide any object, its own included.
class Component : public Tracked {
  public:
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual void OnStart() {}
    virtual void OnDestroy() {}

    // Called only where WantsFrames() said so when the component became active, so that thousands
    // of still objects cost nothing.
    virtual bool WantsFrames() const { return false; }
    virtual void OnFrame(float /*seconds*/) {}
    virtual void OnLateFrame(float /*seconds*/) {}

    // Names the members that a template may set. Every reader and writer of templates uses this one list.
    virtual void Describe(Fields&) {}
    // The template has set the members above and all objects of the template exist.
    virtual void OnLoaded() {}

    // The rectangle of the object changed its size.
    virtual void OnResize() {}

    // What can be seen puts itself, and what cuts it to shape puts that, into the frame's picture.
    virtual void AddTo(DrawList&) {}

    Object& object() const { return *object_; }
    bool enabled() const { return enabled_; }
    void SetEnabled(bool on);
    bool IsActive() const;  // enabled, and its object active in the scene

  private:
    friend class Object;
    friend class Scene;
    Object* object_ = nullptr;
    bool enabled_ = true;
    bool created_ = false;
    bool started_ = false;
    bool active_ = false;  // OnEnable has run and OnDisable has not
    bool listed_ = false;  // the scene has it among those that want frames
};

}  // namespace engine
