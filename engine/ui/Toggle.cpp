/*
 * Keeps an on/off state with its marks, and lets a group hold one choice. Taps and code go through
 * Set(), which clears the others before Change() stores the state, shows it and tells the
 * listener.
 */
#include "engine/ui/Toggle.h"

#include <algorithm>

#include "engine/assets/Fields.h"
#include "engine/scene/Object.h"

namespace engine {

Toggle* ToggleGroup::Chosen() const {
    for (const Ref<Toggle>& toggle : toggles_)
        if (toggle && toggle->isOn()) return toggle.Get();
    return nullptr;
}

void ToggleGroup::Describe(Fields& fields) {
    fields("mayBeNone", mayBeNone);
}

void Toggle::Describe(Fields& fields) {
    fields("mark", mark).Optional("offMark", offMark)("locked", locked)("on", on_).Optional("group", group_);
}

void Toggle::OnLoaded() {
    SetGroup(group_.Get());
    ShowMarks();
}

void Toggle::SetGroup(ToggleGroup* group) {
    // Leaving first keeps a toggle from being listed twice when OnLoaded() passes its own group.
    if (group_) std::erase(group_->toggles_, Ref<Toggle>(this));
    group_ = group;
    if (group) group->toggles_.push_back(this);
    // A toggle that joins while on silently turns the others off.
    if (on_) Set(true, false);
}

void Toggle::Set(bool on, bool notify) {
    if (on && group_) {
        const std::vector<Ref<Toggle>> others = group_->toggles_;  // a copy: listeners may change the group
        for (const Ref<Toggle>& other : others)
            if (other && other != this) other->Change(false, notify);
    }
    Change(on, notify);
}

void Toggle::Change(bool on, bool notify) {
    // Listeners hear of real changes only.
    if (on_ == on) return;
    on_ = on;
    ShowMarks();
    if (notify && onChange) onChange(on);
}

void Toggle::ShowMarks() {
    if (mark) mark->SetActive(on_);
    if (offMark) offMark->SetActive(!on_);
}

void Toggle::OnPointerClick(const Pointer&) {
    // Where a choice is required, tapping the chosen toggle does nothing.
    if (locked || (on_ && group_ && !group_->mayBeNone)) return;
    Set(!on_);
}

}  // namespace engine
