#pragma once
#include <functional>
#include <vector>

#include "engine/input/Input.h"
#include "engine/scene/Component.h"

namespace engine {

class Toggle;

// Of the toggles in a group at most one is on: tabs, choices.
class ToggleGroup : public Component {
  public:
    bool mayBeNone = false;  // a second tap turns the chosen one off again

    Toggle* Chosen() const;
    void Describe(Fields& fields) override;

  private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles_;
};

// On or off, changed by a tap. Its mark shows only while it is on.
class Toggle : public Component, public TouchTarget {
  public:
    Ref<Object> mark, offMark;  // either may be missing; the second shows while it is off
    bool locked = false;
    std::function<void(bool)> onChange;

    bool isOn() const { return on_; }
    // Turning one of a group on turns the others off. Without `notify` nobody is told, the others included.
    void Set(bool on, bool notify = true);
    void SetGroup(ToggleGroup* group);

    void Describe(Fields& fields) override;
    void OnLoaded() override;
    void OnPointerClick(const Pointer&) override;

  private:
    void Change(bool on, bool notify);
    void ShowMarks();

    Ref<ToggleGroup> group_;
    bool on_ = false;
};

}  // namespace engine
